import { randomBytes } from 'node:crypto';
import { open, rename, rm } from 'node:fs/promises';

/** Writes beside the file and renames into place: a cut-off write leaves the old content. */
export async function writeWhole(place: string, data: Uint8Array | string, mode = 0o600): Promise<void> {
  const beside = `${place}.${randomBytes(4).toString('hex')}.part`;
  const file = await open(beside, 'w', mode);
  try {
    await file.writeFile(data);
    await file.sync();
  } catch (error) {
    await file.close();
    await rm(beside, { force: true });
    throw error;
  }
  await file.close();
  await rename(beside, place);
}
