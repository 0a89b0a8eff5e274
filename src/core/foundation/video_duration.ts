import { fileAddress } from '@/platform/contract/files';

/** Milliseconds of a film on the phone; fails where it cannot be read. */
export async function videoDuration(path: string): Promise<number> {
  const { ALL_FORMATS, Input, UrlSource } = await import('mediabunny');
  const input = new Input({ formats: ALL_FORMATS, source: new UrlSource(fileAddress(path)) });
  try {
    return Math.round((await input.computeDuration()) * 1000);
  } finally {
    input.dispose();
  }
}
