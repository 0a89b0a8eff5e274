import { EventEmitter, once } from 'node:events';
import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { redactText } from '@/core/utils/redact';
import type { Fault, Faults } from '../contract/faults';

/** A host that fails at every start must not fill the disk. */
const mostKept = 20;

/** Keeps the host's own errors, a file for each, until the page has taken them. */
export class FaultLog implements Faults {
  private count = 0;
  private readonly given = new Set<string>();
  private readonly news = new EventEmitter();

  constructor(private readonly directory: string) {
    mkdirSync(directory, { recursive: true, mode: 0o700 });
  }

  /** Writes before it returns, since the program may be about to end. */
  note(error: unknown, place: string): void {
    const { name, message, stack = '' } = error instanceof Error ? error : new Error(String(error));
    const time = Date.now();
    const fault: Fault = { name, message: redactText(`${name}: ${message}`), stack: redactText(stack), place, time };
    try {
      if (this.names().length >= mostKept) return;
      writeFileSync(join(this.directory, `${time}_${++this.count}.json`), JSON.stringify(fault), { mode: 0o600 });
    } catch {
      // A full disk: the error itself still shows where the host was started.
    }
    this.news.emit('fault');
  }

  async watch({ onFault, signal }: Parameters<Faults['watch']>[0]): Promise<void> {
    while (!signal?.aborted) {
      const name = this.names().find((one) => !this.given.has(one));
      if (name === undefined) await once(this.news, 'fault', { signal }).catch(() => {});
      else await this.give(name, onFault);
    }
  }

  private async give(name: string, onFault: (fault: Fault) => Promise<void>): Promise<void> {
    const place = join(this.directory, name);
    this.given.add(name);
    try {
      const fault = read(place);
      if (fault) await onFault(fault);
      rmSync(place);
    } finally {
      this.given.delete(name);
    }
  }

  private names(): string[] {
    return readdirSync(this.directory).sort();
  }
}

/** Undefined for a file that was cut off. */
function read(place: string): Fault | undefined {
  try {
    return JSON.parse(readFileSync(place, 'utf8')) as Fault;
  } catch {
    return undefined;
  }
}
