/*
 * Builds a simulated phone whose device is made of browser APIs, and ties that phone to the page
 * it runs in. The device functions are handed to createPhone; afterwards page events drive the
 * phone's lifecycle and connectivity, while two background tasks keep its permissions in the
 * host's preferences and turn incoming texts into notices. ScreenLock is shared by the device,
 * which says whether the screen must stay on, and by the lifecycle, which asks again when the page
 * returns.
 */
import { looseObject } from '@/domain/parse';
import { fileAddress } from '../contract/files';
import type { Handover, Haptic, PickedFile } from '../contract/phone';
import { host } from '../host';
import { nativeComponents } from './native_components';
import { createPhone, type Device, pickedPath, type SimulatedPhone } from './phone';
import { provided } from './web_view/provided';

const handoverKey = 'handover';

/**
 * Removed as it is read, so a handover serves one start: a later plain reload finds nothing.
 */
function takeHandover(): Handover | undefined {
  const left = sessionStorage.getItem(handoverKey);
  sessionStorage.removeItem(handoverKey);
  return left === null ? undefined : JSON.parse(left);
}

const buzz: Record<Haptic, number> = { selection: 5, light: 10, medium: 20, heavy: 40 };

/** The phone with everything that this browser can add to it; `canPop` tells whether the client has a page to close. */
export function createBrowserPhone(canPop: () => boolean): SimulatedPhone {
  const lock = new ScreenLock();
  const device: Device = {
    haptic: (kind) => void navigator.vibrate?.(buzz[kind]),
    keepScreenOn: (on) => lock.keep(on),
    copy: (text) => navigator.clipboard.writeText(text),
    paste: () => navigator.clipboard.readText(),
    store,
    fit: async (...picture) => (await import('./fit_picture')).fitPicture(...picture),
    openCamera: async (...place) => (await import('./camera')).openCamera(...place),
    createWebView: (options) => {
      if (!provided.kind) throw new Error('Whoever embeds a page draws it with WebView');
      return new provided.kind(options, {
        // The null passed last is what a dismissed question resolves to. Confirm compares with it,
        // so an accepted question counts as yes even when its value is the empty string.
        alert: async (text) => void (await phone.ask('page', { kind: 'alert', text, value: '' }, null)),
        confirm: async (text) => (await phone.ask('page', { kind: 'confirm', text, value: '' }, null)) !== null,
        prompt: (text, value) => phone.ask('page', { kind: 'prompt', text, value }, null),
        canPop,
        typeInto: (field) => phone.typeInto(field),
        stopTyping: (field) => phone.stopTyping(field),
      });
    },
    // Answers true even when the host could not open the address: the notice then has `opened`
    // false and offers the person a link instead.
    openOutside: async (url) => {
      const opened = await host.system.openOutside(url).catch(() => false);
      phone.notice.value = { url, opened };
      return true;
    },
    restart: (handover) => {
      sessionStorage.setItem(handoverKey, JSON.stringify(handover));
      location.reload();
      // Never settles, so whoever awaits the restart does not run on while the page is being
      // replaced.
      return new Promise(() => {});
    },
  };
  // The web view callbacks above name `phone` before this line; that works because they run only
  // later, once it is assigned.
  const phone = createPhone({
    device,
    components: nativeComponents,
    keyboardMotion: 250,
    handover: takeHandover(),
  });
  joinLifecycle(phone, lock);
  void rememberPermissions(phone);
  void receiveTexts(phone);
  return phone;
}

function joinLifecycle(phone: SimulatedPhone, lock: ScreenLock): void {
  // A window that only lost the focus still shows its film.
  document.addEventListener('visibilitychange', () => {
    phone.moveTo(document.hidden ? 'paused' : 'resumed');
    if (!document.hidden) lock.takeAgain();
  });
  window.addEventListener('pagehide', (event) => {
    // A persisted page may come back from the browser's cache, so only one that is truly leaving
    // becomes detached.
    if (!event.persisted) phone.moveTo('detached');
  });
  // A page opened in a background tab gets no change event for that, and the phone starts as
  // resumed.
  if (document.hidden) phone.moveTo('paused');

  const { connection } = navigator as Navigator & { connection?: EventTarget & { type?: string } };
  phone.tellsMobileData = connection?.type !== undefined;
  const connect = () => {
    const isMobile = connection?.type === 'cellular';
    // Being offline goes first. A browser that doesn't tell its connection type counts as wifi
    // while online.
    phone.connectivity.value = !navigator.onLine ? 'none' : isMobile ? 'mobile' : 'wifi';
  };
  connection?.addEventListener('change', connect);
  window.addEventListener('online', connect);
  window.addEventListener('offline', connect);
  connect();
}

/** Streams the file to the phone; it never lies in the page's memory as a whole. */
async function store(file: File): Promise<PickedFile> {
  const path = pickedPath(file.name);
  const reply = await fetch(fileAddress(path), { method: 'PUT', body: file });
  // Fetch rejects only when the request itself fails; an error status has to be checked here.
  if (!reply.ok) throw new Error(`The file was not taken: ${reply.status}`);
  return { path, name: file.name, type: file.type, size: file.size };
}

const permissionsKey = 'phone.permissions';

/** As on a phone, an answer holds until the person changes it in the settings. */
async function rememberPermissions(phone: SimulatedPhone): Promise<void> {
  const kept = await host.preferences.get(permissionsKey).catch(() => null);
  // Answers given while the preferences were being read win over the kept ones.
  phone.permissions.value = { ...looseObject(kept), ...phone.permissions.value };
  phone.permissions.subscribe(
    () => void host.preferences.set(permissionsKey, JSON.stringify(phone.permissions.value)).catch(() => {}),
  );
}

async function receiveTexts(phone: SimulatedPhone): Promise<never> {
  const onText = (text: string) => {
    phone.notice.value = { text };
  };
  for (;;) {
    // Ends with the link to the host.
    await host.system.watchTexts({ onText }).catch(() => {});
    // The pause keeps a link that fails at once from turning this loop into a busy one.
    await new Promise((done) => setTimeout(done, 1000));
  }
}

/** The browser takes its lock back whenever the page is hidden. */
class ScreenLock {
  /**
   * Outlives the lock itself, so takeAgain knows whether to ask for a new one.
   */
  private wanted = false;
  private lock: Promise<WakeLockSentinel | undefined> | undefined;

  keep(on: boolean): void {
    this.wanted = on;
    if (on) this.takeAgain();
    else {
      // Goes through the promise, so a lock still being requested is released as soon as it
      // arrives.
      void this.lock?.then((lock) => lock?.release()).catch(() => {});
      this.lock = undefined;
    }
  }

  takeAgain(): void {
    if (this.wanted) this.lock = navigator.wakeLock?.request('screen').catch(() => undefined);
  }
}
