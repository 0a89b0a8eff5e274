/** What has become of a wish. Nothing here speaks to anybody. */
import { SessionStore } from '@/core/globals/session_store';
import { readAnswer, signedOutCodes } from '@/core/network/request_protocol';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { changes } from '@/core/state/changes';
import { wait } from '@/core/utils/wait';
import { noAnswer } from '@/domain/api_answer';
import { anyText } from '@/domain/parse';
import type { MissionEnd, MissionName } from '@/platform/contract/missions';
import { host } from '@/platform/host';
import { settings } from '@/platform/settings';
import { type Answer, rowOf, type Thing } from './things';

/** What one person wants. The host keeps it, also for a later page. */
export interface Wish {
  account: string;
  thing: Thing;
  /** The newest row of its kind before it was sent, where the service has told that in time. */
  before?: number;
}

export type Ended =
  /** The answer is missing when it was lost and the service's lists told that it is done. */
  | { state: 'done'; answer?: Answer }
  /** Nothing has happened. */
  | { state: 'refused'; code: number; reason: string }
  /** Nobody can say. */
  | { state: 'unclear'; reason: string };

export const goesOn = '正在确认，请勿重复提交。您可以离开，有结果会通知您';

export const nothingHappened = (thing: Thing) => (rowOf(thing).is === 'said' ? '没有发出' : '未扣款');

/** Missions that this page looks after, and those whose end their person knows: a host that died may have missed that. */
const known = new Map<string, 'awaited' | 'told'>();

export const isAwaited = (id: string): boolean => known.get(id) === 'awaited';

/** Its person knows how it ended. Until then every page that they open will tell them. */
export function settle(id: string): void {
  known.set(id, 'told');
  void host.missions.done(id).catch(() => {});
}

/** What is under way for the account of this moment. */
export async function openMissions(): Promise<MissionName[]> {
  const open = await host.missions.open();
  for (const { id } of open) if (known.get(id) === 'told') await host.missions.done(id);
  return open.filter(({ id, account }) => known.get(id) !== 'told' && account === SessionStore.localData.user_guid);
}

export const isMarked = async (mark: string, except?: string): Promise<boolean> =>
  (await openMissions()).some((one) => one.mark === mark && one.id !== except);

/** Waits for a mission's end. Whoever was signed out meanwhile hears of it when they are back. */
export async function bringHome(id: string, wish: Wish, sent?: Promise<Answer>): Promise<Ended> {
  known.set(id, 'awaited');
  const answer = await sent;
  const ended = answer && answer.code !== noAnswer ? await verdict(wish, answer) : await findOut(id, wish);
  if (!ended || !BlocObj.user.isLogin) {
    known.delete(id);
    return new Promise(() => {});
  }
  // The request layer heard of no answer, so it could not tell what has changed.
  if (ended.state === 'done' && answer?.code !== 1) changes.tell();
  return ended;
}

async function verdict({ thing }: Wish, answer: Answer): Promise<Ended> {
  const { code, error } = answer;
  const { accepted = [], refusal = () => '', isSafe } = rowOf(thing);
  if (code === 1 || accepted.includes(code)) return { state: 'done', answer };
  // This answer may be about a session that has ended since: a new one tells.
  if (signedOutCodes.has(code)) void UserSessionService.refreshUserInfo();
  // Refused because an earlier try has arrived after all.
  else if (isSafe && (await find(thing, 0)) === 'there') return { state: 'done' };
  return { state: 'refused', code, reason: error || anyText(answer.msg) || refusal(thing) };
}

/** The page has no answer: the host may have one, and the service's lists tell the rest. */
async function findOut(id: string, wish: Wish): Promise<Ended | undefined> {
  const { state, reply, isDiskFull, arrivesWithin } = await endAtHost(id);
  const answer = reply && ((await readAnswer(reply).catch(() => undefined)) as Answer | undefined);
  if (answer) return verdict(wish, answer);
  if (state !== 'unsent') return search(wish, arrivesWithin);
  const { thing } = wish;
  if (await isMarked(rowOf(thing).mark(thing), id).catch(() => false)) return { state: 'unclear', reason: goesOn };
  const [why, how] = isDiskFull ? ['手机存储空间不足', '请清理后重试'] : ['网络异常', '请重试'];
  return { state: 'refused', code: noAnswer, reason: `${why}，${nothingHappened(thing)}，${how}` };
}

async function endAtHost(id: string): Promise<MissionEnd> {
  for (;;) {
    try {
      return await host.missions.end(id);
    } catch {
      // The host is away, and the next one knows what has left.
      await wait(1000);
    }
  }
}

/** Looks for what was lost on its way, until it can't arrive any more. Undefined when its person was signed out. */
async function search(wish: Wish, arrivesWithin: number): Promise<Ended | undefined> {
  const { thing } = wish;
  const { limit } = settings().missions;
  const end = performance.now() + arrivesWithin;
  const { is, isSafe, isReviewed, page } = rowOf(thing);
  if (isSafe) {
    if ((await find(thing, 0)) === 'there') return { state: 'done' };
    return { state: 'unclear', reason: '网络中断，无法确认是否成功。可以直接重试，只会生效一次' };
  }
  const unclear = is === 'said' ? '无法确认是否已提交，内容已为您保留' : '无法确认是否成功，请先查看记录';
  if (!page) return { state: 'unclear', reason: `网络中断，${unclear}` };
  for (let pause = limit / 120; BlocObj.user.isLogin; pause = Math.min(pause * 1.5, limit / 10)) {
    const left = end - performance.now();
    const found = await find(thing, wish.before);
    if (found === 'there') return { state: 'done' };
    if (found && left <= 0) {
      if (found === 'unclear' || isReviewed) return { state: 'unclear', reason: `网络中断，${unclear}` };
      return { state: 'refused', code: noAnswer, reason: `网络中断，${nothingHappened(thing)}` };
    }
    await wait(left > 0 ? Math.min(pause, left) : pause);
  }
  return undefined;
}

const mostPages = 10;

/** Looks for a thing among the rows that came after `before`; undefined while the service can't be reached. */
async function find(thing: Thing, before: number | undefined): Promise<'there' | 'missing' | 'unclear' | undefined> {
  let isDoubtful = false;
  for (let cursor = 0, count = 0; count < mostPages; count++) {
    const page = await rowOf(thing)
      .page?.(thing, cursor)
      .catch(() => undefined);
    if (!page) return undefined;
    const newer = page.rows.filter(({ id }) => id === undefined || before === undefined || id > before);
    for (const { id, isIt } of newer) {
      if (isIt === false) continue;
      // It may be an older one like it.
      if (before === undefined) return 'unclear';
      if (isIt && id !== undefined) return 'there';
      isDoubtful = true;
    }
    const isEnd = newer.length < page.rows.length || page.rows.length === 0 || [0, cursor].includes(page.next);
    if (isEnd) return isDoubtful ? 'unclear' : 'missing';
    cursor = page.next;
  }
  // It may stand further down.
  return 'unclear';
}

/** So long a thing waits for the list in which it would show; a slow or refused list holds nothing up. */
const moment = 300;

/**
 * Notes the newest row of its kind, so that the thing is told from older ones. A list that is read late may hold the
 * thing already: then only one without anything like it tells how things were.
 */
export async function noteNewest(wish: Wish): Promise<void> {
  const { page, isSafe } = rowOf(wish.thing);
  if (!page || isSafe) return;
  let isLate = false;
  const noted = page(wish.thing, 0).then((top) => {
    const ids = top?.rows.map(({ id }) => id);
    const mayHoldIt = isLate && top?.rows.some(({ isIt }) => isIt !== false);
    if (ids?.every((id) => id !== undefined) && !mayHoldIt) wish.before = Math.max(0, ...ids);
  });
  await Promise.race([noted.catch(() => {}), wait(moment)]);
  isLate = true;
}
