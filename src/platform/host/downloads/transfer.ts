/** Why a download is broken off whose next try goes on with what is there. */
export const hostEnds = new Error('The host ends');

/** What somebody who fetches a film for the disk is told and tells. */
export interface Transfer {
  signal: AbortSignal;
  /** Bytes, the second of them an estimate while nobody knows; bytes a second. */
  onProgress: (received: number, total: number, speed: number) => void;
}

/** 1536 → "1.5 KB/s" */
export function formatSpeed(bytesPerSecond: number): string {
  if (bytesPerSecond < 1024) return `${Math.round(bytesPerSecond)} B/s`;
  if (bytesPerSecond < 1024 ** 2) return `${(bytesPerSecond / 1024).toFixed(1)} KB/s`;
  return `${(bytesPerSecond / 1024 ** 2).toFixed(1)} MB/s`;
}
