/** Tells people what has become of their wishes when they no longer wait for it. */
import { SessionStore } from '@/core/globals/session_store';
import { navigator } from '@/core/router/navigator';
import { copyPlainText } from '@/core/services/device/copy_plain_text';
import { BlocObj } from '@/core/state/bloc_obj';
import { watch } from '@/core/state/watched';
import { decodeObject } from '@/domain/parse';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { bringHome, type Ended, isAwaited, openMissions, settle, type Wish } from './endings';
import { rowOf, type Thing } from './things';

/** So many characters of somebody's words are enough to know them again. */
const excerpt = 60;

/** Says what has become of it, wherever the person is by now; resolves when they have read it. */
export async function tell(thing: Thing, ended: Ended): Promise<void> {
  const row = rowOf(thing);
  const name = row.name(thing);
  if (ended.state === 'done' && row.is === 'said') return ToastService.success(`${name}成功`);
  await navigator.untilSmall();
  // It outlives a change of pages: whoever has just signed in gets a new home first.
  const card = { title: '处理结果', dismissible: false };
  const alert = (text: string) =>
    new Promise<void>((resolve) => KxDialog.alert(text, { ...card, yesCallBack: resolve }));
  if (ended.state === 'done') return alert(`${name}成功`);
  const text = `${name}${ended.state === 'refused' ? '失败' : ''}：${ended.reason}`;
  const words = 'content' in thing ? thing.content : '';
  const history = ended.state === 'unclear' && row.history?.(thing);
  if (words !== '') {
    const shown = words.length > excerpt ? `${words.slice(0, excerpt)}…` : words;
    const copy = { ...card, text: `${text}\n“${shown}”`, yes: '复制内容', cancel: '关闭' };
    return KxDialog.showCustomDialog(() => void copyPlainText(words), copy);
  }
  if (!history) return alert(text);
  return KxDialog.showCustomDialog(() => void navigator.push(history), {
    ...card,
    text,
    yes: '查看记录',
    cancel: '关闭',
  });
}

/** Tells a late end, and again after a new start until it has been read. */
export const tellLate = async (id: string, thing: Thing, end: Promise<Ended>): Promise<void> => {
  await tell(thing, await end);
  settle(id);
};

/** Waits for what an earlier page, or another window, has begun for this person. */
export async function takeUpMissions(): Promise<void> {
  for (const { id, note } of await openMissions().catch(() => [])) {
    const wish = decodeObject(note) as Wish | null;
    if (wish && !isAwaited(id)) void tellLate(id, wish.thing, bringHome(id, wish));
  }
}

/** From now on whoever signs in hears what has become of their wishes. */
export function watchMissions(): void {
  let last = '';
  const look = () => {
    const person = BlocObj.user.isLogin ? SessionStore.localData.user_guid : '';
    if (person === last) return;
    last = person;
    if (person !== '') void takeUpMissions();
  };
  BlocObj.user.subscribe(look);
  watch(SessionStore, look);
  look();
}
