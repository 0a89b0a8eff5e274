import { AppRouter } from '@/app/router/app_router';
import { navigator } from '@/core/router/navigator';
import type { LifecycleState, PermissionAnswer, PermissionName } from '@/platform/contract/phone';
import type { SimulatedPhone } from '@/platform/page/phone';

/** A file in words that can cross from a test into the page. */
export interface FileText {
  name: string;
  type?: string;
  /** Base64. */
  data: string;
}

/** The hand with which tests move the phone. */
export const createTestHand = (phone: SimulatedPhone, back: () => Promise<void>) => ({
  lifecycle: (state: LifecycleState) => phone.moveTo(state),
  memoryPressure: () => phone.warnOfMemory(),
  back,
  /** Opens a page by its route name, as code of the client does. */
  open: (name: string, args?: unknown) => void navigator.open(navigator.routes.page(name, args)),
  routes: () => AppRouter.names(),
  /** Closes everything above the home shell. */
  home: () => navigator.popUntil(({ name }) => name === '/index'),
  rotate: () => phone.turn(),
  keyboard: (height: number) => {
    phone.keyboard.value = height;
  },
  online: (flag: boolean) => {
    phone.connectivity.value = flag ? 'wifi' : 'none';
  },
  permission: (name: PermissionName, answer?: PermissionAnswer) => phone.setPermission(name, answer),
  /** What the next picker or camera gets; null is a person who picks nothing. */
  pick: (file: File | FileText | (File | FileText)[] | null) =>
    phone.pick(file === null ? null : (Array.isArray(file) ? file : [file]).map(toFile)),
  now: (time: number) => phone.setClock(time),
  get record() {
    return phone.record;
  },
});

export type TestHand = ReturnType<typeof createTestHand>;

declare global {
  interface Window {
    /** Only there with `npm start -- --test`. */
    phone?: TestHand;
  }
}

function toFile(file: File | FileText): File {
  if (file instanceof File) return file;
  return new File([Uint8Array.from(atob(file.data), (one) => one.charCodeAt(0))], file.name, { type: file.type });
}
