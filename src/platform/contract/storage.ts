export type PreferenceValue = string | number | string[];

export interface Preferences {
  get(key: string): Promise<PreferenceValue | null>;
  /** All values whose key begins with the prefix. */
  all(prefix?: string): Promise<Record<string, PreferenceValue>>;
  /** Resolves when the value is on the disk. */
  set(key: string, value: PreferenceValue): Promise<void>;
  remove(...keys: string[]): Promise<void>;
}

/** Encrypted at rest; its key is not in the file that holds the values. */
export interface SecureStore {
  read(key: string): Promise<string | null>;
  write(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
  keys(): Promise<string[]>;
}

export type SqlValue = string | number | Uint8Array | null;
export interface SqlStatement {
  sql: string;
  values?: SqlValue[];
}

/** One SQLite file for each name, below the documents directory. */
export interface Database {
  all<Row extends Record<string, SqlValue>>(name: string, sql: string, values?: SqlValue[]): Promise<Row[]>;
  /** All statements in one transaction; answers the rows changed by each. */
  run(name: string, statements: SqlStatement[]): Promise<number[]>;
}
