import type { FileDecryption, FileDecryptionOptions } from '@/platform/contract/ciphers';
import { PlatformFailure } from '@/platform/contract/failure';
import { host } from '@/platform/host';

export const DatDecryptor = {
  /**
   * Turns a downloaded video into one that plays: true when the output is whole, false when `signal` ended it.
   * A wrong key, a cut-off file or a full disk is a failure; in every case but the first there is no output.
   */
  async decryptFile(files: FileDecryption, options: FileDecryptionOptions = {}): Promise<boolean> {
    try {
      await host.ciphers.decryptFile(files, options);
      return true;
    } catch (error) {
      if (error instanceof PlatformFailure && error.kind === 'cancelled') return false;
      throw error;
    }
  },
};
