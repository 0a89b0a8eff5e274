/** Everything that moves money: what is sent, and by what it is known again. Sums are in fen. */
import { AIAPI } from '@/core/services/api/api_ai';
import { CommunityAPI } from '@/core/services/api/api_community';
import { GameAPI } from '@/core/services/api/api_game';
import { OrderAPI } from '@/core/services/api/api_order';
import { OtherAPI } from '@/core/services/api/api_other';
import { post } from '@/core/services/api/api_request';
import { UserAPI } from '@/core/services/api/api_user';
import { VideoAPI } from '@/core/services/api/api_video';
import { AiDramaApiRepository } from '@/data/repositories/ai_drama_api_repository';
import { noAnswer } from '@/domain/api_answer';
import type { PricePlan } from '@/domain/models/order';
import { price, yuan } from '../money/money';
import { isUnderWay } from '../once/once';
import { type PayingWish, type Payment, payOnce } from './pay_once';

/**
 * The way of payout is part of what the request is known by, so the same sum to the bank and to
 * nxpay counts as two different withdrawals.
 */
export const withdraw = (sum: number, payType: 'bank' | 'nxpay', onPaidLater?: () => void) =>
  payOnce({
    thing: { kind: 'withdrawal', sum, payType },
    name: `¥${yuan(sum)} 提现申请`,
    loading: '正在提交...',
    // The mission comes from payOnce and has to reach the request unchanged; the other senders
    // here pass it on in the same way.
    send: (mission) => UserAPI.withdrawal(sum, payType, mission),
    onPaidLater,
  });

/**
 * Shared by both game transfers, though only the one into a game takes its loading text from here.
 */
interface Waiting {
  loading?: string;
  onPaidLater?: () => void;
}

/**
 * Known by kind and sum alone; the platform travels only in the request. Two transfers of 5000 fen
 * are therefore the same thing, whichever platform they go to.
 */
export const moveIntoGame = (sum: number, platform: string, { loading = '正在提交...', onPaidLater }: Waiting = {}) =>
  payOnce({
    thing: { kind: 'into game', sum },
    name: `¥${yuan(sum)} 转入游戏`,
    loading,
    send: (mission) => GameAPI.balanceTransferToGame(sum, platform, mission),
    onPaidLater,
  });

/**
 * Has a kind of its own, so moving a sum out is never taken for moving the same sum in.
 */
export const moveOutOfGame = (sum: number, platform: string, { onPaidLater }: Waiting = {}) =>
  payOnce({
    thing: { kind: 'out of game', sum },
    name: `¥${yuan(sum)} 转出游戏`,
    loading: '正在提交...',
    send: (mission) => GameAPI.gameTransferToBalance(sum, platform, mission),
    onPaidLater,
  });

/**
 * The amount isn't known on this side, so the thing carries no sum and each such request is known
 * by the same kind.
 */
export const moveAllOutOfGames = (onPaidLater?: () => void) =>
  payOnce({
    thing: { kind: 'out of all games' },
    name: '回收游戏余额',
    loading: '正在回收...',
    refusal: '一键回收失败，请稍后重试',
    send: (mission) => GameAPI.gameTransferAllToBalance(mission),
    onPaidLater,
  });

/**
 * Plans, month cards and rewards share the kind 'spending' and differ only by sum: a plan of 3000
 * fen and a reward of 3000 fen give equal things. buyWork relies on this kind when it looks for a
 * payment under way.
 */
export const openPlan = (plan: PricePlan) =>
  payOnce({
    thing: { kind: 'spending', sum: plan.price },
    name: `开通${plan.name}`,
    send: (mission) => OrderAPI.openVip(plan.id, mission),
  });

/**
 * The price only identifies the payment; the request names the plan by its id.
 */
export const openMonthCard = (plan: { id: number; price: number }, onPaidLater?: () => void) =>
  payOnce({
    thing: { kind: 'spending', sum: plan.price },
    name: '开通 AI 女友月卡',
    loading: '处理中...',
    refusal: '购买失败，请稍后重试',
    send: (mission) => AIAPI.openMonthCard(plan.id, mission),
    onPaidLater,
  });

/** Costs nothing, but everybody has it only once. */
export const startTrial = (onPaidLater?: () => void) =>
  payOnce({
    thing: { kind: 'trial' },
    name: '开启 AI 女友试用',
    loading: '处理中...',
    refusal: '开启试用失败',
    send: (mission) => AIAPI.startTrial(mission),
    onPaidLater,
  });

/** For the author of a post. */
export const reward = (postId: number, sum: number, onPaidLater?: () => void) =>
  payOnce({
    thing: { kind: 'spending', sum },
    name: `¥${yuan(sum)} 打赏`,
    loading: '打赏中...',
    accepted: [0],
    refusal: '打赏失败，请稍后重试',
    // Sent with the general post, so the mission goes into the options and not into the body
    // beside post and amount.
    send: (mission) => post<{ message: string }>('/community/reward', { post_id: postId, amount: sum }, { mission }),
    onPaidLater,
  });

/**
 * The code itself is the identity: the same code entered again is the same thing, and another code
 * is a new one. Both 0 and 200 are passed as accepted here, where a reward passes only 0.
 */
export const redeem = (code: string) =>
  payOnce({
    thing: { kind: 'gift code', code },
    name: `${code} 兑换`,
    loading: '正在兑换...',
    accepted: [0, 200],
    send: (mission) => OtherAPI.giftUse(code, mission),
  });

/** A plan, or with plan 0 a top-up. */
export const payFromNxWallet = (plan: number, sum: number, channel: number) =>
  payOnce({
    thing: { kind: 'order', plan, sum },
    name: `¥${price(sum)} NX钱包支付`,
    loading: '交易发起中...',
    // The channel goes into the request but not into the thing, which knows the order by plan and
    // sum.
    send: (mission) => OrderAPI.create(plan, channel, sum, mission),
  });

/** Buys a work. In the ledger it would pass for a lost payment of the same sum, so that one comes to its end first. */
async function buyWork(sum: number, wish: PayingWish<object>): Promise<Payment | undefined> {
  // Looks for spending of the same sum, not for the same work. With a reward of 500 fen under way,
  // a film for 500 fen comes back as refused and nothing is sent, while a film for 600 goes on to
  // payOnce.
  if (await isUnderWay({ kind: 'spending', sum }))
    return { state: 'refused', code: noAnswer, reason: '另一笔相同金额的付款正在确认，请稍后再试' };
  return payOnce(wish);
}

/**
 * The sum serves only the check in buyWork; the request carries the hash and no price, and the
 * film is known again by that hash.
 */
export const buyFilm = ({ hash, title }: { hash: string; title: string }, sum: number, onPaidLater?: () => void) =>
  buyWork(sum, {
    thing: { kind: 'film', hash },
    name: `购买影片《${title}》`,
    send: (mission) => VideoAPI.buy(hash, mission),
    onPaidLater,
  });

/**
 * As with a film, the sum stays on this side and the hash identifies the chapter.
 */
export const buyChapter = (hash: string, title: string, sum: number, onPaidLater?: () => void) =>
  buyWork(sum, {
    thing: { kind: 'chapter', hash },
    name: `解锁小说《${title}》`,
    loading: '解锁中...',
    refusal: '购买失败，请稍后再试',
    send: (mission) => CommunityAPI.buy(hash, mission),
    onPaidLater,
  });

interface EpisodePurchase {
  drama: number;
  episode: number;
  /** The whole drama, not only this episode of it. */
  isWhole: boolean;
  /** What the viewer agreed to. */
  sum: number;
}

/**
 * Unlike films and chapters, the agreed sum is sent along with the request.
 */
export const buyEpisode = ({ drama, episode, isWhole, sum }: EpisodePurchase, onPaidLater?: () => void) =>
  buyWork(sum, {
    thing: { kind: 'episode', drama, episode },
    name: isWhole ? '解锁整部短剧' : '解锁短剧剧集',
    refusal: '购买失败，请稍后重试',
    // Leaving out the episode asks for the whole drama. With drama 7 and episode 3, a whole
    // purchase sends 7 and undefined, while the thing still names both numbers.
    send: (mission) => AiDramaApiRepository.buyEpisode(drama, isWhole ? undefined : episode, sum, mission),
    onPaidLater,
  });
