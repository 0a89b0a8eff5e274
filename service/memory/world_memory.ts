import { randomUUID } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, renameSync, rmSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { copyOf, readKept } from '../../src/platform/host/storage/kept_file';
import { removeUnfinished, writeWhole } from '../../src/platform/host/storage/write_file';
import { Ledger, moves } from '../world/money/ledger';
import { Account } from '../world/people/account';
import { Marks } from '../world/people/marks';
import { Comments } from '../world/works/comments';
import { DramaShelf } from '../world/works/dramas';
import type { World } from '../world/world';
import { Changes } from './changes';

/** Empty ones, onto which what was kept is put: whatever is newer than that stays as it is in them. */
const makersFor = ({ nextId }: World) => ({
  Account: () => new Account(0, '', 0, nextId, ''),
  Ledger: () => new Ledger(nextId),
  Marks: () => new Marks(),
  Comments: () => new Comments(),
  DramaShelf: () => new DramaShelf(),
});
const pause = 1000;
/** What is written while nobody has done anything. */
const nothing = JSON.stringify({ changes: [], made: [] });

/** Keeps what people did in a file, so that the next start finds it. */
export class WorldMemory {
  /** From it the seeded people have the same guids at every start. */
  readonly secret: string;
  private readonly found: string | undefined;
  private changes: Changes | undefined;
  private written = '';
  private writtenMoves = moves.count;
  private timer: NodeJS.Timeout | undefined;
  private writing: Promise<void> = Promise.resolve();
  private readonly named = new Set<string>();

  constructor(private readonly place: string) {
    mkdirSync(dirname(place), { recursive: true });
    removeUnfinished(dirname(place));
    this.bringBack();
    const [secret, found] = readKept(place, readWorld) ?? [randomUUID(), undefined];
    this.secret = secret;
    this.found = found;
  }

  /** True when something has been kept; files that belong to it must stay too. */
  get isThere(): boolean {
    return this.found !== undefined;
  }

  /** Brings a freshly seeded world to where it was. */
  join(world: World): void {
    this.changes = new Changes(world, makersFor(world), [world.delivery, world.settings, world.tickets.news]);
    if (this.found === undefined) return;
    try {
      const lost = this.changes.read(this.found);
      if (lost > 0) console.error(`${lost} things that were kept belong to what this service no longer has`);
      world.resume();
    } catch (error) {
      console.error(`What was kept does not fit this service and is set aside: ${error}`);
      for (const file of [this.place, copyOf(this.place)])
        if (existsSync(file)) renameSync(file, `${file}.old-${Date.now()}`);
    }
  }

  /** Called after anything that may have changed the world. */
  touch(): void {
    if (!this.changes) return;
    this.timer ??= setTimeout(() => {
      this.timer = undefined;
      void this.save();
    }, pause).unref();
  }

  /** Nobody hears that money has moved before that is written. */
  async saveMoney(): Promise<void> {
    if (this.changes && moves.count !== this.writtenMoves) await this.save();
  }

  private save(): Promise<void> {
    this.writing = this.writing.then(() => this.write()).catch((error: unknown) => console.error(error));
    return this.writing;
  }

  /** The last word, before the service ends. */
  async close(): Promise<void> {
    clearTimeout(this.timer);
    await this.writing;
    await this.write().catch((error: unknown) => console.error(error));
  }

  /** From now on nothing is kept. */
  forget(): void {
    clearTimeout(this.timer);
    this.changes = undefined;
    for (const file of [this.place, copyOf(this.place), ...this.setAside]) rmSync(file, { force: true });
  }

  /** What earlier starts could not read, the newest last. */
  private get setAside(): string[] {
    const folder = dirname(this.place);
    const names = readdirSync(folder).filter((name) => name.startsWith(`${basename(this.place)}.old-`));
    return names.sort().map((name) => join(folder, name));
  }

  /** It may have been an older service that could not read it: it is tried again while nothing was done since. */
  private bringBack(): void {
    const last = this.setAside.at(-1);
    if (last === undefined) return;
    const [, since = nothing] = readKept(this.place, readWorld) ?? [];
    if (since === nothing) renameSync(last, this.place);
  }

  private async write(): Promise<void> {
    this.writtenMoves = moves.count;
    const changes = this.changes?.write();
    if (changes === undefined || changes === this.written) return;
    this.nameUnknown();
    await writeWhole(this.place, `${this.secret}\n${changes}`, copyOf(this.place));
    // Only now: what a full disk did not take is tried again with the next change.
    this.written = changes;
    if (!this.changes) this.forget();
  }

  private nameUnknown(): void {
    for (const name of this.changes?.unknown ?? []) {
      if (this.named.has(name)) continue;
      this.named.add(name);
      console.error(
        `${name} is missing among those that can be made in world_memory.ts: nothing of it outlives the service`,
      );
    }
  }
}

/** The secret, and what people did; a file that was cut short is none. */
function readWorld(content: Buffer): [secret: string, changes: string] {
  const text = content.toString();
  const end = text.indexOf('\n');
  JSON.parse(text.slice(end + 1));
  if (end < 1) throw new Error('no secret');
  return [text.slice(0, end), text.slice(end + 1)];
}
