import { createHash } from 'node:crypto';
import { existsSync, mkdirSync } from 'node:fs';
import { readdir, rm } from 'node:fs/promises';
import { basename } from 'node:path';
import { Readable } from 'node:stream';
import type { PictureCache, PictureSource } from '../../contract/pictures';
import type { Database, SqlStatement } from '../../contract/storage';
import type { DataDirectory } from '../storage/data_directory';
import { saveWhole } from '../storage/write_file';

const day = 86_400_000;
const lifetimes: Record<PictureCache, number> = { image: day, avatar: 7 * day };
export const directory = '/temporary/pictures';
/** The time of the last use is only written again when it has moved this far. */
const usePrecision = 600_000;

interface Row extends Record<string, string | number> {
  cache: string;
  address: string;
  file: string;
  size: number;
  fetched: number;
  used: number;
}

const table = `CREATE TABLE IF NOT EXISTS pictures (
  cache TEXT NOT NULL, address TEXT NOT NULL, file TEXT NOT NULL,
  size INTEGER NOT NULL, fetched INTEGER NOT NULL, used INTEGER NOT NULL,
  PRIMARY KEY (cache, address)) WITHOUT ROWID`;

type Place = Pick<PictureSource, 'cache' | 'address'>;
export const keyOf = ({ cache, address }: { cache: string; address: string }) => `${cache} ${address}`;

/**
 * Decrypted pictures on the disk, with their index in the database and a copy of it in memory. A file is whole
 * before the index names it, so whatever moment the process ends at leaves at most a file that nobody names; the
 * next start clears it away.
 */
export class PictureShelf {
  private readonly rows = new Map<string, Row>();
  private size = 0;
  private readonly ready: Promise<void>;

  constructor(
    private readonly data: DataDirectory,
    private readonly database: Database,
    private readonly largest: number,
    private readonly now: () => number,
  ) {
    this.ready = this.open().catch(() => {});
  }

  /** The file of a picture; `expired` when it is time to fetch it again. */
  async find(place: Place): Promise<{ file: string; expired: boolean } | undefined> {
    await this.ready;
    const row = this.rows.get(keyOf(place));
    if (!row || !existsSync(this.data.resolve(row.file))) return undefined;
    const now = this.now();
    if (Math.abs(now - row.used) > usePrecision) {
      row.used = now;
      void this.write({ sql: 'UPDATE pictures SET used = ? WHERE file = ?', values: [now, row.file] });
    }
    return { file: row.file, expired: Math.abs(now - row.fetched) >= lifetimes[place.cache] };
  }

  /** Each fetch makes a file of its own: one that is being shown never changes. */
  name(place: Place, type: string): string {
    const name = createHash('sha1')
      .update(`${keyOf(place)} ${this.now()}`)
      .digest('hex')
      .slice(0, 24);
    return `${directory}/${name}.${type}`;
  }

  async put({ cache, address }: Place, file: string, bytes: Uint8Array): Promise<void> {
    await this.ready;
    await saveWhole(this.data.resolve(file), Readable.from([bytes]));
    const former = this.take({ cache, address });
    const row = { cache, address, file, size: bytes.length, fetched: this.now(), used: this.now() };
    this.rows.set(keyOf(row), row);
    this.size += row.size;
    const leaving = this.makeRoom();
    await this.write(
      { sql: 'INSERT OR REPLACE INTO pictures VALUES (?, ?, ?, ?, ?, ?)', values: Object.values(row) },
      ...leaving.map(({ file }) => ({ sql: 'DELETE FROM pictures WHERE file = ?', values: [file] })),
    );
    if (former && former.file !== file) leaving.push(former);
    await this.discard(leaving.map((one) => one.file));
  }

  /** The picture is still the one that was fetched. */
  async confirm(place: Place): Promise<void> {
    const row = this.rows.get(keyOf(place));
    if (!row) return;
    row.fetched = this.now();
    await this.write({ sql: 'UPDATE pictures SET fetched = ? WHERE file = ?', values: [row.fetched, row.file] });
  }

  async remove(place: Place): Promise<void> {
    await this.ready;
    const row = this.take(place);
    if (!row) return;
    await this.write({ sql: 'DELETE FROM pictures WHERE file = ?', values: [row.file] });
    await this.discard([row.file]);
  }

  private take(place: Place): Row | undefined {
    const row = this.rows.get(keyOf(place));
    if (row) this.size -= row.size;
    this.rows.delete(keyOf(place));
    return row;
  }

  /** Gives up those that were not looked at for the longest time. */
  private makeRoom(): Row[] {
    if (this.size <= this.largest) return [];
    const leaving: Row[] = [];
    for (const row of [...this.rows.values()].sort((a, b) => a.used - b.used)) {
      if (this.size <= this.largest * 0.9) break;
      leaving.push(this.take(row as unknown as Place)!);
    }
    return leaving;
  }

  private async write(...statements: SqlStatement[]): Promise<void> {
    await this.database.run('pictures', statements).catch(() => {});
  }

  private async discard(files: string[]): Promise<void> {
    for (const file of files) await rm(this.data.resolve(file), { force: true });
  }

  private async readIndex(): Promise<void> {
    await this.database.run('pictures', [{ sql: table }]);
    for (const row of await this.database.all<Row>('pictures', 'SELECT * FROM pictures')) {
      this.rows.set(keyOf(row), row);
      this.size += row.size;
    }
  }

  private async open(): Promise<void> {
    // An index that cannot be read costs a second fetch, never a picture; files that it does not name would pile up.
    await this.readIndex().catch(() => {});
    const place = this.data.resolve(directory);
    mkdirSync(place, { recursive: true });
    const named = new Set([...this.rows.values()].map(({ file }) => basename(file)));
    const unnamed = (await readdir(place)).filter((name) => !named.has(name));
    await this.discard(unnamed.map((name) => `${directory}/${name}`));
  }
}
