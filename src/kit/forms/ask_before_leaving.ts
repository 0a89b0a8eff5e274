import { useEffect } from 'react';
import { useEntry } from '@/core/router/page';
import { KxDialog } from '../dialogs/kx_dialog';

/** Whoever has written something is asked before they lose it. */
export const mayLeaveWords = (hasWords: boolean): boolean | Promise<boolean> =>
  !hasWords || KxDialog.ask({ text: '填写的内容还没有提交，确定要离开吗？', yes: '离开' });

/** The same for the back gesture on this page. */
export function useAskBeforeLeaving(hasWords: () => boolean): void {
  const entry = useEntry();
  useEffect(() => {
    entry.backGuard = () => mayLeaveWords(hasWords());
  }, [entry, hasWords]);
}
