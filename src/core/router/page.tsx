import { createContext, useContext } from 'react';
import { ValueNotifier } from '../state/notifier';
import { useValue } from '../state/use_store';
import type { Entry } from './navigator';

/** What every page component receives. */
export interface PageProps<Args = unknown> {
  args: Args;
}

export const EntryContext = createContext<Entry | undefined>(undefined);

/** The page, dialog or sheet that this view stands on. */
export function useEntry(): Entry {
  const entry = useContext(EntryContext);
  if (!entry) throw new Error('This view does not stand on the navigator');
  return entry;
}

const always = new ValueNotifier(true);

/** True while no other page covers this one. */
export const useEntryVisible = (): boolean => useValue(useContext(EntryContext)?.isVisible ?? always);
