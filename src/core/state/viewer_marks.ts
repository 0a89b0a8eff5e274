import { useSyncExternalStore } from 'react';
import type { VideoModel, VideoModelExtInfo } from '@/domain/models/video';
import { BlocObj } from './bloc_obj';
import { ChangeNotifier } from './notifier';
import { useStore } from './use_store';

declare const made: unique symbol;
/** What the viewer did, and to what. Only `marks` makes one: a film is known by its hash here and by its id there. */
export type Mark = string & { readonly [made]: true };

const by =
  <Key extends string | number>(deed: string) =>
  (key: Key): Mark =>
    `${deed} ${key}` as Mark;

type Hash = string;
type Id = number;
export const marks = {
  likedVideo: by<Hash>('liked video'),
  likedThread: by<Hash>('liked thread'),
  likedDrama: by<Id>('liked drama'),
  favouritedVideo: by<Hash>('favourited video'),
  favouritedDrama: by<Id>('favourited drama'),
  followedUser: by<Id>('followed user'),
  boughtVideo: by<Id>('bought video'),
  boughtThread: by<Hash>('bought thread'),
};

/**
 * What the viewer has liked, favourited, followed and bought since the records were fetched. Every view that shows
 * the same video, post or person asks here first and takes the record's own flag where there is no mark, so all
 * agree. Taking a mark back brings the record's flag back.
 */
class ViewerMarks extends ChangeNotifier {
  private marks = new Map<Mark, boolean>();
  private sending = new Map<Mark, Promise<boolean>>();

  get(mark: Mark): boolean | undefined {
    return this.marks.get(mark);
  }

  /** For what the service has already confirmed. */
  set(mark: Mark, value: boolean): void {
    this.put(mark, value);
  }

  /**
   * Shows the change at once and sends it; false when the service refused and the mark was taken back. Changes that
   * come while one is on its way are sent after it, and only the last of them.
   */
  change(mark: Mark, value: boolean, send: (value: boolean) => Promise<boolean>): Promise<boolean> {
    const before = this.marks.get(mark);
    this.put(mark, value);
    const { sending } = this;
    let running = sending.get(mark);
    if (!running) {
      running = this.send(mark, before, send).finally(() => sending.delete(mark));
      sending.set(mark, running);
    }
    return running;
  }

  /** Whoever was signed out may do otherwise elsewhere before they are back. */
  clear(): void {
    this.marks = new Map();
    this.sending = new Map();
    this.notify();
  }

  private async send(mark: Mark, before: boolean | undefined, send: (value: boolean) => Promise<boolean>) {
    const { marks } = this;
    let confirmed = before;
    for (;;) {
      const wanted = marks.get(mark)!;
      const isTaken = await send(wanted).catch(() => false);
      if (marks !== this.marks) return isTaken;
      if (!isTaken) {
        this.put(mark, confirmed);
        return false;
      }
      if (marks.get(mark) === wanted) return true;
      confirmed = wanted;
    }
  }

  private put(mark: Mark, value: boolean | undefined): void {
    if (this.marks.get(mark) === value) return;
    if (value === undefined) this.marks.delete(mark);
    else this.marks.set(mark, value);
    this.notify();
  }
}

export const viewerMarks = new ViewerMarks();

let viewer = BlocObj.user.userId;
BlocObj.user.subscribe(() => {
  if (BlocObj.user.userId === viewer) return;
  viewer = BlocObj.user.userId;
  viewerMarks.clear();
});

/** Whether the viewer has paid for this video. */
export const isBought = ({ id, ext_info }: VideoModel): boolean =>
  viewerMarks.get(marks.boughtVideo(id)) ?? ext_info.is_buy;

/** The mark, or the record's flag where there is none. */
export const useMark = (mark: Mark, recorded: boolean): boolean =>
  useSyncExternalStore(viewerMarks.subscribe, () => viewerMarks.get(mark) ?? recorded);

/** The record's count with the viewer's own change in it. */
export const countWithMark = (count: number, recorded: boolean, marked: boolean): number =>
  Math.max(0, count + Number(marked) - Number(recorded));

/** Whether the viewer has done it, which nobody has who isn't signed in, and how many have. */
export function useMarkCount(mark: Mark, recorded: boolean, count: number): { isOn: boolean; count: number } {
  const isLogin = useStore(BlocObj.user, (state) => state.isLogin);
  const isMarked = useMark(mark, recorded);
  return { isOn: isLogin && isMarked, count: countWithMark(count, recorded, isMarked) };
}

type Likes = Pick<VideoModelExtInfo, 'is_like' | 'like_count'>;
export const useLikes = (mark: Mark, { is_like, like_count }: Likes) => useMarkCount(mark, is_like, like_count);

/** Milliseconds within which the second tap of a double one comes. */
const doubleTap = 300;
let last = { mark: '', on: false, at: 0 };

/** The second tap of a double one would take back what the first has just done. */
export function takesBack(mark: Mark, on: boolean): boolean {
  const at = performance.now();
  if (mark === last.mark && on !== last.on && at - last.at < doubleTap) return true;
  last = { mark, on, at };
  return false;
}

/** Where a button waits for the answer before it shows the change, the second tap is meant for what it shows now. */
export function showsNow(mark: Mark): void {
  if (mark === last.mark) last.at = performance.now();
}
