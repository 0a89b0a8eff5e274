import { randomUUID } from 'node:crypto';
import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { rename, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { Ledger } from '../world/money/ledger';
import { Account } from '../world/people/account';
import { Marks } from '../world/people/marks';
import { Comments } from '../world/works/comments';
import { DramaShelf } from '../world/works/dramas';
import type { World } from '../world/world';
import { Changes } from './changes';

const makers = { Account, Ledger, Marks, Comments, DramaShelf };
const pause = 1000;

/** Keeps what people did in a file, so that the next start finds it. */
export class WorldMemory {
  /** From it the seeded people have the same guids at every start. */
  readonly secret: string;
  private readonly found: string | undefined;
  private changes: Changes | undefined;
  private written = '';
  private timer: NodeJS.Timeout | undefined;
  private writing: Promise<void> = Promise.resolve();

  constructor(private readonly place: string) {
    mkdirSync(dirname(place), { recursive: true });
    const [secret, ...rest] = this.readFile().split('\n');
    this.secret = secret || randomUUID();
    this.found = rest.join('\n') || undefined;
  }

  /** True when something has been kept; files that belong to it must stay too. */
  get isThere(): boolean {
    return this.found !== undefined;
  }

  /** Brings a freshly seeded world to where it was. */
  join(world: World): void {
    this.changes = new Changes(world, makers, [world.delivery, world.settings, world.tickets.news]);
    if (this.found === undefined) return;
    try {
      this.changes.read(this.found);
      world.resume();
    } catch (error) {
      console.error(`What was kept does not fit this service and is set aside: ${error}`);
      renameSync(this.place, `${this.place}.old-${Date.now()}`);
    }
  }

  /** Called after anything that may have changed the world. */
  touch(): void {
    if (!this.changes) return;
    this.timer ??= setTimeout(() => {
      this.timer = undefined;
      this.writing = this.writing.then(() => this.write()).catch((error: unknown) => console.error(error));
    }, pause).unref();
  }

  /** The last word, before the service ends. */
  async close(): Promise<void> {
    clearTimeout(this.timer);
    await this.writing;
    const content = this.next();
    if (content === undefined) return;
    writeFileSync(this.part, content, { mode: 0o600 });
    renameSync(this.part, this.place);
  }

  /** From now on nothing is kept. */
  forget(): void {
    clearTimeout(this.timer);
    this.changes = undefined;
    rmSync(this.place, { force: true });
  }

  private get part(): string {
    return `${this.place}.part`;
  }

  private async write(): Promise<void> {
    const content = this.next();
    if (content === undefined) return;
    await writeFile(this.part, content, { mode: 0o600 });
    if (this.changes) await rename(this.part, this.place);
  }

  /** Undefined when nothing has changed. */
  private next(): string | undefined {
    const changes = this.changes?.write();
    if (changes === undefined || changes === this.written) return undefined;
    this.written = changes;
    return `${this.secret}\n${changes}`;
  }

  private readFile(): string {
    try {
      return readFileSync(this.place, 'utf8');
    } catch {
      return '';
    }
  }
}
