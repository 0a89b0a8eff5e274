/*
 * Builds three icon components with the factory from lucide-react, so they take the same props as
 * that library's own icons. Each is a single path: two are solid shapes, and one keeps the stroke.
 */
import { createLucideIcon } from 'lucide-react';

/**
 * Turns an outline icon into a solid one: the path takes the current text colour and drops the
 * stroke it would otherwise inherit.
 */
const filled = { fill: 'currentColor', stroke: 'none' };

/** The feed's own drawings, on the grid of the icon set. */
export const Bubble = createLucideIcon('bubble', [
  [
    'path',
    {
      d: 'M12 2.8c5.4 0 9.7 3.8 9.7 8.6S17.4 20 12 20c-1 0-1.9-.1-2.8-.4l-4.1 1.8a.7.7 0 0 1-1-.7l.4-3.5c-1.4-1.5-2.2-3.5-2.2-5.8 0-4.8 4.3-8.6 9.7-8.6zM7.9 10.2a1.2 1.2 0 1 0 0 2.4 1.2 1.2 0 0 0 0-2.4zm4.1 0a1.2 1.2 0 1 0 0 2.4 1.2 1.2 0 0 0 0-2.4zm4.1 0a1.2 1.2 0 1 0 0 2.4 1.2 1.2 0 0 0 0-2.4z',
      fillRule: 'evenodd',
      ...filled,
      key: 'a',
    },
  ],
]);

export const Save = createLucideIcon('save-down', [
  ['path', { d: 'M12 3.4v10.8M7.3 9.8l4.7 4.7 4.7-4.7M4 17.6c.5 1.9 1.7 3 3.8 3h8.4c2.1 0 3.3-1.1 3.8-3', key: 'a' }],
]);

export const Reply = createLucideIcon('reply-on', [
  [
    'path',
    {
      d: 'M13.3 4.6c0-.9 1.1-1.4 1.8-.8l7.3 6.8c.6.5.6 1.4 0 1.9l-7.3 6.8c-.7.6-1.8.1-1.8-.8v-3.3c-4.7-.1-7.9 1.4-10.1 4.5-.5.7-1.5.3-1.4-.5.7-6.1 4.7-10.2 11.5-10.9z',
      ...filled,
      key: 'a',
    },
  ],
]);
