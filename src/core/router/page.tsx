import { createContext, type ReactNode, useContext, useLayoutEffect, useState } from 'react';
import { ValueNotifier } from '../state/notifier';
import { useValue } from '../state/use_store';
import type { Entry } from './navigator';
import type { RouteArgs, RouteName } from './routes';

/** What every page component receives. */
export interface PageProps<Args = unknown> {
  args: Args;
}

export type RouteProps<Name extends RouteName> = PageProps<RouteArgs<Name>>;

export const EntryContext = createContext<Entry | undefined>(undefined);

/** The page, dialog or sheet that this view stands on. */
export function useEntry(): Entry {
  const entry = useContext(EntryContext);
  if (!entry) throw new Error('This view does not stand on the navigator');
  return entry;
}

/** What is marked among its choices: from the tap on what was taken, also while it leaves. */
export function useChosen<Choice>(entry: Entry<Choice>, before: Choice | undefined): Choice | undefined {
  useValue(entry.isCurrent);
  return entry.answer ?? before;
}

const VisibilityContext = createContext<ValueNotifier<boolean>>(new ValueNotifier(true));

/** True while this view can be seen: no other page covers its own, and every tab that it stands in is chosen. */
export const useVisibilityNotifier = (): ValueNotifier<boolean> => useContext(VisibilityContext);

export const EntryScope = ({ entry, children }: { entry: Entry; children: ReactNode }) => (
  <EntryContext value={entry}>
    <VisibilityContext value={entry.isVisible}>{children}</VisibilityContext>
  </EntryContext>
);

/** Views inside count as visible only while `when` is true and everything around them is. */
export function VisibleWhen({ when, children }: { when: boolean; children: ReactNode }) {
  const around = useVisibilityNotifier();
  const [inside] = useState(() => new ValueNotifier(when && around.value));
  useLayoutEffect(() => {
    const follow = () => {
      inside.value = when && around.value;
    };
    follow();
    return around.subscribe(follow);
  }, [when, around, inside]);
  return <VisibilityContext value={inside}>{children}</VisibilityContext>;
}
