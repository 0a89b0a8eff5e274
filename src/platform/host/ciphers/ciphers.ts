import type { Ciphers } from '../../contract/ciphers';
import type { DataDirectory } from '../storage/data_directory';
import { decryptFile } from './decrypt_file';
import type { DecryptionPool } from './decryption_pool';

export const createCiphers = (data: DataDirectory, pool: DecryptionPool): Ciphers => ({
  initialize: (level) => pool.initialize(level),
  decryptFile: ({ key, input, output }, options) =>
    decryptFile(Buffer.from(key), data.resolve(input), data.resolve(output), options),
});
