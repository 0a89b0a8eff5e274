import { pictureKey, protectedPicture } from '@/domain/protected_picture';
import { host } from '@/platform/host';
import { FormatUtils } from '../utils/format_utils';
import { AESByteUtils } from './aes_byte_utils';

const directory = '/temporary/libCrpytCachedAvatarData';
const freshFor = 604_800_000;

const placeOf = (address: string) => `${directory}/${FormatUtils.generateMD5(address)}`;

/** Avatars and splash pictures as files, kept for a week. */
export const CryptAvatarCacheManager = {
  /** The file of the picture, fetched and decrypted unless it is there. Fails when it cannot be fetched. */
  async getSingleFile(address: string): Promise<string> {
    const place = placeOf(address);
    const kept = await host.files.stat(place);
    if (kept && Date.now() - kept.modified < freshFor) return place;
    const { status, bytes } = await host.http.request({ url: address, answer: 'bytes' });
    if (status !== 200 || !bytes) throw new Error(`The picture answers ${status}`);
    const isProtected = address.split(/[?#]/)[0]!.endsWith(protectedPicture);
    const data = isProtected ? await AESByteUtils.decryptDataBytes({ data: bytes, ...pictureKey(address) }) : bytes;
    await host.files.write(place, data);
    return place;
  },

  removeFile: (address: string): Promise<void> => host.files.remove(placeOf(address)),
};
