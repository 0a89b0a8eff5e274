import { ServerConfig } from '@/core/globals/server_config';
import { CDNService } from '@/core/services/cdn_service';
import { FormatUtils } from '@/core/utils/format_utils';
import { protectedPicture } from '@/domain/protected_picture';
import { isPhoneFile } from '@/platform/contract/files';
import type { PictureCache, PictureSource } from '@/platform/contract/pictures';

/** The path of a cover or picture in one of its sizes: 1 for thumbnails, 2 for cards and players, 3 for grids. */
export const coverPath = (image: string, size: 1 | 2 | 3 = 1): string =>
  image === '' ? '' : `${image}_${size}${protectedPicture}`;

/** Where the service has somebody's picture. */
export const avatarAddress = (id: number): string =>
  `${ServerConfig.appConfig.res_server}data/avatar/${FormatUtils.generateMD5(String(id))}${protectedPicture}`;

/**
 * Where a picture comes from. A file of the phone keeps its path; others lie below the resource host, and at the
 * backup while that one is down. Undefined when there is nothing to ask for.
 */
export function pictureSource(path: string, cache: PictureCache = 'image'): PictureSource | undefined {
  const given = path.trim();
  if (isPhoneFile(given)) return { cache, address: given };
  const main = ServerConfig.appConfig.res_server;
  const isWhole = /^https?:\/\//i.test(given);
  if (given === '' || (!isWhole && main === '')) return undefined;
  const address = isWhole ? given : main + given;
  return { cache, address, backup: CDNService.backupOf(address) };
}
