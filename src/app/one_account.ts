import { SessionStore } from '@/core/globals/session_store';
import { BlocObj } from '@/core/state/bloc_obj';

/** All tabs of this phone are one person: when the account changes in one, the others start anew. */
export function keepOneAccount(): void {
  const tabs = new BroadcastChannel('account');
  tabs.onmessage = () => location.reload();
  let known = '';
  BlocObj.user.subscribe(() => {
    const { user_guid } = SessionStore.localData;
    if (known !== '' && known !== user_guid) tabs.postMessage('changed');
    known = user_guid;
  });
}
