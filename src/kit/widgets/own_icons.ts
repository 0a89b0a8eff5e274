import { createLucideIcon } from 'lucide-react';

/** Drawn by ourselves on the grid and with the stroke of the icon set. */
export const PlayMark = createLucideIcon('play-mark', [
  [
    'path',
    {
      d: 'M7 4.6v14.8c0 1 1.1 1.6 2 1.1l11.8-7.4c.8-.5.8-1.7 0-2.2L9 3.5c-.9-.5-2 .1-2 1.1z',
      fill: 'currentColor',
      stroke: 'none',
      key: 'a',
    },
  ],
]);

export const Yuan = createLucideIcon('yuan', [
  ['circle', { cx: 12, cy: 12, r: 9.2, key: 'a' }],
  ['path', { d: 'm8.6 7.4 3.4 4.4 3.4-4.4M12 11.8v5M9.2 12.6h5.6M9.2 15h5.6', key: 'b' }],
]);

/** The hands and the hook are cut out of the disc: `--behind` is what it lies on. */
export const ClockFilled = createLucideIcon('clock-filled', [
  ['circle', { cx: 12, cy: 12, r: 10, fill: 'currentColor', stroke: 'none', key: 'a' }],
  ['path', { d: 'M12 6.5V12l3.6 2.2', stroke: 'var(--behind, #fff)', strokeWidth: 2.2, key: 'b' }],
]);

export const CheckFilled = createLucideIcon('check-filled', [
  ['circle', { cx: 12, cy: 12, r: 10, fill: 'currentColor', stroke: 'none', key: 'a' }],
  ['path', { d: 'm7.8 12.3 2.9 2.9 5.6-6', stroke: 'var(--behind, #fff)', strokeWidth: 2.2, key: 'b' }],
]);

export const DotFilled = createLucideIcon('dot-filled', [
  ['circle', { cx: 12, cy: 12, r: 9, strokeWidth: 2.2, key: 'a' }],
  ['circle', { cx: 12, cy: 12, r: 4.6, fill: 'currentColor', stroke: 'none', key: 'b' }],
]);
