import type { ReactNode } from 'react';
import { type Entry, type EntrySpec, navigator } from '@/core/router/navigator';

/** Opens a page without a name of its own, which fades in. */
export const pushFadeRoute = (name: string, view: (entry: Entry) => ReactNode, more?: Partial<EntrySpec>): Entry =>
  navigator.open({ kind: 'page', name, transition: 'fade', view, ...more });
