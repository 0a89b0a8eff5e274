import { renameSync, rmSync } from 'node:fs';
import SqliteDatabase from 'better-sqlite3';
import { PlatformFailure } from '../../contract/failure';
import type { Database, SqlValue } from '../../contract/storage';
import type { DataDirectory } from './data_directory';

interface OpenDatabase extends Database {
  close(): void;
}

export function createDatabase(data: DataDirectory): OpenDatabase {
  const files = new Map<string, SqliteDatabase.Database>();

  const connect = (place: string) => {
    const file = new SqliteDatabase(place);
    try {
      file.pragma('journal_mode = WAL');
      file.pragma('synchronous = NORMAL');
      const found = file.pragma('quick_check(1)', { simple: true });
      if (found !== 'ok') throw Object.assign(new Error(`${place}: ${found}`), { code: 'SQLITE_CORRUPT' });
      return file;
    } catch (error) {
      file.close();
      throw error;
    }
  };

  const open = (name: string) => {
    if (!/^[a-zA-Z0-9_]{1,64}$/.test(name)) throw new PlatformFailure('refused', `Not a database name: ${name}`);
    let file = files.get(name);
    if (!file) {
      const place = data.resolve(`/documents/${name}.db`);
      try {
        file = connect(place);
      } catch (error) {
        if (!/^SQLITE_(NOTADB|CORRUPT)/.test((error as { code?: string }).code ?? '')) throw error;
        // What lies in these files can be fetched again, so a damaged one is set aside.
        renameSync(place, `${place}.damaged-${Date.now()}`);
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
      return open(name)
        .prepare<SqlValue[], Row>(sql)
        .all(...values);
    },
    async run(name, statements) {
      const file = open(name);
      return file.transaction(() =>
        statements.map(({ sql, values = [] }) => file.prepare<SqlValue[]>(sql).run(...values).changes),
      )();
    },
    close() {
      for (const file of files.values()) file.close();
      files.clear();
    },
  };
}
