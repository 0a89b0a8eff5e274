/*
 * Builds pointer and click handlers around one remembered press. Its timer stops when the finger
 * lifts, leaves or moves too far; if it runs out first, the press is marked done and the click
 * that follows is no tap.
 */
import { type MouseEvent, type PointerEvent, useRef } from 'react';
import { phone } from '@/platform/phone';

const longPress = 500;
const slack = 8;

/** Tells a tap from a long press, which a mouse can also make with its second button. */
export function usePress(onTap: () => void, onHold?: () => void) {
  const held = useRef<{ timer: ReturnType<typeof setTimeout>; x: number; y: number; done: boolean }>(undefined);
  const end = () => clearTimeout(held.current?.timer);
  const hold = () => {
    // Keeps the timer and the context menu from both calling onHold for one press. Without onHold
    // nothing is marked, so a long press still counts as a tap.
    if (!onHold || held.current?.done) return;
    if (held.current) held.current.done = true;
    phone.haptic('medium');
    onHold();
  };
  return {
    onPointerDown({ clientX: x, clientY: y }: PointerEvent) {
      held.current = { timer: setTimeout(hold, longPress), x, y, done: false };
    },
    onPointerMove({ clientX, clientY }: PointerEvent) {
      const from = held.current;
      // Measured from where the press began: 6 across and 6 down make about 8.5 and end it.
      if (from && Math.hypot(clientX - from.x, clientY - from.y) > slack) end();
    },
    onPointerUp: end,
    onPointerCancel: end,
    onPointerLeave: end,
    onContextMenu(event: MouseEvent) {
      event.preventDefault();
      end();
      hold();
    },
    onClick() {
      if (!held.current?.done) onTap();
      held.current = undefined;
    },
  };
}
