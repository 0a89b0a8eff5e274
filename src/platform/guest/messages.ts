/** What the guest script finds on its own script element. */
export interface GuestFacts {
  /** The site whose pages these are; empty for a page made of a text. */
  site: string;
  userAgent: string;
  status?: number;
  /** Why there is no page. */
  error?: string;
  /** Another site to which the server leads on. */
  redirect?: string;
}

/** Which keys a field is typed with. */
export type Keys = 'letters' | 'capitals' | 'digits' | 'decimal';

/** From the embedded page to the client. */
export type GuestMessage =
  | { kind: 'start'; url: string; status?: number; error?: string }
  | { kind: 'progress'; percent: number }
  | { kind: 'stop'; url: string }
  | { kind: 'missing'; url: string }
  | { kind: 'console'; level: 'debug' | 'info' | 'warn' | 'error'; text: string }
  | { kind: 'title'; title: string }
  | { kind: 'call'; id: number; name: string; values: unknown[] }
  | { kind: 'result'; id: number; value?: unknown; error?: string }
  /** The phone's back gesture, made while the page had the focus. */
  | { kind: 'back' }
  /** The field that wants the keyboard; no keys when none does. */
  | { kind: 'field'; keys?: Keys }
  /** A link whose file is to be kept. */
  | { kind: 'file'; url: string }
  /** How many steps lie behind it inside of the page. */
  | { kind: 'steps'; count: number }
  /** The page wants the one before it. */
  | { kind: 'previous' }
  | { kind: 'close' }
  /** What it does with a window that it opened. */
  | { kind: 'window'; id: string; url?: string };

/** From the client to the embedded page. */
export type ClientMessage =
  | { kind: 'evaluate'; id: number; script: string }
  | { kind: 'result'; id: number; value?: unknown; error?: string }
  | { kind: 'key'; key: string };
