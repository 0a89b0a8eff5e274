import type { TouchEvent } from 'react';
import { textField } from '@/platform/guest/fields';

let from = { x: 0, y: 0 };

const placeOf = ({ touches }: TouchEvent) => ({ x: touches[0]!.clientX, y: touches[0]!.clientY });
const scrolls = ({ scrollHeight, clientHeight }: HTMLElement) => scrollHeight > clientHeight + 1;

/** For what scrolls under a finger: whoever moves it has done with writing, unless they move the field's own text. */
export const putsKeyboardAway = {
  onTouchStart: (event: TouchEvent): void => {
    from = placeOf(event);
  },
  onTouchMove: (event: TouchEvent): void => {
    const { x, y } = placeOf(event);
    // Along a line the finger moves the caret, or a row of choices.
    if (Math.abs(y - from.y) <= Math.abs(x - from.x)) return;
    const field = textField(document.activeElement);
    if (field && !(field.contains(event.target as Node) && scrolls(field))) field.blur();
  },
};
