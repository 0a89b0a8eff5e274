import { Application } from '@/core/foundation/event_bus';
import { BottomNavTo } from '@/core/foundation/events';
import { Tab } from '@/core/router/home_tabs';
import { type Entry, navigator } from '@/core/router/navigator';
import type { PlainRoute } from '@/core/router/routes';
import { GameAPI } from '@/core/services/api/api_game';
import { restoreScreen } from '@/core/services/device/screen';
import { UserSessionService } from '@/core/services/user_session_service';
import { appLog } from '@/core/utils/log_service';
import { parseOutsideLink } from '@/core/utils/outside_link';
import { communityPostArguments } from '@/domain/models/community';
import { Game } from '@/domain/models/game';
import { anyText } from '@/domain/parse';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { openOutside } from '@/kit/web/open_outside';

/** What was tapped. */
type JumpOrigin = '广告' | '公告';

/** Opens a target. What cannot be opened says so. */
type Jump = (target: string, origin: JumpOrigin) => void | Promise<void>;

const say = (text: string): void => ToastService.show(text, { length: 'long' });

const openElsewhere: Jump = (target) => (target.trim() === '' ? undefined : openOutside(target));

const openInside: Jump = (target, origin) => {
  if (parseOutsideLink(target)?.kind !== 'web') return openPlainTarget(target, origin);
  void navigator.push('/web', { url: target.trim() });
};

const openThread: Jump = (target) => {
  const post = communityPostArguments(target);
  if (post) void navigator.push('/thread', post);
  else say('帖子参数无效');
};

/** A target that comes without its kind: a link, a thread or a page of the client. */
export const openPlainTarget: Jump = async (target, origin) => {
  const name = target.trim();
  if (name === '') return;
  if (parseOutsideLink(name)) return openOutside(name);
  if (name.includes('/thread/')) return openThread(name, origin);
  if (!(await navigator.follow(name))) say('无法打开链接');
};

const openPage =
  (name: PlainRoute): Jump =>
  () =>
    void navigator.push(name);

const isHome = ({ name }: Entry): boolean => name === '/index' || name === '/index2';

/** Everything above the home shell closes. One that has to be opened first shows the tab and nothing over it. */
const openHomeTab =
  (tabIndex: Tab, label: string): Jump =>
  (_, origin) => {
    appLog(`${origin}跳转到${label}`);
    if (!navigator.stack.some(isHome)) return navigator.reset('/index', { tabIndex, skipHomeOverlays: true });
    navigator.popUntil(isHome);
    Application.eventBus.fire(new BottomNavTo(tabIndex));
  };

export const openLive = openHomeTab(Tab.live, '直播页');

const noGame = '无法获取游戏入口地址';

/** The target is the platform's code and the game's, with a colon between them. */
export const openGame: Jump = async (target) => {
  if (!UserSessionService.checkLogin()) return;
  const [platform, game, ...more] = target.split(':').map((part) => part.trim());
  if (!platform || !game || more.length > 0) return say('游戏参数无效');
  // Nobody goes elsewhere meanwhile: the game would come over whatever they read there.
  const ask = () => GameAPI.getEnterUrl(platform, game);
  const { code, data, error, msg } = await runWithLoading('正在进入游戏...', ask);
  const url = anyText(data?.enter_url);
  if (![0, 1, 200].includes(code) || url === '') return say(anyText(error || msg) || noGame);
  void navigator.push('/game/play', { game: { ...Game.empty, platform_code: platform, url } }).then(restoreScreen);
};

/** Where advertisements and the buttons of notices lead, by their jump type. */
export const jumps: readonly Jump[] = [
  openElsewhere,
  openInside,
  openPage('/my/vip'),
  openPage('/my/recharge'),
  openHomeTab(Tab.game, '游戏页'),
  openLive,
  openHomeTab(Tab.community, '社区页'),
  openThread,
  openGame,
];

/** What the button of a notice opens. */
export function openNoticeTarget(jumpType: number, target: string): void {
  const jump = jumps[jumpType];
  if (jump) void jump(target, '公告');
  else appLog(`未知公告 jump_type: ${jumpType}`);
}
