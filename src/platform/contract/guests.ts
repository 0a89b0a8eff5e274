import type { CallOptions } from './call';

/** Something that an embedded page's script asks; it stands still until the answer. */
export interface GuestQuestion {
  id: string;
  /** The view in which the page runs. */
  view: string;
  kind: 'alert' | 'confirm' | 'prompt' | 'navigate' | 'open' | 'file';
  /** The message, or the address to go to. */
  text: string;
  value: string;
}

export type GuestAnswer = string | boolean | null;

/** Brings foreign pages into frames of another site than the client's own. */
export interface Guests {
  /**
   * The address under which a frame loads this page; nothing else of the web is reached through it. The view hears
   * when there is a file in the page's place.
   */
  admit(page: { url: string } | { html: string }, options?: { userAgent?: string; view?: string }): Promise<string>;
  /** The next page under this address comes with an order to forget what is cached. */
  clearCache(address: string): Promise<void>;
  /** Runs until it is cancelled. */
  listen(options: CallOptions & { onQuestion: (question: GuestQuestion) => void }): Promise<void>;
  answer(id: string, answer: GuestAnswer): Promise<void>;
}
