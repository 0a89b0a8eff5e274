import { User } from '@/domain/models/user';
import { CatalogCache } from '../globals/catalog_cache';
import { rowsOf } from '../utils/rows_of';
import { SocialAPI } from './api/api_social';

const most = 50;

/** Creators that are worth following. False when the service does not tell; what is known then stays. */
export async function loadFollowTopUsers(): Promise<boolean> {
  const { code, data } = await SocialAPI.getFollowTopUsers();
  if (code !== 1) return false;
  CatalogCache.followTopUsers = rowsOf(data?.user, User.fromJson, '推荐创作者').slice(0, most);
  return true;
}
