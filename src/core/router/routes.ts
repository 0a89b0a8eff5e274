import type { SplashAd } from '@/domain/models/ad';
import type { ChannelModule } from '@/domain/models/channel';
import type { Thread } from '@/domain/models/community';
import type { AIRole } from '@/domain/models/companion';
import type { Game, GamePromotion } from '@/domain/models/game';
import type { Order } from '@/domain/models/order';
import type { User } from '@/domain/models/user';
import type { VideoModel, VideoModelExtInfo } from '@/domain/models/video';
import type { Entry } from './navigator';

interface LoginArgs {
  phone?: string;
  /** True leads back to the page below instead of a fresh home shell. */
  just_close_loginsuccess?: unknown;
}

interface HomeArgs {
  tabIndex?: unknown;
  /** The page that it names opens above the shell. */
  splashAd?: SplashAd;
  /** True leaves out what opens by itself. */
  skipHomeOverlays?: unknown;
}

interface SuccessArgs {
  title?: string;
  content?: string;
  okText?: string;
  cancelText?: string;
  /** What a button does instead of closing the page, which it is given. */
  okCallback?: (page: Entry) => void;
  cancelCallback?: (page: Entry) => void;
}

/** A person as far as the opening view knows them. */
type PersonArgs = { user: User } | { videoModel_ExtInfo: VideoModelExtInfo } | { user_id: number };

/** What a page that needs nothing is opened with. */
type Nothing = undefined;

/** What each page is opened with; a page that can also do without says so with `undefined`. */
export interface Routes {
  '/': Nothing;
  '/ad': { splashAd: SplashAd; imageBytes: Uint8Array } | undefined;
  '/index': HomeArgs | undefined;
  '/index2': HomeArgs | undefined;
  '/success': SuccessArgs | undefined;
  '/env_switch': Nothing;
  '/web': { url: string; title?: string };

  '/login': LoginArgs | undefined;
  '/login_password': LoginArgs | undefined;
  '/forgot_password': { phone?: string } | undefined;
  '/verifycode': LoginArgs & { phone: string };
  '/relogin': Nothing;
  '/my/bindphone': Nothing;
  '/my/bindphone_verifycode': { phone: string };

  '/shortvideo': Nothing;
  '/shortvideo_player':
    | {
        videoModel: VideoModel;
        videoList?: readonly VideoModel[];
        listType?: string;
        keyword?: string;
        sort?: string;
        last_id?: number;
      }
    | { video_hash: string };
  '/longvideo_player': { longVideoModel: VideoModel; position?: number } | { video_hash: string };
  '/hotlist_total': Nothing;
  '/hotlist_thumbup': Nothing;
  '/channel/module_video': { module: ChannelModule };
  '/tag': { tag: string; isLong?: boolean };
  '/topic': { topic: object };

  '/ai_drama/list': object;
  '/ai_drama/tag': { tagName: string; tagId?: number };
  '/ai_drama/rank': Nothing;
  '/ai_drama/wish': Nothing;
  '/ai_drama/urge': Nothing;
  '/ai_drama/search': Nothing;
  '/ai_drama/detail': { dramaId: number };
  /** The cover stands there until the episodes are known. */
  '/ai_drama/player': { dramaId: number; episodeNo?: number; cover?: string };
  '/ai_drama/history': Nothing;
  '/ai_drama/favorite': Nothing;

  '/search': { keyword?: string; autoFocus?: boolean } | undefined;
  '/user': PersonArgs & { followEvent?: (followed: boolean) => void };
  '/user/follow': { user: User } | undefined;
  '/user/fans': { user: User } | undefined;

  '/bbs': Nothing;
  '/community/search': { keyword?: string } | undefined;
  '/novel': { keyword?: string; category_id?: number } | undefined;
  '/novel/detail': { post?: object; hash?: string; gotocomment?: boolean };
  '/thread': ({ thread: Thread } | { post_id: number } | { thread_hash: string }) & {
    followEvent?: (followed: boolean) => void;
    gotocomment?: boolean;
  };
  '/thread_edit': Nothing;
  '/upload/selectvideo': Nothing;
  '/upload/upload': { videoFileName: string };

  '/game': Nothing;
  '/game/play': { game: Game };
  '/game/activities': { promotions: readonly GamePromotion[] };
  '/live': Nothing;
  '/lottery': Nothing;
  '/lottery/review/list': Nothing;
  '/lottery/help': Nothing;
  '/my/lottery': Nothing;

  '/my': Nothing;
  '/setting': Nothing;
  '/profile': Nothing;
  '/profile/username': Nothing;
  '/modify_password': Nothing;
  '/msg': Nothing;
  '/bugreport': Nothing;
  '/my/scan': LoginArgs | undefined;
  '/my/userguid': Nothing;
  '/my/mode': Nothing;

  '/my/works': { type: 'longvideo' | 'shortvideo' | 'thread' } | undefined;
  '/my/favorite': Nothing;
  '/my/playrecord': { media: 'aiDrama' } | undefined;
  '/my/like': { media: 'aiDrama' } | undefined;
  '/my/publicity': Nothing;
  '/my/video_paid': Nothing;
  '/my/video_paid_order': { video: VideoModel };
  '/my/download': { long: boolean } | undefined;
  '/download_player': { filename: string };

  '/my/redeem': Nothing;
  '/my/vip': Nothing;
  '/my/vipcard': Nothing;
  '/my/buy': Nothing;
  '/my/recharge': Nothing;
  '/pay_card': { order: Order };
  '/pay_success': { title: string; description?: string; type?: number };
  '/my/cash': Nothing;
  '/my/cash_list': Nothing;
  '/my/newcashpage': Nothing;
  '/my/nxpayrecordlistpage': Nothing;
  '/my/audit': Nothing;
  '/my/moneyconvert': Nothing;
  '/my/moneyconvert_convert': { rollin: boolean; platform_code: string; platform_name: string };
  '/my/convert_order': Nothing;
  '/my/transaction': Nothing;
  '/my/setting/cash_addr': Nothing;
  '/my/agent': Nothing;
  '/my/agent/data': Nothing;
  '/my/agent/list': Nothing;
  '/my/income': Nothing;

  '/my/onlineservice': { sendmsg?: string } | undefined;
  '/my/newonlineservice': { sendmsg?: string } | undefined;
  '/my/webcustomer': Nothing;

  '/ai/role_list': Nothing;
  '/ai/role_create': AIRole | undefined;
  '/ai/role_detail': AIRole;
  '/ai/session_list': AIRole;
  /** Without a session a new conversation begins. */
  '/ai/chat': { role: AIRole; session_id?: string };
}

/** What the pages that give something back close with. */
interface RouteResults {
  /** The role was saved. */
  '/ai/role_create': true;
  '/forgot_password': string;
  '/longvideo_player': { longVideoModel: VideoModel; position: number; isPlaying: boolean };
}

export type RouteName = keyof Routes;

/** Pages that have nothing to show without what they are opened with, and no words for that. */
export type Incomplete = '/ai/role_detail' | '/ai/session_list' | '/ai/chat' | '/game/play';

/** What a page's view is given: links of the service open all others without anything. */
export type RouteArgs<Name extends RouteName> = Routes[Name] | (Name extends Incomplete ? never : undefined);

/** The arguments of `push`: may be left out where the page can do without. */
export type Given<Name extends RouteName> = undefined extends Routes[Name]
  ? [args?: Routes[Name]]
  : [args: Routes[Name]];

export type ResultOf<Name extends RouteName> = Name extends keyof RouteResults ? RouteResults[Name] : unknown;

/** The pages that can be opened without saying anything more. */
export type PlainRoute = { [Name in RouteName]: undefined extends Routes[Name] ? Name : never }[RouteName];
