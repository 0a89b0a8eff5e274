import type { CallOptions } from './call';

export interface FileEntry {
  name: string;
  path: string;
  directory: boolean;
  size: number;
  /** Milliseconds since the epoch. */
  modified: number;
}

export interface FileRange {
  offset: number;
  length: number;
}

/**
 * A file of the phone is named by a path that begins with one of four directories: `/documents` stays, `/temporary`
 * may be emptied at any time, `/external` is the application's own storage for large files, `/gallery` is the photo
 * gallery, where a picture is only ever added.
 */
export interface Files {
  read(path: string, range?: Partial<FileRange>): Promise<Uint8Array>;
  readText(path: string): Promise<string>;
  /** Directories on the way are made; a write that is cut off leaves the old content. */
  write(path: string, data: Uint8Array | string): Promise<void>;
  append(path: string, data: Uint8Array | string): Promise<void>;
  rename(from: string, to: string): Promise<void>;
  copy(from: string, to: string): Promise<void>;
  /** Removes a file or a whole directory; nothing happens when there is none. */
  remove(path: string): Promise<void>;
  makeDirectory(path: string): Promise<void>;
  stat(path: string): Promise<FileEntry | null>;
  /** Empty when there is no such directory. */
  list(path: string): Promise<FileEntry[]>;
  /** Bytes of a file, or of everything below a directory. */
  size(path: string): Promise<number>;
  /** Hex MD5 over a file, or over the given ranges of it and texts, one after the other. */
  md5(path: string, parts?: (FileRange | string)[], options?: CallOptions): Promise<string>;
}

/** The address under which the page may load a file of the phone, with byte ranges. */
export const fileAddress = (path: string): string => `/_host/file${path.split('/').map(encodeURIComponent).join('/')}`;

/** Whether a picture or film is a file of the phone; everything else comes from the network. */
export const isPhoneFile = (path: string): boolean => /^\/(documents|temporary|external|gallery)\//.test(path);
