import type { Ciphers } from '../contract/ciphers';
import { decryptFile } from './decrypt_file';
import type { DecryptionPool } from './decryption_pool';
import type { DataDirectory } from './storage/data_directory';

export const createCiphers = (data: DataDirectory, pool: DecryptionPool): Ciphers => ({
  initialize: (level) => pool.initialize(level),
  decryptFile: ({ key, input, output }, options) =>
    decryptFile(key, data.resolve(input), data.resolve(output), options),
});
