import type { FocusEvent } from 'react';
import { withFrame } from '@/core/services/monitoring/drawn_frames';

/** What is typed takes the place of what the field holds. */
export const selectAll = ({ target }: FocusEvent<HTMLInputElement>): void =>
  // The touch that gave the focus still places the caret.
  void withFrame(() => target.select());
