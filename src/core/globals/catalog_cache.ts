import { type RecommendLevel, recommendLevels } from '@/domain/models/agent';
import type { CommunityCategory } from '@/domain/models/community';
import type { OrderBank, OrderPayment, PricePlan } from '@/domain/models/order';
import type { Tag } from '@/domain/models/tag';
import type { User } from '@/domain/models/user';
import type { LongVideoCategory } from '@/domain/models/video';
import { watched } from '../state/watched';

/** Lists that the start loads once; empty until then, and replaced as a whole. Views watch them arrive. */
export const CatalogCache = watched({
  longVideoCategorys: [] as readonly LongVideoCategory[],
  orderBankList: [] as readonly OrderBank[],
  pricePlans: [] as readonly PricePlan[],
  communityCategorys: [] as readonly CommunityCategory[],
  hotTags: [] as readonly Tag[],
  /** The client never fills it. */
  topNoticeList: [] as readonly never[],
  followTopUsers: [] as readonly User[],
  recommendLevelList: recommendLevels as readonly RecommendLevel[],
  orderPaymentList: [] as readonly OrderPayment[],
});
