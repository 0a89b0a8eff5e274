/*
 * Runs SQL on SQLite files that are named by the caller and lie in the phone's documents. A file
 * is opened and checked on first use, then its connection stays in a map until `close`. Both `all`
 * and `run` go through `open`, which turns callers away once the host is ending.
 */
import { renameSync, rmSync } from 'node:fs';
import SqliteFile from 'node-sqlite3-wasm';
import { PlatformFailure } from '../../contract/failure';
import type { Database, SqlValue } from '../../contract/storage';
import type { DataDirectory } from './data_directory';

interface OpenDatabase extends Database {
  close(): void;
}

export function createDatabase(data: DataDirectory): OpenDatabase {
  const files = new Map<string, SqliteFile.Database>();
  let isClosed = false;

  const connect = (place: string) => {
    // A directory has one host, so whoever left this lock behind was killed.
    rmSync(`${place}.lock`, { recursive: true, force: true });
    const file = new SqliteFile.Database(place);
    try {
      // Nobody shares these files, and this SQLite has no memory to share.
      file.exec('PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL');
      const [found] = Object.values(file.get('PRAGMA quick_check(1)') ?? {});
      // The word "malformed" matters: `open` looks for it to tell damage from other failures.
      if (found !== 'ok') throw new Error(`database disk image is malformed: ${found}`);
      return file;
    } catch (error) {
      file.close();
      throw error;
    }
  };

  const open = (name: string) => {
    if (isClosed) throw new PlatformFailure('cancelled', 'The host is ending');
    // Without dots or slashes a name cannot lead out of the folder.
    if (!/^[a-zA-Z0-9_]{1,64}$/.test(name)) throw new PlatformFailure('refused', `Not a database name: ${name}`);
    let file = files.get(name);
    if (!file) {
      const place = data.resolve(`/documents/${name}.db`);
      try {
        file = connect(place);
      } catch (error) {
        if (!/not a database|malformed|unsupported file/.test((error as Error).message)) throw error;
        // What lies in these files can be fetched again, so a damaged one is set aside.
        renameSync(place, `${place}.damaged-${Date.now()}`);
        // These belong to the file just set aside and must not meet the new one.
        rmSync(`${place}-wal`, { force: true });
        rmSync(`${place}-shm`, { force: true });
        file = connect(place);
      }
      files.set(name, file);
    }
    return file;
  };

  return {
    async all<Row extends Record<string, SqlValue>>(name: string, sql: string, values: SqlValue[] = []) {
      return open(name).all(sql, values) as Row[];
    },
    async run(name, statements) {
      const file = open(name);
      // Nothing is awaited before the commit, so two calls cannot mix their statements in one
      // transaction.
      file.exec('BEGIN IMMEDIATE');
      try {
        const changes = statements.map(({ sql, values = [] }) => file.run(sql, values).changes);
        file.exec('COMMIT');
        return changes;
      } catch (error) {
        // SQLite ends the transaction itself on some errors; a second rollback would then throw
        // and hide the first error.
        if (file.inTransaction) file.exec('ROLLBACK');
        throw error;
      }
    },
    close() {
      isClosed = true;
      for (const file of files.values()) file.close();
      files.clear();
    },
  };
}
