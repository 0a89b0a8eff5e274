import { type MouseEvent, type PointerEvent, type TouchEvent, useRef } from 'react';
import { phone } from '@/platform/phone';

const longPress = 500;
const slack = 8;

/** Hears a long press, which a mouse can also make with its second button. Letting go then taps nothing. */
export function useHold(onHold?: () => void) {
  const held = useRef<{ timer: ReturnType<typeof setTimeout>; x: number; y: number; done: boolean }>(undefined);
  const end = () => clearTimeout(held.current?.timer);
  const hold = () => {
    if (!onHold || held.current?.done) return;
    if (held.current) held.current.done = true;
    phone.haptic('medium');
    onHold();
  };
  return {
    onPointerDown({ clientX: x, clientY: y }: PointerEvent) {
      end();
      held.current = { timer: setTimeout(hold, longPress), x, y, done: false };
    },
    onPointerMove({ clientX, clientY }: PointerEvent) {
      const from = held.current;
      if (from && Math.hypot(clientX - from.x, clientY - from.y) > slack) end();
    },
    // By then something else may lie under the finger.
    onTouchEnd(event: TouchEvent) {
      if (held.current?.done) event.preventDefault();
    },
    onPointerUp: end,
    onPointerCancel: end,
    onPointerLeave: end,
    onContextMenu(event: MouseEvent) {
      event.preventDefault();
      end();
      hold();
    },
    onClickCapture(event: MouseEvent) {
      if (held.current?.done) event.stopPropagation();
      held.current = undefined;
    },
  };
}
