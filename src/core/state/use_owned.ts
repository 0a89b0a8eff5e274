import { useEffect, useState } from 'react';

interface Owned {
  dispose(): void;
}

/**
 * What is made here lives exactly as long as the component. Its end waits a moment: while somebody works on the
 * sources, every effect ends and begins again at once, and what is in use must not be disposed of.
 */
export function useOwned<T extends Owned>(create: () => T): T {
  const [life] = useState(() => ({ owned: create(), inUse: false }));
  useEffect(() => {
    life.inUse = true;
    return () => {
      life.inUse = false;
      queueMicrotask(() => {
        if (!life.inUse) life.owned.dispose();
      });
    };
  }, [life]);
  return life.owned;
}
