/**
 * Everything that a person wants exactly once, one row for each kind: what is sent, what its answer means, and by which
 * row of the service's it is known again when that answer was lost. Sums are in fen.
 */

import type { PlainRoute } from '@/core/router/routes';
import { AIAPI } from '@/core/services/api/api_ai';
import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import { CommunityAPI, type NewThread } from '@/core/services/api/api_community';
import { GameAPI } from '@/core/services/api/api_game';
import { IncomeAPI } from '@/core/services/api/api_income';
import { OrderAPI } from '@/core/services/api/api_order';
import { OtherAPI } from '@/core/services/api/api_other';
import { SocialAPI } from '@/core/services/api/api_social';
import { UserAPI } from '@/core/services/api/api_user';
import { VideoAPI } from '@/core/services/api/api_video';
import { BlocObj } from '@/core/state/bloc_obj';
import { CompanionRepository } from '@/data/repositories/companion_repository';
import { TicketRepository } from '@/data/repositories/ticket_repository';
import { type ApiAnswer, noAnswer } from '@/domain/api_answer';
import { AiDramaDetail } from '@/domain/models/ai_drama/detail';
import { parseNovel } from '@/domain/models/novel';
import { GameTransfer, isIncome } from '@/domain/models/order';
import { type TicketAttachment, TicketMessageType } from '@/domain/models/ticket';
import { shortVideos } from '@/domain/models/video';
import { anyText, flag, isObject, type JsonObject, looseInt, looseObject, objectsIn } from '@/domain/parse';
import type { MissionName } from '@/platform/contract/missions';
import { price, yuan } from '../money/money';

/** What is to be known of each kind, in values that outlive the client. */
interface Things {
  withdrawal: { sum: number; payType: 'bank' | 'nxpay' };
  'into game': { sum: number; platform: string };
  'out of game': { sum: number; platform: string };
  'out of all games': object;
  plan: { id: number; name: string; sum: number };
  'month card': { id: number; sum: number };
  /** Costs nothing, but everybody has it only once. */
  trial: object;
  /** For the author of a post. */
  reward: { post: number; sum: number };
  'gift code': { code: string };
  /** Out of the NX wallet; plan 0 is a top-up. */
  order: { plan: number; sum: number; channel: number };
  film: { hash: string; title: string; sum: number };
  chapter: { hash: string; title: string; sum: number };
  /** Or the whole drama that it belongs to; for the sum that the viewer agreed to. */
  episode: { drama: number; episode: number; isWhole: boolean; sum: number };
  post: NewThread;
  'own film': { title: string; isLong: boolean; md5: string; tags: readonly string[]; price: number; preview: number };
  'post comment': { hash: string; content: string };
  /** Of a novel. */
  review: { hash: string; content: string };
  'film comment': { hash: string; content: string };
  'drama comment': { drama: number; content: string };
  companion: { role: JsonObject & { nickname: string; avatar: string } };
  ticket: { content: string; category: number; attachments: readonly TicketAttachment[]; related?: JsonObject };
  'ticket message': { ticket: number; content: string; type: number };
}

type Kind = keyof Things;
export type ThingOf<One extends Kind> = Things[One] & { kind: One };
export type Thing = { [One in Kind]: ThingOf<One> }[Kind];

export type Answer = ApiAnswer<Record<string, unknown>>;

/** What could not be read in a row is undefined. */
interface Trace {
  id: number | undefined;
  isIt: boolean | undefined;
}

interface Page {
  /** The newest first. */
  rows: readonly Trace[];
  /** The cursor of the page below; 0 at the end. */
  next: number;
}

/** The service has answered, but not with what was asked for: its silence proves nothing. */
const unreadable: Page = { rows: [{ id: undefined, isIt: undefined }], next: 0 };

interface Row<One extends Kind> {
  /** It moves money, or it is somebody's words or works. */
  is: 'paid' | 'said';
  /** What is told of later, with 成功 or 失败 behind it. */
  name: (thing: ThingOf<One>) => string;
  send: (thing: ThingOf<One>, mission: MissionName) => Promise<Answer>;
  /** Codes other than 1 that mean success. */
  accepted?: readonly number[];
  /** Why it was refused, where the service does not say. */
  refusal?: (thing: ThingOf<One>) => string;
  /** What can't be told apart afterwards has the same mark. */
  mark: (thing: ThingOf<One>) => string;
  /** Another mark for which it would pass: a lost payment with that one comes to its end first. */
  passesFor?: (thing: ThingOf<One>) => string;
  /** The service takes it only once by itself, so that it may be sent again at any time. */
  isSafe?: boolean;
  /** It may be held back until somebody has read it: that it stands nowhere does not mean that it is lost. */
  isReviewed?: boolean;
  /** Where people see whether it is there. */
  history?: (thing: ThingOf<One>) => PlainRoute;
  /** Where it shows; undefined without an answer. Without this the thing can't be found again. */
  page?: (thing: ThingOf<One>, cursor: number) => Promise<Page | undefined>;
}

type Test = (row: JsonObject) => boolean | undefined;

/** An answer without the list proves as little as a refused one; null is an empty one. */
function pageOf({ code, data }: Answer, name: string, isIt: Test): Page | undefined {
  if (code === noAnswer) return undefined;
  const list = data?.[name];
  if (code !== 1 || !(list === null || Array.isArray(list))) return unreadable;
  const rows = objectsIn(list).map((row) => ({ id: looseInt(row.id) ?? undefined, isIt: isIt(row) }));
  return { rows, next: looseInt(data?.last_id) ?? 0 };
}

/** One that says yes or no in place of rows. */
const state = (isSo: boolean | undefined): Page | undefined =>
  isSo === undefined ? undefined : { rows: isSo ? [{ id: 1, isIt: true }] : [], next: 0 };

/** A missing field says neither yes nor no. */
const is =
  <Value>(key: string, wanted: Value, read: (value: unknown) => Value | null): Test =>
  (row) => {
    const found = row[key] === undefined ? null : read(row[key]);
    return found === null ? undefined : found === wanted;
  };

/** All of them say yes, or one says no. */
const every =
  (...tests: Test[]): Test =>
  (row) => {
    const answers = tests.map((test) => test(row));
    return answers.includes(false) ? false : answers.includes(undefined) ? undefined : true;
  };

const written = (key: string, text: string) => is(key, text.trim(), (value) => anyText(value).trim());
const says = (text: string) => written('content', text);
const sumIn = (key: string, sum: number) =>
  is(key, sum, (value) => {
    const found = looseInt(value);
    return found === null ? null : Math.abs(found);
  });

function isMine(row: JsonObject): boolean | undefined {
  const author = looseInt(row.user_id) || looseInt(looseObject(row.commit_user).id);
  return author ? author === BlocObj.user.userId : undefined;
}

const leavesWallet = ({ sum }: { sum: number }) => `out of the wallet ${sum}`;

const transfers = async (type: number, cursor: number, isIt: Test) =>
  pageOf(await IncomeAPI.getIncomeOrderList(cursor, [type]), 'income_order_list', isIt);

/** A payment out of the wallet that only the ledger tells of. */
const spending = {
  is: 'paid',
  mark: leavesWallet,
  history: (): PlainRoute => '/my/income',
  page: async ({ sum }: { sum: number }, cursor: number) =>
    pageOf(
      await IncomeAPI.getOrderList(cursor),
      'income_order_list',
      every((row) => !isIncome({ from_id: looseInt(row.from_id) ?? 0 }), sumIn('money', sum)),
    ),
} as const;

/** A work that somebody buys to see it. */
const work = { is: 'paid', passesFor: leavesWallet, isSafe: true } as const;

const things: { readonly [One in Kind]: Row<One> } = {
  withdrawal: {
    is: 'paid',
    name: ({ sum }) => `¥${yuan(sum)} 提现申请`,
    send: ({ sum, payType }, mission) => UserAPI.withdrawal(sum, payType, mission),
    mark: leavesWallet,
    history: ({ payType }) => (payType === 'bank' ? '/my/cash_list' : '/my/nxpayrecordlistpage'),
    page: async ({ sum, payType }, cursor) =>
      pageOf(await UserAPI.getWithdrawalList(cursor, payType), 'orders', sumIn('price', sum)),
  },
  'into game': {
    is: 'paid',
    name: ({ sum }) => `¥${yuan(sum)} 转入游戏`,
    send: ({ sum, platform }, mission) => GameAPI.balanceTransferToGame(sum, platform, mission),
    mark: leavesWallet,
    history: () => '/my/convert_order',
    page: ({ sum }, cursor) => transfers(GameTransfer.into, cursor, sumIn('money', sum)),
  },
  'out of game': {
    is: 'paid',
    name: ({ sum }) => `¥${yuan(sum)} 转出游戏`,
    send: ({ sum, platform }, mission) => GameAPI.gameTransferToBalance(sum, platform, mission),
    mark: ({ sum }) => `out of a game ${sum}`,
    history: () => '/my/convert_order',
    page: ({ sum }, cursor) => transfers(GameTransfer.outOf, cursor, sumIn('money', sum)),
  },
  'out of all games': {
    is: 'paid',
    name: () => '回收游戏余额',
    send: (_, mission) => GameAPI.gameTransferAllToBalance(mission),
    refusal: () => '一键回收失败，请稍后重试',
    mark: () => 'out of all games',
    history: () => '/my/convert_order',
    page: (_, cursor) => transfers(GameTransfer.outOfAll, cursor, () => true),
  },
  plan: {
    ...spending,
    name: ({ name }) => `开通${name}`,
    send: ({ id }, mission) => OrderAPI.openVip(id, mission),
  },
  'month card': {
    ...spending,
    name: () => '开通 AI 女友月卡',
    send: ({ id }, mission) => AIAPI.openMonthCard(id, mission),
    refusal: () => '购买失败，请稍后重试',
  },
  trial: {
    is: 'paid',
    name: () => '开启 AI 女友试用',
    send: (_, mission) => AIAPI.startTrial(mission),
    refusal: () => '开启试用失败',
    mark: () => 'trial',
    isSafe: true,
    page: async () => state((await CompanionRepository.access())?.access.has_access),
  },
  reward: {
    ...spending,
    name: ({ sum }) => `¥${yuan(sum)} 打赏`,
    send: ({ post, sum }, mission) => CommunityAPI.reward(post, sum, mission),
    accepted: [0],
    refusal: () => '打赏失败，请稍后重试',
  },
  'gift code': {
    is: 'paid',
    name: ({ code }) => `${code} 兑换`,
    send: ({ code }, mission) => OtherAPI.giftUse(code, mission),
    accepted: [0, 200],
    mark: ({ code }) => `gift code ${code}`,
    isSafe: true,
  },
  order: {
    is: 'paid',
    name: ({ sum }) => `¥${price(sum)} NX钱包支付`,
    send: ({ plan, channel, sum }, mission) => OrderAPI.create(plan, channel, sum, mission),
    mark: ({ plan, sum }) => `order ${plan} ${sum}`,
    history: () => '/my/transaction',
    page: async ({ plan, sum }, cursor) =>
      pageOf(
        await OrderAPI.getList(cursor),
        'orders',
        every(is('price_plan', plan, looseInt), sumIn('price', sum), (row) => Number(row.pay_time) > 0),
      ),
  },
  film: {
    ...work,
    name: ({ title }) => `购买影片《${title}》`,
    send: ({ hash }, mission) => VideoAPI.buy(hash, mission),
    mark: ({ hash }) => `film ${hash}`,
    async page({ hash }) {
      const { code, data } = await VideoAPI.getExtInfo(hash);
      return state(code === 1 && isObject(data?.ext_info) ? flag(data.ext_info.is_buy) : undefined);
    },
  },
  chapter: {
    ...work,
    name: ({ title }) => `解锁小说《${title}》`,
    send: ({ hash }, mission) => CommunityAPI.buy(hash, mission),
    refusal: () => '购买失败，请稍后再试',
    mark: ({ hash }) => `chapter ${hash}`,
    async page({ hash }) {
      const { code, data } = await CommunityAPI.getInfo(hash);
      return state(code === 1 && isObject(data?.post) ? !parseNovel(data.post).contentLocked : undefined);
    },
  },
  episode: {
    ...work,
    name: ({ isWhole }) => (isWhole ? '解锁整部短剧' : '解锁短剧剧集'),
    send: ({ drama, episode, isWhole, sum }, mission) =>
      AiDramaApiRepository.buyEpisode(drama, isWhole ? undefined : episode, sum, mission),
    refusal: () => '购买失败，请稍后重试',
    mark: ({ drama, episode }) => `episode ${drama} ${episode}`,
    async page({ drama, episode }) {
      const { code, data } = await AiDramaApiRepository.getDetail(drama);
      const detail = code === 1 ? AiDramaDetail.tryParse(data) : undefined;
      const isOpen = ({ isWholeBought, episodes }: AiDramaDetail) =>
        isWholeBought || episodes.some(({ id, isBuy }) => id === episode && isBuy);
      return state(detail && isOpen(detail));
    },
  },

  post: {
    is: 'said',
    name: () => '提交动态',
    send: (thread, mission) => CommunityAPI.add(thread, mission),
    mark: ({ title, content }) => `post ${title} ${content}`,
    page: async ({ title, content }, cursor) =>
      pageOf(
        await CommunityAPI.getMyList(cursor),
        'list',
        every(says(content), (row) => anyText(row.title).trim() === title.trim()),
      ),
  },
  'own film': {
    is: 'said',
    name: ({ title }) => `提交视频《${title}》`,
    send: ({ title, isLong, md5, tags, price: fen, preview }, mission) =>
      VideoAPI.add(title, isLong ? 0 : shortVideos, md5, [...tags], fen, preview, mission),
    mark: ({ title, isLong }) => `own film ${isLong} ${title}`,
    page: async ({ title, isLong }, cursor) =>
      pageOf(await VideoAPI.getMyList(isLong, cursor), 'list', written('title', title)),
  },
  'post comment': {
    is: 'said',
    name: () => '提交评论',
    send: ({ hash, content }, mission) => CommunityAPI.addComment(hash, content, mission),
    mark: ({ hash, content }) => `post comment ${hash} ${content}`,
    isReviewed: true,
    page: async ({ hash, content }, cursor) =>
      pageOf(await CommunityAPI.getCommentList(hash, cursor), 'comments', every(isMine, says(content))),
  },
  review: {
    is: 'said',
    name: () => '提交书评',
    send: ({ hash, content }, mission) => CommunityAPI.addComment(hash, content, mission),
    mark: ({ hash, content }) => `review ${hash} ${content}`,
    // Nobody can read them before they have been passed.
  },
  'film comment': {
    is: 'said',
    name: () => '提交评论',
    send: ({ hash, content }, mission) => SocialAPI.addComment(hash, content, mission),
    mark: ({ hash, content }) => `film comment ${hash} ${content}`,
    page: async ({ hash, content }, cursor) =>
      pageOf(await SocialAPI.getCommentList(hash, cursor), 'comments', every(isMine, says(content))),
  },
  'drama comment': {
    is: 'said',
    name: () => '提交评论',
    send: ({ drama, content }, mission) => AiDramaApiRepository.addComment(drama, content, mission),
    mark: ({ drama, content }) => `drama comment ${drama} ${content}`,
    isReviewed: true,
    page: async ({ drama, content }, cursor) =>
      pageOf(await AiDramaApiRepository.getComments(drama, cursor), 'comments', every(isMine, says(content))),
  },
  companion: {
    is: 'said',
    name: ({ role }) => `创建“${role.nickname}”`,
    send: ({ role }, mission) => AIAPI.roleSave(role, mission),
    refusal: () => '创建失败',
    mark: ({ role }) => `companion ${role.nickname} ${role.avatar}`,
    async page({ role }) {
      const { data } = await CompanionRepository.own();
      const rows = data?.roles.map(({ id, avatar, nickname }) => ({
        id,
        isIt: avatar === role.avatar && nickname === role.nickname,
      }));
      return rows && { rows, next: 0 };
    },
  },
  ticket: {
    is: 'said',
    name: () => '提交工单',
    send: ({ attachments, category, content, related }, mission) =>
      TicketRepository.submitTicket(attachments, category, content, related, mission),
    refusal: () => '提交失败',
    mark: ({ content }) => `ticket ${content}`,
    page: async ({ content }, cursor) =>
      pageOf(await OtherAPI.ticketList(cursor), 'list', written('description', content)),
  },
  'ticket message': {
    is: 'said',
    name: () => '发送客服消息',
    send: ({ ticket, content, type }, mission) => TicketRepository.sendMessage(content, ticket, type, mission),
    refusal: ({ type }) => (type === TicketMessageType.image ? '图片发送失败' : '发送失败'),
    mark: ({ ticket, content }) => `ticket message ${ticket} ${content}`,
    page: async ({ ticket, content }, cursor) =>
      pageOf(
        await OtherAPI.ticketChatMessages(ticket, cursor),
        'messages',
        every((row) => looseInt(row.sender_type) !== 2, says(content)),
      ),
  },
};

/** The row of a thing's kind, ready to be asked about that thing. */
export const rowOf = (thing: Thing) => things[thing.kind] as Row<Kind>;
