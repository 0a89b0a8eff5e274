import { withFrame } from '@/core/services/monitoring/drawn_frames';

/** Brings what is chosen into the middle of its row. What it answers gives up before that. */
export const scrollToMiddle = (row: HTMLElement, chosen: HTMLElement): (() => void) =>
  withFrame(() => {
    if (row.scrollWidth <= row.clientWidth) return;
    const left = chosen.offsetLeft + chosen.offsetWidth / 2 - row.clientWidth / 2;
    row.scrollTo({ left, behavior: 'smooth' });
  });
