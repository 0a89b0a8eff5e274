/*
 * Maps each page name to a function that imports the page's module and picks the component out of
 * it. The page's code is asked for when that function is called, so loading the table loads none
 * of the pages. `AppRouter` looks among the start pages first and imports this table when the name
 * is not there; `laterPage` looks here before it turns to the pages that are not built yet, so for
 * a name in both the entry here wins. The imports at the top are types alone and vanish at run
 * time, which keeps the start pages out of this module.
 */
import type { ComponentType } from 'react';
import type { PageProps, RouteProps } from '@/core/router/page';
import type { RouteName } from '@/core/router/routes';
import type { StartRoute } from './start_pages';

/** Fetches a page's code when it is first opened. */
export type PageFetch<Props = PageProps<never>> = () => Promise<ComponentType<Props>>;
/**
 * Demands an entry for each name in `Names`, with a component that takes the props of that very
 * route. As the table below excludes the start routes, a new `RouteName` that is in neither group
 * fails to compile until it has its entry here, and a route that moves to the start has to leave
 * this table. Two swapped pages are noticed just where their props differ. The types guard the
 * table as it is written: `AppRouter` looks a page up by a name known at run time, through a cast,
 * and hands on arguments of unknown type.
 */
export type PageTable<Names extends RouteName> = { readonly [Name in Names]: PageFetch<RouteProps<Name>> };

/**
 * Serves both '/my/onlineservice' and '/my/newonlineservice', so the two names open the same
 * component, which must fit the props of both routes. `AppRouter` still keeps a `PageCode` for
 * each name, but importing one module twice gives the same module. This constant has to stand
 * above the table: the table reads its value while the module is being evaluated, and a `const`
 * that is read before its own line throws.
 */
const onlineService = () =>
  import('@/features/customer_service/online_service_page').then((code) => code.NewOnlineServicePage);

/** Every page by its name, without those of the start (`start_pages.ts`), which does not load this table. */
export const routeTable: PageTable<Exclude<RouteName, StartRoute>> & { AiDramaHomePage: PageFetch } = {
  '/channel/module_video': () =>
    import('@/features/long_video/channel/channel_module_video_page').then((code) => code.ChannelModuleVideoPage),
  '/longvideo_player': () =>
    import('@/features/long_video/player/long_video_play_page').then((code) => code.LongVideoPlayPage),
  '/hotlist_total': () => import('@/features/long_video/lists/ranking_pages').then((code) => code.HotListTotalPage),
  '/hotlist_thumbup': () => import('@/features/long_video/lists/ranking_pages').then((code) => code.HotListThumbupPage),
  // The one key that is not a path, which is why the table's type adds it separately.
  // `AppRouter.names()` keeps just the names that begin with a slash, so this page is not among
  // the counted routes, and `isOpenToLinks` refuses it without an entry in the closed names. The
  // lookup by name finds it like the other keys, so `AppRouter.tab('AiDramaHomePage')` can draw
  // it. With a leading slash it would become a route that links may open, unless it were closed
  // there.
  AiDramaHomePage: () => import('@/features/ai_drama/home/ai_drama_home_page').then((code) => code.AiDramaHomePage),
  '/ai_drama/list': () => import('@/features/ai_drama/list/ai_drama_list_page').then((code) => code.AiDramaListPage),
  '/ai_drama/player': () =>
    import('@/features/ai_drama/player/ai_drama_player_page').then((code) => code.AiDramaPlayerPage),
  '/ai_drama/tag': () => import('@/features/ai_drama/tag/ai_drama_tag_page').then((code) => code.AiDramaTagPage),
  '/ai_drama/rank': () => import('@/features/ai_drama/rank/ai_drama_rank_page').then((code) => code.AiDramaRankPage),
  '/ai_drama/search': () =>
    import('@/features/ai_drama/search/ai_drama_search_page').then((code) => code.AiDramaSearchPage),
  '/ai_drama/wish': () => import('@/features/ai_drama/list/closed_pages').then((code) => code.AiDramaWishPage),
  '/ai_drama/urge': () => import('@/features/ai_drama/list/closed_pages').then((code) => code.AiDramaUrgePage),
  '/ai_drama/detail': () =>
    import('@/features/ai_drama/detail/ai_drama_detail_page').then((code) => code.AiDramaDetailPage),
  '/ai_drama/favorite': () =>
    import('@/features/ai_drama/records/record_pages').then((code) => code.AiDramaFavoritePage),
  '/ai_drama/history': () => import('@/features/ai_drama/records/record_pages').then((code) => code.AiDramaHistoryPage),
  '/shortvideo': () => import('@/features/short_video/short_video_index_page').then((code) => code.ShortVideoIndexPage),
  '/shortvideo_player': () =>
    import('@/features/short_video/player/short_video_player_page').then((code) => code.ShortVideoPlayerPage),
  '/tag': () => import('@/features/tag/tag_index_page').then((code) => code.TagIndexPage),
  '/topic': () => import('@/features/topic/topic_index_page').then((code) => code.TopicIndexPage),
  '/setting': () => import('@/features/profile/setting/setting_page').then((code) => code.SettingPage),
  '/modify_password': () =>
    import('@/features/profile/setting/modify_password_page').then((code) => code.ModifyPasswordPage),
  '/my/mode': () => import('@/features/profile/setting/mode_page').then((code) => code.ModePage),
  '/bugreport': () => import('@/features/profile/setting/bug_report_page').then((code) => code.BugReportPage),
  '/msg': () => import('@/features/profile/messages/msg_page').then((code) => code.MsgPage),
  '/my/userguid': () => import('@/features/profile/identity/userguid_page').then((code) => code.UserGuidPage),
  '/my/scan': () => import('@/features/profile/identity/scan_page').then((code) => code.ScanPage),
  '/profile': () => import('@/features/profile/editing/edit_profile_page').then((code) => code.ProfilePage),
  '/profile/username': () => import('@/features/profile/editing/username_page').then((code) => code.UserNamePage),
  '/my/download': () => import('@/features/downloads/download_page').then((code) => code.VideoDownloadPage),
  '/download_player': () => import('@/features/downloads/download_player_page').then((code) => code.DownloadPlayerPage),
  '/my/favorite': () => import('@/features/profile/library/favorite_page').then((code) => code.FavoritePage),
  '/my/playrecord': () => import('@/features/profile/library/playrecord_page').then((code) => code.PlayRecordPage),
  '/my/like': () => import('@/features/profile/library/like_page').then((code) => code.MyLikePage),
  '/my/works': () => import('@/features/profile/works/works_page').then((code) => code.MyWorksPage),
  '/my/video_paid': () => import('@/features/profile/works/video_paid_page').then((code) => code.VideoMyPaidPage),
  '/my/video_paid_order': () =>
    import('@/features/profile/works/video_paid_order_page').then((code) => code.VideoMyPaidOrderPage),
  '/my/publicity': () => import('@/features/agents/publicity_page').then((code) => code.PublicityPage),
  '/my/agent': () => import('@/features/agents/agent_index_page').then((code) => code.AgentIndexPage),
  '/my/agent/data': () => import('@/features/agents/agent_data_page').then((code) => code.AgentDataPage),
  '/my/agent/list': () => import('@/features/agents/agent_list_page').then((code) => code.AgentListPage),
  '/my/income': () => import('@/features/wallet/ledger/income_page').then((code) => code.IncomePage),
  '/my': () => import('@/features/profile/home/my_page').then((code) => code.MyPage),
  '/search': () => import('@/features/search/search_index_page').then((code) => code.SearchIndexPage),
  '/bbs': () => import('@/features/community/home/bbs_page').then((code) => code.BBsPage),
  '/community/search': () =>
    import('@/features/community/search/community_search_page').then((code) => code.CommunitySearchPage),
  '/novel': () => import('@/features/community/novel/novel_page').then((code) => code.NovelPage),
  '/novel/detail': () => import('@/shared/novels/novel_detail_page').then((code) => code.NovelDetailPage),
  '/upload/selectvideo': () =>
    import('@/features/upload/video_upload_index_page').then((code) => code.VideoUploadIndexPage),
  '/upload/upload': () => import('@/features/upload/video_upload_page').then((code) => code.VideoUploadPage),
  '/thread_edit': () => import('@/features/community/thread_edit/thread_edit_page').then((code) => code.ThreadEditPage),
  '/thread': () => import('@/features/community/thread/thread_page').then((code) => code.ThreadPage),
  '/user': () => import('@/features/user/user_index_page').then((code) => code.UserIndexPage),
  '/user/fans': () => import('@/features/user/people_page').then((code) => code.UserFansPage),
  '/user/follow': () => import('@/features/user/people_page').then((code) => code.UserFollowPage),
  '/env_switch': () => import('@/features/environment/env_switch_page').then((code) => code.EnvSwitchPage),
  '/ai/role_list': () => import('@/features/companions/home/ai_home_page').then((code) => code.AIHomePage),
  '/ai/role_detail': () => import('@/features/companions/role/role_detail_page').then((code) => code.AIRoleDetailPage),
  '/ai/role_create': () => import('@/features/companions/role/role_editor_page').then((code) => code.AIRoleCreatePage),
  '/ai/session_list': () =>
    import('@/features/companions/talk/session_list_page').then((code) => code.AISessionListPage),
  '/ai/chat': () => import('@/features/companions/talk/ai_chat_page').then((code) => code.AIChatPage),
  '/my/onlineservice': onlineService,
  '/my/newonlineservice': onlineService,
  '/my/webcustomer': () => import('@/features/customer_service/web_customer_page').then((code) => code.WebCustomerPage),
  '/web': () => import('@/kit/web/web_view_in_page').then((code) => code.WebViewInPage),
  '/success': () => import('@/kit/dialogs/success_page').then((code) => code.SuccessPage),
  '/login': () => import('@/features/auth/login_page').then((code) => code.LoginPage),
  '/login_password': () => import('@/features/auth/login_password_page').then((code) => code.LoginPasswordPage),
  '/forgot_password': () => import('@/features/auth/forgot_password_page').then((code) => code.ForgotPasswordPage),
  '/verifycode': () => import('@/features/auth/verify_code_page').then((code) => code.VerifyCodePage),
  '/relogin': () => import('@/features/auth/relogin_page').then((code) => code.ReLoginPage),
  '/my/bindphone': () => import('@/features/auth/bind_phone_page').then((code) => code.BindPhonePage),
  '/my/bindphone_verifycode': () =>
    import('@/features/auth/bind_phone_verify_code_page').then((code) => code.BindPhoneVerifyCodePage),
  '/my/transaction': () => import('@/features/wallet/orders/transaction_page').then((code) => code.TransactionPage),
  '/my/recharge': () => import('@/features/wallet/orders/recharge_page').then((code) => code.RechargePage),
  '/pay_card': () => import('@/features/wallet/orders/pay_card_page').then((code) => code.PayCardPage),
  '/pay_success': () => import('@/features/wallet/orders/pay_success_page').then((code) => code.PaySuccessPage),
  '/my/vip': () => import('@/features/membership/vip_page').then((code) => code.VipPage),
  '/my/vipcard': () => import('@/features/membership/vipcard_page').then((code) => code.VipCardPage),
  '/my/redeem': () => import('@/features/membership/redeem_page').then((code) => code.RedeemPage),
  '/my/buy': () => import('@/features/wallet/purchases/buy_index_page').then((code) => code.BuyIndexPage),
  '/my/newcashpage': () => import('@/features/wallet/withdrawing/new_cash_page').then((code) => code.NewCashPage),
  '/my/cash': () => import('@/features/wallet/withdrawing/cash_page').then((code) => code.CashPage),
  '/my/setting/cash_addr': () =>
    import('@/features/wallet/withdrawing/cash_addr_page').then((code) => code.CashAddrPage),
  '/my/cash_list': () => import('@/features/wallet/withdrawing/cash_list_page').then((code) => code.CashListPage),
  '/my/nxpayrecordlistpage': () =>
    import('@/features/wallet/withdrawing/nxpay_recordlist_page').then((code) => code.NxpayRecordlistPage),
  '/my/audit': () => import('@/features/wallet/withdrawing/audit_page').then((code) => code.AuditPage),
  '/my/moneyconvert': () =>
    import('@/features/wallet/game_transfers/money_convert_page').then((code) => code.MoneyConvertPage),
  '/my/moneyconvert_convert': () =>
    import('@/features/wallet/game_transfers/money_convert_convert_page').then((code) => code.MoneyConvertConvertPage),
  '/my/convert_order': () =>
    import('@/features/wallet/game_transfers/convert_order_page').then((code) => code.ConvertOrderPage),
  '/game': () => import('@/features/game/lobby/game_page').then((code) => code.GamePage),
  '/game/play': () => import('@/features/game/play/game_play_page').then((code) => code.GamePlayPage),
  '/game/activities': () => import('@/features/game/activities_page').then((code) => code.GameActivitiesPage),
  '/live': () => import('@/features/live/live_page').then((code) => code.LivePage),
  '/lottery': () => import('@/features/lottery/lottery_detail_page').then((code) => code.LotteryDetailPage),
  '/lottery/review/list': () => import('@/features/lottery/lottery_lists').then((code) => code.LotteryReviewListPage),
  '/lottery/help': () => import('@/features/lottery/lottery_help_page').then((code) => code.LotteryHelpPage),
  '/my/lottery': () => import('@/features/lottery/lottery_lists').then((code) => code.MyLotteryPage),
};
