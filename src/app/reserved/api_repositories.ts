/** One object for each area of the service, with the names that the features use. */
import { VideoUrlService } from '@/core/playback/video_url_service';
import { AIAPI } from '@/core/services/api/api_ai';
import { CommunityAPI } from '@/core/services/api/api_community';
import { GameAPI } from '@/core/services/api/api_game';
import { IncomeAPI } from '@/core/services/api/api_income';
import { MessageAPI } from '@/core/services/api/api_message';
import { OrderAPI } from '@/core/services/api/api_order';
import { OtherAPI } from '@/core/services/api/api_other';
import { SocialAPI } from '@/core/services/api/api_social';
import { UserAPI } from '@/core/services/api/api_user';
import { VideoAPI } from '@/core/services/api/api_video';

/**
 * The spread copies the members once, when the module loads, so one that is replaced on `UserAPI`
 * later does not change here. `userInfo` and `getInfo` are the same function.
 */
export const UserApiRepository = { ...UserAPI, userInfo: UserAPI.getInfo };

/**
 * What stands after the spread wins over a member of the same name in `VideoAPI`.
 */
export const VideoApiRepository = {
  ...VideoAPI,
  getUserVideoList: VideoAPI.getUserList,
  /** The address from which a player loads the video. */
  getM3u8Url: (hash: string): Promise<string> => VideoUrlService.getVideoM3u8Url(hash),
};

export const CommunityApiRepository = {
  ...CommunityAPI,
  addCommunity: CommunityAPI.add,
  getUserCommunityList: CommunityAPI.getUserList,
  getCommunityFollowList: CommunityAPI.getFollowList,
};

/**
 * Nothing is renamed in these five, so they are the API objects themselves and not copies.
 */
export const AiApiRepository = AIAPI;
export const SocialApiRepository = SocialAPI;
export const OrderApiRepository = OrderAPI;
export const IncomeApiRepository = IncomeAPI;
export const MessageApiRepository = MessageAPI;

export const GameApiRepository = { ...GameAPI, getGameList: GameAPI.getList, getGameEnterUrl: GameAPI.getEnterUrl };

/**
 * Splits one object in three: the five functions named here go to the channels and the topics, and
 * `others` gathers the rest. A function added to `OtherAPI` lands in `OtherApiRepository` unless
 * it is named here as well.
 */
const { getChannelList, getChannelModules, getChannelModuleVideos, getChannelTagVideos, getTopicVideo, ...others } =
  OtherAPI;
export const ChannelApiRepository = { getChannelList, getChannelModules, getChannelModuleVideos, getChannelTagVideos };
export const TopicApiRepository = { getTopicVideo };
export const OtherApiRepository = others;
