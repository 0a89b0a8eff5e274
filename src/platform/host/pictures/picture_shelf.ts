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
const directory = '/temporary/pictures';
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

/**
 * Decrypted pictures on the disk. A file is whole before the index names it, so whatever moment the process ends
 * at leaves at most a file that nobody names; the next start clears it away.
 */
export class PictureShelf {
  private readonly ready: Promise<unknown>;

  constructor(
    private readonly data: DataDirectory,
    private readonly database: Database,
    private readonly largest: number,
    private readonly now: () => number,
  ) {
    this.ready = database
      .run('pictures', [{ sql: table }])
      .then(() => this.clearUnnamed())
      .catch(() => {});
  }

  /** The file of a picture; `expired` when it is time to fetch it again. */
  async find({ cache, address }: PictureSource): Promise<{ file: string; expired: boolean } | undefined> {
    await this.ready;
    const sql = 'SELECT * FROM pictures WHERE cache = ? AND address = ?';
    // An index that cannot be read costs a second fetch, never a picture.
    const [row] = await this.database.all<Row>('pictures', sql, [cache, address]).catch(() => []);
    if (!row || !existsSync(this.data.resolve(row.file))) return undefined;
    const now = this.now();
    if (Math.abs(now - row.used) > usePrecision)
      await this.change({ sql: 'UPDATE pictures SET used = ? WHERE file = ?', values: [now, row.file] });
    return { file: row.file, expired: Math.abs(now - row.fetched) >= lifetimes[cache] };
  }

  /** Each fetch makes a file of its own: one that is being shown never changes. */
  name({ cache, address }: PictureSource, type: string): string {
    const name = createHash('sha1').update(`${cache} ${address} ${this.now()}`).digest('hex').slice(0, 24);
    return `${directory}/${name}.${type}`;
  }

  async put({ cache, address }: PictureSource, file: string, bytes: Uint8Array): Promise<void> {
    await this.ready;
    await saveWhole(this.data.resolve(file), Readable.from([bytes]));
    const former = await this.files('cache = ? AND address = ?', [cache, address]);
    await this.change({
      sql: 'INSERT OR REPLACE INTO pictures VALUES (?, ?, ?, ?, ?, ?)',
      values: [cache, address, file, bytes.length, this.now(), this.now()],
    });
    await this.discard(former.filter((one) => one !== file));
    await this.makeRoom();
  }

  async remove(cache: PictureCache, address: string): Promise<void> {
    await this.ready;
    const former = await this.files('cache = ? AND address = ?', [cache, address]);
    await this.change({ sql: 'DELETE FROM pictures WHERE cache = ? AND address = ?', values: [cache, address] });
    await this.discard(former);
  }

  /** Gives up those that were not looked at for the longest time. */
  private async makeRoom(): Promise<void> {
    const [sum] = await this.database.all<{ size: number }>('pictures', 'SELECT sum(size) AS size FROM pictures');
    let over = (sum?.size ?? 0) - this.largest;
    if (over <= 0) return;
    over += this.largest / 10;
    const oldest = await this.database.all<Row>('pictures', 'SELECT * FROM pictures ORDER BY used LIMIT 500');
    const leaving: string[] = [];
    for (const { file, size } of oldest) {
      if (over <= 0) break;
      over -= size;
      leaving.push(file);
    }
    await this.change(...leaving.map((file) => ({ sql: 'DELETE FROM pictures WHERE file = ?', values: [file] })));
    await this.discard(leaving);
  }

  private async files(where: string, values: string[]): Promise<string[]> {
    const rows = await this.database.all<Row>('pictures', `SELECT * FROM pictures WHERE ${where}`, values);
    return rows.map(({ file }) => file);
  }

  private async change(...statements: SqlStatement[]): Promise<void> {
    await this.database.run('pictures', statements).catch(() => {});
  }

  private async discard(files: string[]): Promise<void> {
    for (const file of files) await rm(this.data.resolve(file), { force: true });
  }

  private async clearUnnamed(): Promise<void> {
    const place = this.data.resolve(directory);
    mkdirSync(place, { recursive: true });
    const found = await readdir(place);
    const named = new Set((await this.files('true', [])).map((file) => basename(file)));
    await this.discard(found.filter((name) => !named.has(name)).map((name) => `${directory}/${name}`));
  }
}
