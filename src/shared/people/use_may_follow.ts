import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';

/** Nobody follows themselves, and nobody is behind a record without an id. */
export const mayFollow = (viewer: number | undefined, id: number): boolean => id > 0 && id !== viewer;

export const useMayFollow = (id: number): boolean => useStore(BlocObj.user, ({ user }) => mayFollow(user?.id, id));
