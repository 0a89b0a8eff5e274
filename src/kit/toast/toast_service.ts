import { ValueNotifier } from '@/core/state/notifier';
import { phone } from '@/platform/phone';

type ToastType = 'success' | 'error' | 'warning' | 'info';

export interface Toast {
  id: number;
  message: string;
  type: ToastType;
  /** A tap leads there. */
  action?: ToastAction;
}

interface ToastAction {
  text: string;
  run: () => void;
}

interface ToastOptions {
  type?: ToastType;
  length?: keyof typeof lengths;
  action?: ToastAction;
}

const lengths = { short: 2000, long: 3500 };
const most = 3;

let count = 0;

/** Short words at the bottom of the screen, over whatever page is there. */
export const ToastService = {
  /** The oldest first. */
  shown: new ValueNotifier<readonly Toast[]>([]),

  show(message: string, { type = 'info', length = 'short', action }: ToastOptions = {}): void {
    // The same words again only start their time anew, where they stand.
    const { value } = this.shown;
    const same = value.find((one) => one.message === message);
    const toast: Toast = { id: same?.id ?? ++count, message, type, action };
    phone.note('toast', { message, type });
    this.shown.value = same ? value.map((one) => (one === same ? toast : one)) : [...value, toast].slice(-most);
    setTimeout(() => {
      if (this.shown.value.includes(toast)) this.shown.value = this.shown.value.filter((one) => one !== toast);
    }, lengths[length]);
  },

  /** Whoever follows it has read it: a second tap finds nothing. */
  follow(toast: Toast): void {
    if (!this.shown.value.includes(toast)) return;
    this.shown.value = this.shown.value.filter((one) => one !== toast);
    toast.action?.run();
  },

  /** Takes back what is no longer so. */
  hide(message: string): void {
    this.shown.value = this.shown.value.filter((one) => one.message !== message);
  },

  error(message: string): void {
    this.show(message, { type: 'error', length: 'long' });
  },

  success(message: string): void {
    this.show(message, { type: 'success' });
  },
};
