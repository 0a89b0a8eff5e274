/** What row of the service's proves that something has arrived whose answer was lost. */
import { CommunityAPI, SocialAPI } from '@/core/services/api/api_community';
import { IncomeAPI, OrderAPI } from '@/core/services/api/api_order';
import { OtherAPI } from '@/core/services/api/api_other';
import { UserAPI } from '@/core/services/api/api_user';
import { VideoAPI } from '@/core/services/api/api_video';
import { AiDramaApiRepository } from '@/data/repositories/ai_drama_api_repository';
import { CompanionRepository } from '@/data/repositories/companion_repository';
import type { ApiAnswer } from '@/domain/api_answer';
import { AiDramaDetail } from '@/domain/models/ai_drama/detail';
import { parseNovel } from '@/domain/models/novel';
import { anyText, flag, isObject, type JsonObject, looseInt, looseObject, objectsIn } from '@/domain/parse';

/** Something that a person wants exactly once, in values that outlive the client. Sums are in fen. */
export type Thing =
  | { kind: 'withdrawal'; sum: number; payType: 'bank' | 'nxpay' }
  | { kind: 'into game' | 'out of game'; sum: number }
  | { kind: 'out of all games' }
  /** A plan, a month card or a reward, out of the wallet. */
  | { kind: 'spending'; sum: number }
  /** Out of the NX wallet; plan 0 is a top-up. */
  | { kind: 'order'; plan: number; sum: number }
  | { kind: 'film' | 'chapter'; hash: string }
  /** Or the whole drama that it belongs to. */
  | { kind: 'episode'; drama: number; episode: number }
  | { kind: 'gift code'; code: string }
  /** Of talks with companions. */
  | { kind: 'trial' }
  | { kind: 'post'; title: string; content: string }
  | { kind: 'own film'; title: string; isLong: boolean }
  | { kind: 'post comment' | 'film comment'; hash: string; content: string; author: number }
  | { kind: 'drama comment'; drama: number; content: string; author: number }
  | { kind: 'review'; hash: string; content: string }
  | { kind: 'companion'; nickname: string; avatar: string }
  | { kind: 'ticket'; content: string }
  | { kind: 'ticket message'; ticket: number; content: string };

type Of<Kind extends Thing['kind']> = Thing & { kind: Kind };

interface Page {
  /** The newest first. */
  rows: { id: number; isIt: boolean }[];
  /** The cursor of the page below; 0 at the end. */
  next: number;
}

interface Trace<Kind extends Thing['kind']> {
  /** Undefined when the service does not tell. Without this the thing can't be found again. */
  page?: (thing: Of<Kind>, cursor: number) => Promise<Page | undefined>;
  /** What leaves equal rows has equal marks. */
  mark?: (thing: Of<Kind>) => string;
  /** The service takes it only once by itself, so that it may be sent again at any time. */
  isSafe?: boolean;
}

function pageOf({ code, data }: ApiAnswer<JsonObject>, name: string, isIt: (row: JsonObject) => boolean) {
  if (code !== 1) return undefined;
  const rows = objectsIn(data?.[name]).map((row) => ({ id: looseInt(row.id) ?? 0, isIt: isIt(row) }));
  return { rows, next: looseInt(data?.last_id) ?? 0 };
}

/** One that says yes or no in place of rows. */
const state = (isSo: boolean | undefined): Page | undefined =>
  isSo === undefined ? undefined : { rows: isSo ? [{ id: 1, isIt: true }] : [], next: 0 };

const says = (text: string) => (row: JsonObject) => anyText(row.content).trim() === text.trim();
const isOf = (sum: number) => (row: JsonObject) => Math.abs(Number(row.money)) === sum;
const leaves = ({ sum }: { sum: number }) => `out of the wallet ${sum}`;
const authorOf = (row: JsonObject) => looseInt(row.user_id) || looseInt(looseObject(row.commit_user).id);
const isBy =
  ({ author, content }: { author: number; content: string }) =>
  (row: JsonObject) =>
    authorOf(row) === author && says(content)(row);

const transfers = (type: number) => async (thing: { sum: number }, cursor: number) =>
  pageOf(await IncomeAPI.getIncomeOrderList(cursor, [type]), 'income_order_list', isOf(thing.sum));

const traces: { [Kind in Thing['kind']]: Trace<Kind> } = {
  withdrawal: {
    page: async ({ sum, payType }, cursor) =>
      pageOf(await UserAPI.getWithdrawalList(cursor, payType), 'orders', ({ price }) => price === sum),
    mark: leaves,
  },
  'into game': { page: transfers(3), mark: leaves },
  'out of game': { page: transfers(4) },
  'out of all games': {
    page: async (_, cursor) => pageOf(await IncomeAPI.getIncomeOrderList(cursor, [5]), 'income_order_list', () => true),
  },
  spending: {
    page: async ({ sum }, cursor) =>
      pageOf(
        await IncomeAPI.getOrderList(cursor),
        'income_order_list',
        // 2 marks what comes in.
        (row) => row.from_id !== 2 && isOf(sum)(row),
      ),
    mark: leaves,
  },
  order: {
    page: async ({ plan, sum }, cursor) =>
      pageOf(
        await OrderAPI.getList(cursor),
        'orders',
        ({ price_plan, price, pay_time }) => price_plan === plan && price === sum && Number(pay_time) > 0,
      ),
  },
  film: {
    isSafe: true,
    async page({ hash }) {
      const { code, data } = await VideoAPI.getExtInfo(hash);
      return state(code === 1 && isObject(data?.ext_info) ? flag(data.ext_info.is_buy) : undefined);
    },
  },
  chapter: {
    isSafe: true,
    async page({ hash }) {
      const { code, data } = await CommunityAPI.getInfo(hash);
      return state(code === 1 && isObject(data?.post) ? !parseNovel(data.post).contentLocked : undefined);
    },
  },
  episode: {
    isSafe: true,
    async page({ drama, episode }) {
      const { code, data } = await AiDramaApiRepository.getDetail(drama);
      const detail = code === 1 ? AiDramaDetail.tryParse(data) : undefined;
      const isOpen = ({ isWholeBought, episodes }: AiDramaDetail) =>
        isWholeBought || episodes.some(({ id, isBuy }) => id === episode && isBuy);
      return state(detail && isOpen(detail));
    },
  },
  'gift code': { isSafe: true },
  trial: {
    isSafe: true,
    page: async () => state((await CompanionRepository.access())?.access.has_access),
  },
  post: {
    page: async ({ title, content }, cursor) =>
      pageOf(
        await CommunityAPI.getMyList(cursor),
        'list',
        (row) => says(content)(row) && anyText(row.title).trim() === title.trim(),
      ),
  },
  'own film': {
    page: async ({ title, isLong }, cursor) =>
      pageOf(await VideoAPI.getMyList(isLong, cursor), 'list', (row) => anyText(row.title).trim() === title.trim()),
  },
  'post comment': {
    page: async (thing, cursor) =>
      pageOf(await CommunityAPI.getCommentList(thing.hash, cursor), 'comments', isBy(thing)),
  },
  'film comment': {
    page: async (thing, cursor) => pageOf(await SocialAPI.getCommentList(thing.hash, cursor), 'comments', isBy(thing)),
  },
  'drama comment': {
    page: async (thing, cursor) =>
      pageOf(await AiDramaApiRepository.getComments(thing.drama, cursor), 'comments', isBy(thing)),
  },
  // Nobody can read them before they have been passed.
  review: {},
  companion: {
    async page({ nickname, avatar }) {
      const { data } = await CompanionRepository.own();
      const rows = data?.roles.map((role) => ({
        id: role.id,
        isIt: role.avatar === avatar && role.nickname === nickname,
      }));
      return rows && { rows, next: 0 };
    },
  },
  ticket: {
    page: async ({ content }, cursor) =>
      pageOf(await OtherAPI.ticketList(cursor), 'list', ({ description }) => anyText(description).trim() === content),
  },
  'ticket message': {
    page: async ({ ticket, content }, cursor) =>
      pageOf(
        await OtherAPI.ticketChatMessages(ticket, cursor),
        'messages',
        (row) => looseInt(row.sender_type) !== 2 && says(content)(row),
      ),
  },
};

const traceOf = (thing: Thing) => traces[thing.kind] as Trace<Thing['kind']>;

/** Things with one mark can't be told apart afterwards. */
export const markOf = (thing: Thing): string => traceOf(thing).mark?.(thing as never) ?? JSON.stringify(thing);

const said: ReadonlySet<Thing['kind']> = new Set([
  'post',
  'own film',
  'post comment',
  'film comment',
  'drama comment',
  'review',
  'companion',
  'ticket',
  'ticket message',
]);

/** Somebody's words or works; everything else moves money. */
export const isSaid = ({ kind }: Thing): boolean => said.has(kind);
export const isSafeToRepeat = (thing: Thing): boolean => traceOf(thing).isSafe ?? false;
export const canBeFound = (thing: Thing): boolean => traceOf(thing).page !== undefined;

/** The newest row of its kind, before anything is sent; undefined when the service does not tell. */
export async function newestRow(thing: Thing): Promise<number | undefined> {
  const { page, isSafe } = traceOf(thing);
  if (!page || isSafe) return 0;
  const newest = await page(thing as never, 0);
  return newest && Math.max(0, ...newest.rows.map(({ id }) => id));
}

const mostPages = 10;

/** Whether a row after `before` is the very thing; undefined when the service does not tell. */
export async function hasArrived(thing: Thing, before: number): Promise<boolean | undefined> {
  let cursor = 0;
  for (let count = 0; count < mostPages; count++) {
    const page = await traceOf(thing)
      .page?.(thing as never, cursor)
      .catch(() => undefined);
    if (!page) return undefined;
    const newer = page.rows.filter(({ id }) => id > before);
    if (newer.some(({ isIt }) => isIt)) return true;
    if (newer.length < page.rows.length || page.rows.length === 0 || page.next === 0) return false;
    cursor = page.next;
  }
  return false;
}
