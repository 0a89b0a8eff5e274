import { host } from '@/platform/host';

const hashedWhole = 10 * 1024 * 1024;
const sample = 1024 * 1024;

/** Knows a file by its bytes, wherever it lies; a large one by its ends and its size. */
export function fingerprint(path: string, size: number, signal?: AbortSignal): Promise<string> {
  if (size <= hashedWhole) return host.files.md5(path, undefined, { signal });
  const ends = [{ offset: 0, length: sample }, { offset: size - sample, length: sample }, String(size)];
  return host.files.md5(path, ends, { signal });
}
