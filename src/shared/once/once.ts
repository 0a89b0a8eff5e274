/**
 * Has something done exactly once, whatever happens to the network, this page or the host. A wish is sent here,
 * `endings` finds out what has become of it, and `telling` says so to whoever did not wait; `things` has a row for
 * everything that can be wished.
 */
import { SessionStore } from '@/core/globals/session_store';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { newRequestId } from '@/core/utils/guid';
import { wait } from '@/core/utils/wait';
import { noAnswer } from '@/domain/api_answer';
import { settings } from '@/platform/settings';
import { bringHome, type Ended, goesOn, isMarked, noteNewest, nothingHappened, settle, type Wish } from './endings';
import { takeUpMissions, tellLate } from './telling';
import { rowOf, type Thing } from './things';

export type Outcome =
  | Exclude<Ended, { state: 'unclear' }>
  /**
   * With an `end` it goes on by itself, and the person is told of that end wherever they are; whoever still shows the
   * matter can wait for it.
   */
  | { state: 'unclear'; reason: string; end?: Promise<Ended> };

/** What somebody still looks at. */
const begun = new Set<string>();

/** Whether something that could not be told from it is on its way. */
export const isUnderWay = (thing: Thing): Promise<boolean> => isMarked(rowOf(thing).mark(thing)).catch(() => false);

/** Undefined for a second tap. Nobody waits longer than they would look at a spinner. */
export async function doOnce(thing: Thing): Promise<Outcome | undefined> {
  const { send } = rowOf(thing);
  const mark = rowOf(thing).mark(thing);
  if (begun.has(mark)) return undefined;
  begun.add(mark);
  const tooLong = wait(settings().missions.patience).then(() => undefined);
  const inTime = <T>(work: Promise<T>) => Promise.race([work.catch(() => undefined), tooLong]);
  try {
    // Only somebody who is known hears of the end.
    if (!BlocObj.user.isLogin) await inTime(UserSessionService.refreshUserInfo());
    const hindrance = await inTime(whatHinders(thing));
    if (hindrance) return hindrance;
    const account = SessionStore.localData.user_guid;
    const wish: Wish = { account, thing };
    await noteNewest(wish);

    const id = newRequestId();
    const end = bringHome(id, wish, send(thing, { id, account, mark, note: JSON.stringify(wish) }));
    const ended = await inTime(end);
    if (ended) {
      settle(id);
      return ended;
    }
    void tellLate(id, thing, end);
    return { state: 'unclear', reason: goesOn, end };
  } finally {
    begun.delete(mark);
  }
}

async function whatHinders(thing: Thing): Promise<Outcome | undefined> {
  const { mark, passesFor } = rowOf(thing);
  const refuse = (reason: string): Outcome => ({ state: 'refused', code: noAnswer, reason });
  if (!BlocObj.user.isLogin) return refuse(`网络异常，${nothingHappened(thing)}，请重试`);
  if (await isMarked(mark(thing))) {
    void takeUpMissions();
    return { state: 'unclear', reason: goesOn };
  }
  const isBusy = passesFor && (await isMarked(passesFor(thing)));
  return isBusy ? refuse('另一笔相同金额的付款正在确认，请稍后再试') : undefined;
}
