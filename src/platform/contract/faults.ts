import type { CallOptions } from './call';

/** An error on the host that was no answer to anybody's call. */
export interface Fault {
  name: string;
  message: string;
  stack: string;
  /** The program or the thread in which it came up. */
  place: string;
  /** Milliseconds since the epoch. */
  time: number;
}

export interface Faults {
  /**
   * Tells of each fault, those of earlier runs first. The host keeps it until the listener is done with it; the call
   * ends when it is cancelled.
   */
  watch(options: CallOptions & { onFault: (fault: Fault) => Promise<void> }): Promise<void>;
}
