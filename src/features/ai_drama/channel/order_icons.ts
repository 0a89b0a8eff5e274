/*
 * Makes two icons, each from a single path that holds the outline of a disc followed by that of
 * its sign.
 */
import { createLucideIcon } from 'lucide-react';

/**
 * By the evenodd rule a point inside both outlines stays unfilled, which is what cuts the sign
 * out.
 */
const filled = { fill: 'currentColor', fillRule: 'evenodd', stroke: 'none', key: 'a' } as const;
const disc = 'M12 2a10 10 0 1 1 0 20 10 10 0 0 1 0-20z';

/** Filled discs with their sign cut out. */
export const PlayDisc = createLucideIcon('play-disc', [
  ['path', { ...filled, d: `${disc}M9.7 8.2v7.6c0 .7.7 1.1 1.3.8l6-3.8c.6-.4.6-1.2 0-1.6l-6-3.8c-.6-.3-1.3.1-1.3.8z` }],
]);

export const ClockDisc = createLucideIcon('clock-disc', [
  [
    'path',
    {
      ...filled,
      d: `${disc}M12 6.2a1 1 0 0 0-1 1v5c0 .4.2.7.5.9l3.5 2.1a1 1 0 0 0 1-1.7L13 11.6V7.2a1 1 0 0 0-1-1z`,
    },
  ],
]);
