import { SessionStore } from '@/core/globals/session_store';
import { readAnswer, signedOutCodes } from '@/core/network/request_protocol';
import { navigator } from '@/core/router/navigator';
import { copyPlainText } from '@/core/services/device/copy_plain_text';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { watch } from '@/core/state/watched';
import { newRequestId } from '@/core/utils/guid';
import { wait } from '@/core/utils/wait';
import { type ApiAnswer, noAnswer } from '@/domain/api_answer';
import { anyText, decodeObject } from '@/domain/parse';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import type { MissionEnd, MissionName } from '@/platform/contract/missions';
import { host } from '@/platform/host';
import { settings } from '@/platform/settings';
import { canBeFound, hasArrived, isSafeToRepeat, isSaid, markOf, newestRow, type Thing } from './traces';

export interface Wish<Data extends object> {
  thing: Thing;
  /** What is told of later, with 成功 or 失败 behind it, such as "¥350.00 提现申请". */
  name: string;
  send: (mission: MissionName) => Promise<ApiAnswer<Data>>;
  /** Codes other than 1 that mean success here. */
  accepted?: readonly number[];
  /** Why it was refused, where the service does not say. */
  refusal?: string;
}

export type Ended<Data extends object = object> =
  /** The answer is missing when it was lost and the service's lists told that it is done. */
  | { state: 'done'; answer?: ApiAnswer<Data> }
  /** Nothing has happened. */
  | { state: 'refused'; code: number; reason: string }
  /** Nobody can say. */
  | { state: 'unclear'; reason: string };

export type Outcome<Data extends object = object> =
  | Exclude<Ended<Data>, { state: 'unclear' }>
  /**
   * With an `end` it goes on by itself, and the person is told of that end wherever they are; whoever still shows the
   * matter can wait for it.
   */
  | { state: 'unclear'; reason: string; end?: Promise<Ended<Data>> };

/** What the host keeps of a wish, also for a later page. */
interface Note extends Pick<Wish<object>, 'thing' | 'name' | 'accepted' | 'refusal'> {
  account: string;
  mark: string;
  /** The newest row of its kind before it was sent. */
  before: number;
}

export const goesOn = '正在确认，请勿重复提交。您可以离开，有结果会通知您';

/** Missions whose end this page waits for. */
const followed = new Set<string>();
const taken = new Set<string>();
/** Marks of those that somebody still looks at. */
const begun = new Set<string>();

const nothingHappened = (thing: Thing) => (isSaid(thing) ? '没有发出' : '未扣款');

/** What is under way at the host. One that died may have missed that this page had taken an end. */
async function openMissions(): Promise<MissionName[]> {
  const open = await host.missions.open();
  for (const { id } of open) if (taken.has(id)) await host.missions.done(id);
  return open.filter(({ id }) => !taken.has(id));
}

const isMarked = async (mark: string, except?: string): Promise<boolean> =>
  (await openMissions()).some((one) => one.mark === mark && one.id !== except);

/** Whether something that could not be told from it is on its way. */
export const isUnderWay = (thing: Thing): Promise<boolean> =>
  isMarked(`${SessionStore.localData.user_guid} ${markOf(thing)}`).catch(() => false);

/**
 * Has something done exactly once, whatever happens to the network, this page or the host. Undefined for a second tap.
 * Nobody waits longer than they would look at a spinner.
 */
export async function doOnce<Data extends object>({ send, ...wish }: Wish<Data>): Promise<Outcome<Data> | undefined> {
  const { thing } = wish;
  const account = SessionStore.localData.user_guid;
  const mark = `${account} ${markOf(thing)}`;
  if (begun.has(mark)) return undefined;
  begun.add(mark);
  const tooLong = wait(settings().missions.patience).then(() => undefined);
  const inTime = <T>(work: Promise<T>) => Promise.race([work.catch(() => undefined), tooLong]);
  try {
    // Only somebody who is known hears of the end.
    if (!BlocObj.user.isLogin) await inTime(UserSessionService.refreshUserInfo());
    if (await inTime(isMarked(mark))) {
      void takeUpMissions();
      return { state: 'unclear', reason: goesOn };
    }
    const before = BlocObj.user.isLogin ? await inTime(newestRow(thing)) : undefined;
    if (before === undefined)
      return { state: 'refused', code: noAnswer, reason: `网络异常，${nothingHappened(thing)}，请重试` };
    const id = newRequestId();
    const note: Note = { ...wish, account, mark, before };
    followed.add(id);
    const end = bringHome(id, note, send({ id, mark, note: JSON.stringify(note) }));
    const ended = await inTime(end);
    if (ended) return ended;
    void end.then((late) => tell(note, late));
    return { state: 'unclear', reason: goesOn, end };
  } finally {
    begun.delete(mark);
  }
}

/** Waits for a mission's end. It belongs to the account that asked: while another one is here, nobody hears of it. */
async function bringHome<Data extends object>(
  id: string,
  note: Note,
  sent?: Promise<ApiAnswer<Data>>,
): Promise<Ended<Data>> {
  const ended = await endOf(id, note, await sent);
  followed.delete(id);
  if (!ended || !isHere(note)) return new Promise(() => {});
  taken.add(id);
  void host.missions.done(id).catch(() => {});
  return ended;
}

const isHere = ({ account }: Note): boolean => BlocObj.user.isLogin && SessionStore.localData.user_guid === account;

async function endOf<Data extends object>(
  id: string,
  note: Note,
  received: ApiAnswer<Data> | undefined,
): Promise<Ended<Data> | undefined> {
  if (received && received.code !== noAnswer) return verdict(note, received);
  const { state, reply, isDiskFull, arrivesWithin } = await endAtHost(id);
  const answer = reply && ((await readAnswer(reply).catch(() => undefined)) as ApiAnswer<Data> | undefined);
  if (answer) return verdict(note, answer);
  if (state !== 'unsent') return search(note, arrivesWithin);
  if (await isMarked(note.mark, id).catch(() => false)) return { state: 'unclear', reason: goesOn };
  const [why, how] = isDiskFull ? ['手机存储空间不足', '请清理后重试'] : ['网络异常', '请重试'];
  return { state: 'refused', code: noAnswer, reason: `${why}，${nothingHappened(note.thing)}，${how}` };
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

async function verdict<Data extends object>(
  { thing, accepted = [], refusal = '未知原因' }: Note,
  answer: ApiAnswer<Data>,
): Promise<Ended<Data>> {
  const { code, error } = answer;
  if (code === 1 || accepted.includes(code)) return { state: 'done', answer };
  // This answer may be about a session that has ended since: a new one tells.
  if (signedOutCodes.has(code)) void UserSessionService.refreshUserInfo();
  // Refused because an earlier try has arrived after all.
  else if (isSafeToRepeat(thing) && (await hasArrived(thing, 0))) return { state: 'done' };
  return { state: 'refused', code, reason: error || anyText(answer.msg) || refusal };
}

/** Looks for what was lost on its way, until it can't arrive any more. Undefined when its person has gone. */
async function search(note: Note, arrivesWithin: number): Promise<Ended<never> | undefined> {
  const { thing, before } = note;
  const { limit } = settings().missions;
  const end = performance.now() + arrivesWithin;
  if (isSafeToRepeat(thing)) {
    if (await hasArrived(thing, before)) return { state: 'done' };
    return { state: 'unclear', reason: '网络中断，无法确认是否成功。可以直接重试，只会生效一次' };
  }
  if (!canBeFound(thing)) return { state: 'unclear', reason: '网络中断，无法确认是否已提交，内容已为您保留' };
  for (let pause = limit / 120; isHere(note); pause = Math.min(pause * 1.5, limit / 10)) {
    const left = end - performance.now();
    const isThere = await hasArrived(thing, before);
    if (isThere) return { state: 'done' };
    if (isThere === false && left <= 0)
      return { state: 'refused', code: noAnswer, reason: `网络中断，${nothingHappened(thing)}` };
    await wait(left > 0 ? Math.min(pause, left) : pause);
  }
  return undefined;
}

/** So many characters of somebody's words are enough to know them again. */
const excerpt = 60;

/** Says what has become of it, wherever the person is by now. */
export async function tell({ name, thing }: Pick<Wish<object>, 'name' | 'thing'>, ended: Ended): Promise<void> {
  void UserSessionService.refreshUserInfoAndPermission().catch(() => {});
  const isDone = ended.state === 'done';
  if (isDone && isSaid(thing)) return ToastService.success(`${name}成功`);
  const text = isDone ? `${name}成功` : `${name}${ended.state === 'refused' ? '失败' : ''}：${ended.reason}`;
  await navigator.untilSmall();
  const words = 'content' in thing ? thing.content : '';
  if (isDone || words === '') return KxDialog.alert(text, { title: '处理结果' });
  const shown = words.length > excerpt ? `${words.slice(0, excerpt)}…` : words;
  await KxDialog.showCustomDialog(() => void copyPlainText(words), {
    title: '处理结果',
    text: `${text}\n“${shown}”`,
    yes: '复制内容',
    cancel: '关闭',
  });
}

/** Waits for what an earlier page, or another window, has begun for this person. */
export async function takeUpMissions(): Promise<void> {
  for (const { id, note: text } of await openMissions().catch(() => [])) {
    const note = decodeObject(text) as Note | null;
    if (!note || followed.has(id) || !isHere(note)) continue;
    followed.add(id);
    void bringHome(id, note).then((ended) => tell(note, ended));
  }
}

/** From now on whoever signs in hears what has become of their wishes. */
export function watchMissions(): void {
  let last = '';
  const look = () => {
    const person = BlocObj.user.isLogin ? SessionStore.localData.user_guid : '';
    if (person === last) return;
    last = person;
    if (person !== '') void takeUpMissions();
  };
  BlocObj.user.subscribe(look);
  watch(SessionStore, look);
  look();
}
