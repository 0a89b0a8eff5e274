import type { GuestFacts, GuestMessage } from './messages';

/** What every part of the guest script works with. */
export interface PageSide {
  facts: GuestFacts;
  say(message: GuestMessage): void;
  /** Holds the page's script until the client has answered. */
  ask(kind: 'alert' | 'confirm' | 'prompt' | 'navigate' | 'open', text: string, value?: string): unknown;
  /** The site's own address in place of the one under which the frame knows it. */
  realAddress(url: string | URL): string;
}

export const define = (target: object, name: string, descriptor: PropertyDescriptor): unknown =>
  Object.defineProperty(target, name, { configurable: true, ...descriptor });
