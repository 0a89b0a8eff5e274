/// <reference path="./hls_light.d.ts" />
import type Hls from 'hls.js/light';
import type { ErrorData, Fragment } from 'hls.js/light';
import { lostStatus } from '@/platform/contract/streams';

/** Marks a piece as one that its playlist leaves out: hls.js goes on behind it. */
const gap = ['GAP'];
/** When more pieces than these are lost in a row, it is the film that nobody has. */
const mostLost = 10;
/** A film that plays in a loop does not wait for a lost piece each time. */
const askedAgainAfter = 60_000;
/** Seconds; a piece may begin a little later than its playlist says. */
const intoPiece = 0.05;
/** So close before a piece hls.js asks for it in place of the one before. */
const tolerance = 0.25;
const lastMoment = 2 * tolerance;

/** Takes a film over the pieces that nobody gives. */
export class Gaps {
  private lost = 0;
  private endsEarly = false;

  constructor(
    private readonly hls: Hls,
    private readonly code: typeof Hls,
    private readonly element: HTMLVideoElement,
    /** Where the film begins. */
    private start: number,
  ) {
    hls.on(code.Events.BUFFER_APPENDED, () => {
      this.lost = 0;
    });
  }

  /** Whether this was no more than a lost piece. */
  take({ frag, details, response }: ErrorData): boolean {
    if (!frag) return false;
    if (details === this.code.ErrorDetails.FRAG_GAP) {
      this.leave(frag);
      if (frag.endList) this.endEarly();
      return true;
    }
    if (response?.code !== lostStatus || ++this.lost > mostLost) return false;
    frag.tagList.push(gap);
    frag.gap = true;
    setTimeout(() => {
      frag.tagList = frag.tagList.filter((tag) => tag !== gap);
    }, askedAgainAfter);
    this.hls.startLoad(this.leave(frag));
    return true;
  }

  /** Answers where loading goes on. hls.js takes a film over a gap that it plays into, but not one that stands there. */
  private leave(lost: Fragment): number {
    const { element, hls } = this;
    const hasBegun = element.buffered.length > 0;
    const at = hasBegun ? element.currentTime : this.start;
    const hasPicture = element.readyState >= element.HAVE_CURRENT_DATA && !element.seeking;
    if (hasPicture || at < lost.start - tolerance || at >= lost.end) return at;
    const others = hls.latestLevelDetails?.fragments.filter(({ gap }) => !gap) ?? [];
    const next = others.find(({ start }) => start > lost.start);
    // Whoever goes to an end that is lost sees the one that there is.
    this.start = next ? next.start + intoPiece : Math.max(0, (others.at(-1)?.end ?? 0) - lastMoment);
    if (hasBegun) element.currentTime = this.start;
    return this.start;
  }

  /** Without its last piece a film ends where the one before does. */
  private endEarly(): void {
    const { hls, element, code } = this;
    const end = () => {
      const { buffered } = element;
      const last = buffered.length > 0 ? buffered.end(buffered.length - 1) : 0;
      const following = hls.latestLevelDetails?.fragments.filter((one) => one.end > last + intoPiece) ?? [];
      if (following.every((one) => one.gap)) hls.trigger(code.Events.BUFFER_EOS, { type: null });
    };
    // The engine forgets it when what lies behind the picture is dropped.
    if (!this.endsEarly) hls.on(code.Events.BUFFER_FLUSHED, end);
    this.endsEarly = true;
    end();
  }
}
