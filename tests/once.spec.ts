import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { creators, dramas, longVideos, novels, shortVideos, threads } from '../service/content';
import { LOGINS } from '../service/world/seeds/seed_logins';
import { type Client, expect, type PhoneHand, test } from './support/client';
import { filmOf } from './support/films';
import { expectBalance, top } from './support/purse';
import type { ServiceDoor } from './support/service_door';
import { signIn } from './support/sign_in';

/**
 * Whatever becomes of the page or the host while something is on its way, it happens once, and its person hears of it.
 * What is tried is drawn anew each time and named in the report; `ONCE='plan, the host dies'` tries it again, `ONCE=.`
 * tries everything.
 */
test.use({ settings: { missions: { limit: 60_000, patience: 2000 } }, actionTimeout: 20_000 });
test.setTimeout(240_000);

interface Hands {
  page: Page;
  phone: PhoneHand;
  service: ServiceDoor;
}

interface Wish {
  path: string;
  /** Does it by touch, up to the last one. */
  ask: (hands: Hands) => Promise<void>;
  /** What its person is told. */
  told: string;
  /** Where it can be seen afterwards: this text once. */
  seen?: (hands: Hands) => Promise<string>;
}

const author = creators.find(({ id }) =>
  [...shortVideos, ...longVideos].some(({ creatorId, price }) => creatorId === id && price > 0),
)!;
const isOthers = ({ authorId, creatorId = authorId }: { authorId?: number; creatorId?: number }) =>
  creatorId !== author.id;

const button = (page: Page, name: string | RegExp) =>
  top(page)
    .getByRole('button', { name, exact: typeof name === 'string' })
    // The next film has the same buttons, and nobody can touch them yet.
    .and(page.locator(':not([inert] *)'))
    .last();

async function moveIntoGame({ page, phone }: Hands): Promise<void> {
  await phone.open('/my/moneyconvert');
  await button(page, '转入游戏').tap();
  await top(page).getByLabel('转入金额').fill('50');
  await button(page, '确认转入').tap();
}

async function withMoneyInGame(hands: Hands): Promise<void> {
  await moveIntoGame(hands);
  await expect(top(hands.page)).toContainText('转入成功');
  await button(hands.page, '关闭').tap();
  await hands.phone.home();
}

async function openCompanion({ page, phone }: Hands): Promise<void> {
  await phone.open('/ai/role_list');
  await button(page, /金夏/).tap();
  await button(page, '开始和她聊天').tap();
}

async function beginTrial(hands: Hands): Promise<void> {
  await openCompanion(hands);
  await button(hands.page, '开启试用').tap();
}

async function comment({ page }: Hands): Promise<void> {
  await page.getByTestId('comment_modal_input').fill('风从哪边来？');
  await page.getByTestId('comment_modal_send').tap();
}

const post = threads.find(isOthers)!;
const film = longVideos.find((one) => one.price > 0 && isOthers(one))!;
const chapter = novels.find((one) => one.price > 0 && isOthers(one))!;
const drama = dramas.find(
  ({ payMode, finished, older, ...one }) => payMode === 1 && finished && !older && isOthers(one),
)!;

const wishes: Record<string, Wish> = {
  withdrawal: {
    path: '/user/withdrawal2',
    async ask({ page, phone }) {
      await phone.open('/my/newcashpage');
      await top(page).getByText('¥350', { exact: true }).tap();
      await top(page).getByRole('button', { name: '确认提现' }).first().tap();
    },
    told: '¥350.00 提现申请成功',
  },
  'into a game': { path: '/game/balance_transfer_to_game', ask: moveIntoGame, told: '¥50.00 转入游戏成功' },
  'out of a game': {
    path: '/game/game_transfer_to_balance',
    async ask(hands) {
      const { page, phone } = hands;
      await withMoneyInGame(hands);
      await phone.open('/my/moneyconvert');
      await button(page, '转出余额').tap();
      await top(page).getByLabel('转出金额').fill('20');
      await button(page, '确认转出').tap();
    },
    told: '¥20.00 转出游戏成功',
  },
  'out of all games': {
    path: '/game/game_transfer_all_to_balance',
    async ask(hands) {
      const { page, phone } = hands;
      await withMoneyInGame(hands);
      await phone.open('/my/moneyconvert');
      await button(page, '一键回收').tap();
      await button(page, '确认回收').tap();
    },
    told: '回收游戏余额成功',
  },
  plan: {
    path: '/order/open_vip',
    async ask({ page, phone }) {
      await phone.open('/my/vip');
      await button(page, /开通/).tap();
      await button(page, '账户余额支付').tap();
      await button(page, '确定支付').tap();
    },
    told: '开通十年卡成功',
  },
  trial: { path: '/ai/start_trial', ask: beginTrial, told: '开启 AI 女友试用成功' },
  'month card': {
    path: '/ai/open_month_card',
    async ask(hands) {
      const { page, phone, service } = hands;
      await beginTrial(hands);
      await expect(page.getByText('还没有对话')).toBeVisible();
      await service.post('account', { phone_of: LOGINS.author, end_trial: true });
      await phone.home();
      await openCompanion(hands);
      await button(page, '立即购买').tap();
    },
    told: '开通 AI 女友月卡成功',
  },
  reward: {
    path: '/community/reward',
    async ask({ page, phone }) {
      await phone.open('/thread', { post_id: post.id });
      await page.getByTestId('thread_fixed_gift').tap();
      await button(page, '打赏 ¥6.66').tap();
    },
    told: '¥6.66 打赏成功',
  },
  'NX wallet': {
    path: '/order/create',
    async ask({ page, phone }) {
      await phone.open('/my/recharge');
      await button(page, /立即支付/).tap();
      await button(page, /^NX钱包（/).tap();
      await button(page, '确定充值').tap();
    },
    told: '¥100 NX钱包支付成功',
  },
  'gift code': {
    path: '/gift/use',
    async ask({ page, phone }) {
      await phone.open('/my/redeem');
      await page.getByRole('textbox', { name: '兑换码' }).fill('YUNFAN2025');
      await button(page, '立即兑换').tap();
    },
    told: 'YUNFAN2025 兑换成功',
  },
  film: {
    path: '/video/buy',
    async ask({ page, phone }) {
      await phone.open('/longvideo_player', { video_hash: film.hash });
      await button(page, '立即购买').tap();
      await button(page, '确认支付').tap();
    },
    told: `购买影片《${film.title}》成功`,
  },
  chapter: {
    path: '/community/buy',
    async ask({ page, phone }) {
      await phone.open('/novel/detail', { hash: chapter.hash });
      await button(page, '立即付费解锁').tap();
      await button(page, '确认购买').tap();
    },
    told: `解锁小说《${chapter.novel!.book}》成功`,
  },
  episode: {
    path: '/ai_drama/buy',
    async ask({ page, phone }) {
      const locked = drama.episodes.find(({ price }) => price > 0)!;
      await phone.open('/ai_drama/player', { dramaId: drama.id, episodeNo: locked.no });
      await page.getByTestId('ai_drama_episode_paywall').getByTestId('paid_content_buy').tap();
      await button(page, '确认支付').tap();
    },
    told: '解锁短剧剧集成功',
  },
  post: {
    path: '/community/add',
    async ask({ page, phone }) {
      await phone.open('/thread_edit');
      await page.getByRole('textbox', { name: '分享你的想法...' }).fill('风很大，纸船还是出发了。');
      await button(page, /发布板块/).tap();
      await button(page, '同城').tap();
      await button(page, '发布').tap();
    },
    told: '提交动态成功',
    async seen({ phone }) {
      await phone.open('/my/works', { type: 'thread' });
      return '风很大，纸船还是出发了。';
    },
  },
  'own film': {
    path: '/video/add',
    async ask({ page, phone }) {
      await phone.open('/upload/selectvideo');
      const lake = await filmOf('alpine_lake', 20);
      await phone.pick({ name: '湖.mp4', type: 'video/mp4', data: lake.toString('base64') });
      await button(page, /^从相册选择/).tap();
      await page.getByLabel('视频标题').fill('早晨的湖，船还没醒');
      await button(page, '发布').tap();
    },
    told: '提交视频《早晨的湖，船还没醒》成功',
    async seen({ page, phone }) {
      await phone.open('/my/works');
      await top(page).getByRole('tab', { name: '短视频' }).tap();
      return '早晨的湖，船还没醒';
    },
  },
  'comment on a post': {
    path: '/community/comment_add',
    async ask(hands) {
      await hands.phone.open('/thread', { post_id: post.id });
      await hands.page.getByTestId('thread_fixed_comment_input').tap();
      await comment(hands);
    },
    told: '提交评论成功',
    async seen({ page, phone }) {
      await phone.open('/thread', { post_id: post.id });
      await top(page).getByRole('article').first().scrollIntoViewIfNeeded();
      return '风从哪边来？';
    },
  },
  'comment on a film': {
    path: '/comment/add',
    async ask(hands) {
      const { page, phone } = hands;
      await phone.open('/shortvideo_player', { video_hash: shortVideos.find(isOthers)!.hash });
      await button(page, '评论').tap();
      await page.getByTestId('comment_modal_composer').tap();
      await comment(hands);
    },
    told: '提交评论成功',
    async seen({ page, phone }) {
      await phone.open('/shortvideo_player', { video_hash: shortVideos.find(isOthers)!.hash });
      await button(page, '评论').tap();
      return '风从哪边来？';
    },
  },
  companion: {
    path: '/ai/role_save',
    async ask({ page, phone }) {
      await phone.open('/ai/role_create');
      const picture = await readFile(new URL('../service/media/photos/cat.webp', import.meta.url), 'base64');
      await phone.pick({ name: 'cat.webp', type: 'image/webp', data: picture });
      await button(page, /点击上传头像/).tap();
      await button(page, '完成').tap();
      await page.getByLabel('昵称').fill('阿宁');
      for (const name of ['女', '23-27', '温柔', '朋友', '旅伴']) await button(page, name).tap();
      await button(page, '创建女友').tap();
    },
    told: '创建“阿宁”成功',
    async seen({ page, phone }) {
      await phone.open('/ai/role_list');
      await page.getByRole('navigation', { name: 'AI伴聊' }).getByText('我的').tap();
      return '阿宁';
    },
  },
  ticket: {
    path: '/im/ticket_submit',
    async ask({ page, phone }) {
      await phone.open('/my/onlineservice');
      await page.getByRole('radio', { name: '观影' }).tap();
      await page.getByLabel('问题描述').fill('视频播放到一半没有声音');
      await button(page, '提交反馈').tap();
    },
    told: '提交工单成功',
    async seen({ phone }) {
      await phone.open('/my/onlineservice');
      return '视频播放到一半没有声音';
    },
  },
  'ticket message': {
    path: '/im/ticket_chat_send',
    async ask(hands) {
      const { page } = hands;
      await wishes.ticket!.ask(hands);
      await expect(page.getByText('客服会基于以下信息处理')).toBeVisible();
      await page.getByTestId('talk_input').fill('换了耳机也一样');
      await button(page, '发送').tap();
    },
    told: '发送客服消息成功',
    async seen({ page, phone }) {
      await phone.open('/my/onlineservice');
      await page.getByText('视频播放到一半没有声音').first().tap();
      return '换了耳机也一样';
    },
  },
};

const interruptions: Record<string, (client: Client, hands: Hands) => Promise<void>> = {
  'its person goes elsewhere': async (_, { page, phone }) => {
    await expect(page.getByText('正在确认，请勿重复提交').first()).toBeVisible();
    await phone.home();
    await phone.open('/my/setting');
  },
  'somebody else signs in meanwhile': async (_, { page, phone }) => {
    await expect(page.getByText('正在确认，请勿重复提交').first()).toBeVisible();
    await phone.home();
    await phone.open('/relogin');
    await button(page, /本机账号/).tap();
    await expect(page.getByText('已切换到本机账号')).toBeVisible();
    await phone.open('/login_password', { phone: LOGINS.author });
    await page.getByLabel('请输入密码').fill(LOGINS.password);
    await button(page, '登录').tap();
    await expect(page.getByText('登录成功')).toBeVisible();
  },
  'the page is reloaded': async (_, { page }) => void (await page.reload()),
  'the page dies': async (client, { page }) => {
    await page.goto('about:blank');
    await client.openHome(page);
  },
  'the host dies': async (client) => {
    await client.stopHost();
    await client.startHost();
  },
  'both die': async (client, { page }) => {
    await page.goto('about:blank');
    await client.stopHost();
    await client.startHost();
    await client.openHome(page);
  },
};

const pairs = Object.keys(wishes).flatMap((wish) => Object.keys(interruptions).map((one) => `${wish}, ${one}`));
const { ONCE: named } = process.env;
const titles = named
  ? pairs.filter((pair) => new RegExp(named).test(pair))
  : [1, 2, 3].map((draw) => `something drawn at random happens once and is told (${draw})`);

for (const title of titles)
  test(title, async ({ client, page, phone, service }) => {
    const pair = named ? title : pairs[Math.floor(Math.random() * pairs.length)]!;
    console.log(pair);
    const [wish, interruption] = pair.split(', ') as [string, string];
    const { path, ask, told, seen } = wishes[wish]!;
    const hands = { page, phone, service };
    await client.openHome(page);
    await signIn(page, phone, 'author');
    await service.rule({ path, delay: 6000, times: 1 });
    await ask(hands);
    await expect.poll(() => service.requests(path), pair).toHaveLength(1);
    const isDone = page.waitForTimeout(6000);

    await interruptions[interruption]!(client, hands);
    // What the service takes only once may be tried again at once.
    await expect(page.getByText(told).or(page.getByText('可以直接重试，只会生效一次')), pair).toBeVisible();
    await isDone;
    const { balance } = await service.post<{ balance: number }>('account', { phone_of: LOGINS.author });
    await phone.home();
    await expectBalance(page, phone, (balance / 100).toFixed(2));
    if (seen) {
      const text = await seen(hands);
      await expect(top(page).getByText(text), pair).toHaveCount(1);
    }
    expect(await service.requests(path), pair).toHaveLength(1);
  });
