import type { PointerEvent as ReactPointerEvent } from 'react';
import { type Point, unitsOf } from '@/core/utils/local_point';

/** How a finger has moved, in the phone's own pixels and such pixels a millisecond. */
export interface FingerWay {
  /** From where it came down. */
  x: number;
  y: number;
  /** Zero for a finger that has come to rest. */
  speedX: number;
  speedY: number;
  event: PointerEvent;
}

interface FingerOptions {
  /** A finger that has moved no further than this is pressing, not moving. */
  slack?: number;
  /** It begins to move. False leaves it to others, and nothing more is told. */
  begin?: (way: FingerWay) => boolean;
  move?: (way: FingerWay) => void;
  /** It has left after moving. */
  end?: (way: FingerWay) => void;
  /** It has left where it came down. */
  tap?: (way: FingerWay) => void;
  /** Something else took it away, such as a list that scrolls. */
  lost?: () => void;
  /** Ends the following when the view goes. */
  signal?: AbortSignal;
}

/** Milliseconds of a movement that tell its speed. */
const recent = 100;

/**
 * Follows one finger, or the mouse, from the `pointerdown` at which it is called, wherever it goes. Whatever it moved
 * is not pressed by it as well. Answers false for a second finger and for other buttons, which nobody follows.
 */
export function followFinger(down: PointerEvent | ReactPointerEvent, options: FingerOptions): boolean {
  if (!down.isPrimary || (down.pointerType === 'mouse' && down.button !== 0)) return false;
  const { slack = 0, begin, move, end, tap, lost } = options;
  const view = down.currentTarget as HTMLElement;
  const { pointerId, clientX, clientY } = down;
  const over = new AbortController();
  const signal = options.signal ? AbortSignal.any([over.signal, options.signal]) : over.signal;
  let isMoving = false;
  // The whole page tells how the phone is drawn, also while what is held moves.
  let units: ((way: Point) => Point) | undefined;
  let trail = [{ x: clientX, y: clientY, time: down.timeStamp }];

  const wayOf = (event: PointerEvent): FingerWay => {
    const [first, last] = [trail[0], trail.at(-1)];
    const time = first && last ? last.time - first.time : 0;
    const rests = !first || !last || time === 0 || event.timeStamp - last.time > recent / 2;
    units ??= unitsOf(view.closest<HTMLElement>('[data-entry]') ?? view);
    const way = units({ x: event.clientX - clientX, y: event.clientY - clientY });
    const speed = rests ? { x: 0, y: 0 } : units({ x: (last.x - first.x) / time, y: (last.y - first.y) / time });
    return { ...way, speedX: speed.x, speedY: speed.y, event };
  };
  const follow = (event: PointerEvent) => {
    if (event.pointerId !== pointerId) return;
    // A busy page hears of several movements at once.
    const path = event.getCoalescedEvents().map((one) => ({ x: one.clientX, y: one.clientY, time: one.timeStamp }));
    trail = [...trail, ...path].filter(({ time }) => event.timeStamp - time < recent);
    const way = wayOf(event);
    if (!isMoving) {
      if (Math.hypot(way.x, way.y) <= slack) return;
      if (begin?.(way) === false) {
        over.abort();
        return;
      }
      isMoving = true;
      view.addEventListener('touchmove', keepFromBrowser, { passive: false, signal });
      // From here on nothing under the finger is pressed any more.
      view.setPointerCapture(pointerId);
    }
    move?.(way);
  };
  const leave = (event: PointerEvent) => {
    if (event.pointerId !== pointerId) return;
    over.abort();
    if (event.type === 'pointercancel') lost?.();
    else if (isMoving) {
      swallowClick(view);
      end?.(wayOf(event));
    } else tap?.(wayOf(event));
  };
  window.addEventListener('pointermove', follow, { signal });
  window.addEventListener('pointerup', leave, { signal });
  window.addEventListener('pointercancel', leave, { signal });
  return true;
}

/** An engine that takes a quick swipe for a flick of its own eats the next tap, as if it had stopped something. */
function keepFromBrowser(event: TouchEvent): void {
  if (event.cancelable) event.preventDefault();
}

/** A mouse that has pulled something lets go over what it did not mean to press. */
function swallowClick(view: HTMLElement): void {
  const stop = (event: Event) => {
    event.stopPropagation();
    event.preventDefault();
  };
  view.addEventListener('click', stop, { capture: true, once: true });
  setTimeout(() => view.removeEventListener('click', stop, { capture: true }));
}
