import { readFileSync } from 'node:fs';
import { setTimeout as wait } from 'node:timers/promises';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { SessionStore } from '@/core/globals/session_store';
import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import { CommunityAPI } from '@/core/services/api/api_community';
import { GameAPI } from '@/core/services/api/api_game';
import { OrderAPI } from '@/core/services/api/api_order';
import { SocialAPI } from '@/core/services/api/api_social';
import { UserAPI } from '@/core/services/api/api_user';
import { VideoAPI } from '@/core/services/api/api_video';
import { BlocObj } from '@/core/state/bloc_obj';
import { ClearUser } from '@/core/state/user_bloc';
import { CompanionRepository } from '@/data/repositories/companion_repository';
import { TicketRepository } from '@/data/repositories/ticket_repository';
import { Thread } from '@/domain/models/community';
import { LocalData } from '@/domain/models/local_data';
import { parseNovel } from '@/domain/models/novel';
import { PricePlan } from '@/domain/models/order';
import type { User } from '@/domain/models/user';
import { isObject, type JsonObject, objectsIn } from '@/domain/parse';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { host } from '@/platform/host';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { doOnce } from '@/shared/once/once';
import { takeUpMissions } from '@/shared/once/telling';
import type { Thing } from '@/shared/once/things';
import { payOnce } from '@/shared/paying/pay_once';
import { installBlankPages } from './support/blank_pages';
import { type InProcess, signIn, startInProcess } from './support/in_process';

/**
 * Whatever goes wrong on the way, each wish is fulfilled once or not at all, and people are told which. Every kind
 * loses its answer in each run, and three other combinations are drawn. Each has a number: `ONCE=1234 npx vitest run tests/once.test.ts` runs that one again, `ONCE=all` meets every
 * trouble with every kind, `ONCE=2/4` does a quarter of that.
 */
const second = 100;
let client: InProcess;
let me: User;
const clip = '/temporary/clip.mp4';

beforeAll(async () => {
  client = await startInProcess();
  client.configure({ missions: { limit: 120 * second, patience: 10 * second } });
  await client.restartHost();
  installPhone(createPhone());
  installBlankPages();
  await host.files.write(clip, readFileSync('service/media/clips/ski.mp4'));
});
afterAll(() => client.close());

interface Kind {
  path: string;
  /** Has it done, or another of its kind. */
  act: (isOther: boolean) => Promise<{ state: string; reason?: string } | undefined>;
  /** What one of each is worth by the measure. */
  worth?: [number, number];
  /** What the service has, as far as this kind changes it. */
  measure: () => Promise<number>;
  /** The service takes it only once by itself. */
  isUnique?: boolean;
  /** Nothing tells afterwards whether it was done. */
  isUntold?: boolean;
}

const change = (more: object) =>
  client.door.post<{ balance: number }>('account', { guid: SessionStore.localData.user_guid, ...more });
const balance = async () => (await change({})).balance;
const rows = async (answer: Promise<{ data?: unknown }>, name: string): Promise<JsonObject[]> => {
  const { data } = await answer;
  return isObject(data) ? objectsIn(data[name]) : [];
};
const countOf = (ask: () => Promise<{ data?: unknown }>, name: string) => async () => (await rows(ask(), name)).length;
const plans = async () => (await rows(OrderAPI.getPricePlanList(), 'list')).map(PricePlan.fromJson);
const firstPost = async (board: number, charge?: number) => {
  const [first] = await rows(CommunityAPI.getList(board, 0, charge), 'list');
  return Thread.fromApiPost(first);
};

const kinds: Record<Thing['kind'], () => Promise<Kind>> = {
  withdrawal: async () => ({
    path: '/user/withdrawal2',
    act: (isOther) => payOnce({ kind: 'withdrawal', sum: isOther ? 40_000 : 35_000, payType: 'bank' }),
    worth: [-35_000, -40_000],
    measure: balance,
  }),
  'into game': async () => ({
    path: '/game/balance_transfer_to_game',
    act: (isOther) => payOnce({ kind: 'into game', sum: isOther ? 6000 : 5000, platform: 'YF' }),
    worth: [-5000, -6000],
    measure: balance,
  }),
  'out of game': async () => {
    await GameAPI.balanceTransferToGame(100_000, 'YF');
    return {
      path: '/game/game_transfer_to_balance',
      act: (isOther) => payOnce({ kind: 'out of game', sum: isOther ? 6000 : 5000, platform: 'YF' }),
      worth: [5000, 6000],
      measure: balance,
    };
  },
  'out of all games': async () => {
    await GameAPI.balanceTransferToGame(5000, 'YF');
    return {
      path: '/game/game_transfer_all_to_balance',
      act: () => payOnce({ kind: 'out of all games' }),
      worth: [5000, 5000],
      measure: balance,
      isUnique: true,
    };
  },
  plan: async () => {
    const [longest, year] = await plans();
    return {
      path: '/order/open_vip',
      act(isOther) {
        const { id, name, price } = isOther ? year! : longest!;
        return payOnce({ kind: 'plan', id, name, sum: price });
      },
      worth: [-longest!.price, -year!.price],
      measure: balance,
    };
  },
  'month card': async () => ({
    path: '/ai/open_month_card',
    act: (isOther) => payOnce({ kind: 'month card', ...(isOther ? { id: 2, sum: 7800 } : { id: 1, sum: 3000 }) }),
    worth: [-3000, -7800],
    measure: balance,
  }),
  reward: async () => {
    const { id } = await firstPost(1);
    return {
      path: '/community/reward',
      act: (isOther) => payOnce({ kind: 'reward', post: id, sum: isOther ? 1000 : 666 }),
      worth: [-666, -1000],
      measure: balance,
    };
  },
  'gift code': async () => ({
    path: '/gift/use',
    act: () => payOnce({ kind: 'gift code', code: 'YUNFAN2025' }),
    measure: async () => (((await UserAPI.getInfo()).data!.user as User).vip_time > 0 ? 1 : 0),
    isUnique: true,
    isUntold: true,
  }),
  order: async () => ({
    path: '/order/create',
    act: (isOther) =>
      payOnce({
        kind: 'order',
        ...(isOther ? { plan: 1, sum: 3800, channel: 10 } : { plan: 0, sum: 10_000, channel: 6 }),
      }),
    measure: countOf(() => OrderAPI.getList(0), 'orders'),
  }),
  film: async () => {
    const film = (await rows(VideoAPI.search('', 'play', true, 0), 'list')).find(({ price }) => Number(price) > 0)!;
    const hash = String(film.hash);
    return {
      path: '/video/buy',
      act: () => payOnce({ kind: 'film', hash, title: String(film.title), sum: Number(film.price) }),
      measure: countOf(() => VideoAPI.buyList(true, 0), 'records'),
      isUnique: true,
    };
  },
  chapter: async () => {
    const [first] = await rows(CommunityAPI.getList(3, 0, 2), 'list');
    const { thread, title, priceFen } = parseNovel(first!);
    const before = await balance();
    return {
      path: '/community/buy',
      act: () => payOnce({ kind: 'chapter', hash: thread.hash, title, sum: priceFen }),
      measure: async () => ((await balance()) < before ? 1 : 0),
      isUnique: true,
    };
  },
  episode: async () => {
    const before = await balance();
    for (const { id } of await rows(AiDramaApiRepository.search('雪', 1), 'list')) {
      const drama = Number(id);
      const episodes = await rows(AiDramaApiRepository.getDetail(drama), 'episodes');
      const locked = episodes.find(({ is_unlocked, is_buy }) => !is_unlocked && !is_buy);
      if (!locked) continue;
      const episode = Number(locked.id);
      const { data } = await AiDramaApiRepository.getBuyInfo(drama, episode);
      const { mode, you_price } = data as { mode: number; you_price: number };
      return {
        path: '/ai_drama/buy',
        act: () => payOnce({ kind: 'episode', drama, episode, isWhole: mode === 2, sum: you_price }),
        measure: async () => ((await balance()) < before ? 1 : 0),
        isUnique: true,
      };
    }
    throw new Error('no drama for sale');
  },
  post: async () => ({
    path: '/community/add',
    act: (isOther) =>
      doOnce({ kind: 'post', category: 1, title: '', content: isOther ? '晚霞' : '云海', media: [], tag_ids: [] }),
    measure: countOf(() => CommunityAPI.getMyList(0), 'list'),
  }),
  'own film': async () => {
    const { data } = await VideoAPI.upload(clip, () => {});
    const md5 = String(data!.md5);
    return {
      path: '/video/add',
      act: () => doOnce({ kind: 'own film', title: '滑雪', isLong: false, md5, tags: ['日常'], price: 0, preview: 30 }),
      measure: countOf(() => VideoAPI.getMyList(false, 0), 'list'),
    };
  },
  'post comment': async () => {
    const { hash } = await firstPost(1);
    const mine = async () =>
      (await rows(CommunityAPI.getCommentList(hash, 0), 'comments')).filter(({ user_id }) => user_id === me.id).length;
    return {
      path: '/community/comment_add',
      act: (isOther) => doOnce({ kind: 'post comment', hash, content: isOther ? '真好' : '加油' }),
      measure: mine,
    };
  },
  'film comment': async () => {
    const [film] = await rows(VideoAPI.getList(-1), 'list');
    const hash = String(film!.hash);
    const mine = async () =>
      (await rows(SocialAPI.getCommentList(hash, 0), 'comments')).filter(({ user_id }) => user_id === me.id).length;
    return {
      path: '/comment/add',
      act: (isOther) => doOnce({ kind: 'film comment', hash, content: isOther ? '真好' : '加油' }),
      measure: mine,
    };
  },
  'drama comment': async () => {
    const [drama] = await rows(AiDramaApiRepository.search('雪', 1), 'list');
    const id = Number(drama!.id);
    return {
      path: '/ai_drama/comment/add',
      act: (isOther) => doOnce({ kind: 'drama comment', drama: id, content: isOther ? '真好' : '加油' }),
      async measure() {
        await change({ review: 'approved' });
        const all = await rows(AiDramaApiRepository.getComments(id), 'comments');
        return all.filter(({ user_id }) => user_id === me.id).length;
      },
    };
  },
  review: async () => {
    const { hash } = await firstPost(3, 1);
    return {
      path: '/community/comment_add',
      act: (isOther) => doOnce({ kind: 'review', hash, content: isOther ? '真好' : '加油' }),
      isUntold: true,
      async measure() {
        await change({ review: 'approved' });
        const all = await rows(CommunityAPI.getCommentList(hash, 0), 'comments');
        return all.filter(({ user_id }) => user_id === me.id).length;
      },
    };
  },
  trial: async () => ({
    path: '/ai/start_trial',
    act: () => payOnce({ kind: 'trial' }),
    measure: async () => Number((await CompanionRepository.access())!.access.has_access),
    isUnique: true,
  }),
  companion: async () => {
    const { data: options } = await CompanionRepository.options();
    const chosen = ['gender', 'age', 'personality', 'relationship', 'role'].map((group) => options!.get(group)![0]!.id);
    const create = (nickname: string) =>
      doOnce({ kind: 'companion', role: { nickname, avatar: '/a', gender: '女', option_ids: chosen.join('|') } });
    return {
      path: '/ai/role_save',
      act: (isOther) => create(isOther ? '小满' : '阿宁'),
      measure: async () => (await CompanionRepository.own()).data!.roles.length,
    };
  },
  ticket: async () => ({
    path: '/im/ticket_submit',
    act: (isOther) =>
      doOnce({ kind: 'ticket', content: isOther ? '看不了影片' : '充值没有到账', category: 1, attachments: [] }),
    measure: countOf(async () => ({ data: { list: (await TicketRepository.fetchTickets()).data?.items } }), 'list'),
  }),
  'ticket message': async () => {
    const ticket = TicketRepository.submittedTicket(await TicketRepository.submitTicket([], 1, '充值没有到账'))!.id;
    return {
      path: '/im/ticket_chat_send',
      act: (isOther) => doOnce({ kind: 'ticket message', ticket, content: isOther ? '还在吗' : '在吗', type: 1 }),
      async measure() {
        const { data } = await TicketRepository.fetchChatMessages(ticket);
        return data!.messages.filter(({ fromAgent, content }) => !fromAgent && /在吗/.test(content)).length;
      },
    };
  },
};

const leaves = 'outlasts its person’s session, who signs in again';
const troubles: Record<string, object> = {
  ...Object.fromEntries([1, 5, 9, 17, 60].map((time) => [`takes ${time} s`, { delay: time * second }])),
  'never arrives': { cut: true, status: 503 },
  'loses its answer': { cut: true },
  [leaves]: { delay: 5 * second },
};
const meanwhiles = ['', ', the host is killed'];
const thens = ['at once', 'after a minute', 'after another one'];

/** The numbers of the combinations; the first digits are the kind and the trouble. */
const sizes = [Object.keys(kinds).length, Object.keys(troubles).length, meanwhiles.length, thens.length];
const pairs = sizes[0]! * sizes[1]!;
const ways = sizes[2]! * sizes[3]!;
const random = (below: number) => Math.floor(Math.random() * below);

function chosen(): number[] {
  const { ONCE: wish = '' } = process.env;
  if (/^\d+$/.test(wish)) return [Number(wish)];
  const every = Array.from({ length: pairs }, (_, pair) => pair + pairs * random(ways));
  const [, part, parts] = /^(\d+)\/(\d+)$/.exec(wish) ?? [];
  if (parts) return every.filter((_, at) => at % Number(parts) === Number(part) - 1);
  if (wish === 'all') return every;
  const lost = sizes[0]! * Object.keys(troubles).indexOf('loses its answer');
  const always = Object.keys(kinds).map((_, kind) => lost + kind);
  return [...always, ...Array.from({ length: 3 }, () => every[random(pairs)]!)];
}

function combination(number: number): string[] {
  let rest = number;
  return [Object.keys(kinds), Object.keys(troubles), meanwhiles, thens].map((choices) => {
    const choice = choices[rest % choices.length]!;
    rest = Math.floor(rest / choices.length);
    return choice;
  });
}

const told: string[] = [];
vi.spyOn(KxDialog, 'alert').mockImplementation((text, { yesCallBack } = {}) => {
  told.push(text);
  yesCallBack?.();
});
vi.spyOn(KxDialog, 'showCustomDialog').mockImplementation(async (_, { text } = {}) => void told.push(text!));
vi.spyOn(ToastService, 'show').mockImplementation((text) => void told.push(text));

const names = (number: number) => {
  const [kind, trouble, meanwhile, then] = combination(number);
  return [`${number}: ${kind} ${trouble}${meanwhile}, and again ${then}`, number] as const;
};

/** Goes on as somebody, as after 切换账号. */
async function enter(guid: string): Promise<void> {
  SessionStore.localData = LocalData.of({ user_guid: guid });
  me = await signIn();
}

const newGuid = () => Array.from({ length: 32 }, () => random(16).toString(16)).join('');

test.each(chosen().map(names))('%s', async (_, number) => {
  const [name, trouble, meanwhile, then] = combination(number);
  // Somebody new each time.
  const guid = newGuid();
  await enter(guid);
  await UserAPI.setPayment('6200000000001234567|云帆银行|YFB|演示');
  await change({ add_money: 1_000_000, phone: `139${String(number).padStart(8, '0')}` });
  const kind = await kinds[name as Thing['kind']]();
  const { worth = [1, 1], isUnique, isUntold } = kind;
  const before = await kind.measure();
  told.length = 0;
  await client.door.clearRequests();

  const ends: string[] = [];
  let most = 0;
  let done = 0;
  const act = async (isOther = false) => {
    const outcome = await kind.act(isOther);
    const { state = 'nothing', reason = '' } = outcome ?? {};
    ends.push(`${isOther ? 'another' : 'it'}: ${state}`);
    if (state === 'done') done += worth[isOther ? 1 : 0]!;
    if (reason.includes('无法确认')) most += worth[isOther ? 1 : 0]!;
  };
  await client.door.rule({ path: kind.path, times: 1, ...troubles[trouble!] });
  const first = act();
  if (meanwhile !== '') {
    await vi.waitFor(async () => expect(await host.missions.open()).not.toEqual([]), 5000).catch(() => {});
    await client.restartHost();
  }
  if (trouble === leaves) {
    await wait(random(10 * second));
    BlocObj.user.add(new ClearUser());
    await first;
    await enter(guid);
    await takeUpMissions();
  }
  await first;
  if (then === 'after a minute') await wait(60 * second);
  if (then === 'after another one') await act(true);
  await act();
  await vi.waitFor(async () => expect(await host.missions.open()).toEqual([]), { timeout: 40_000, interval: 100 });
  await wait(200);

  for (const text of told) {
    const isOther = worth[0] !== worth[1] && text.includes((Math.abs(worth[1]) / 100).toFixed(2));
    if (/成功$/.test(text)) done += worth[isOther ? 1 : 0]!;
    if (text.includes('无法确认')) most += worth[0];
  }
  const report = `${ends.join(', ')}; told: ${told.join(' | ')}`;
  console.log(`${names(number)[0]}\n  ${report}`);
  // One that was broken off on its way names nobody.
  const senders = (await client.door.requests(kind.path)).flatMap(({ device }) => device ?? []);
  for (const device of senders) expect(device).toMatchObject({ user_guid: guid });
  // At once, or later on a busy machine.
  if (trouble === 'loses its answer' && meanwhile === '' && !isUntold)
    expect([ends[0], ...told].join(), report).toMatch(/done|成功/);
  const fulfilled = (await kind.measure()) - before;
  if (isUnique) {
    expect([0, worth[0]], report).toContain(fulfilled);
    if (done !== 0) expect(fulfilled, report).toBe(worth[0]);
  } else {
    expect(Math.abs(fulfilled), report).toBeGreaterThanOrEqual(Math.abs(done));
    expect(Math.abs(fulfilled), report).toBeLessThanOrEqual(Math.abs(done + most));
  }
});
