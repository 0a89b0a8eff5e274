/** Tells people what has become of their wishes when they no longer wait for it. */
import { SessionStore } from '@/core/globals/session_store';
import { navigator } from '@/core/router/navigator';
import { copyPlainText } from '@/core/services/device/copy_plain_text';
import { BlocObj } from '@/core/state/bloc_obj';
import { watch } from '@/core/state/watched';
import { decodeObject } from '@/domain/parse';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { bringHome, type Ended, isAwaited, openMissions, type Wish } from './endings';
import { rowOf, type Thing } from './things';

/** So many characters of somebody's words are enough to know them again. */
const excerpt = 60;

/** Says what has become of it, wherever the person is by now. */
export async function tell(thing: Thing, ended: Ended): Promise<void> {
  const row = rowOf(thing);
  const name = row.name(thing);
  const isDone = ended.state === 'done';
  if (isDone && row.is === 'said') return ToastService.success(`${name}成功`);
  const text = isDone ? `${name}成功` : `${name}${ended.state === 'refused' ? '失败' : ''}：${ended.reason}`;
  await navigator.untilSmall();
  const words = 'content' in thing ? thing.content : '';
  if (isDone || words === '') return KxDialog.alert(text, { title: '处理结果' });
  const shown = words.length > excerpt ? `${words.slice(0, excerpt)}…` : words;
  await KxDialog.showCustomDialog(() => void copyPlainText(words), {
    title: '处理结果',
    text: `${text}\n“${shown}”`,
    yes: '复制内容',
    cancel: '关闭',
  });
}

/** Waits for what an earlier page, or another window, has begun for this person. */
export async function takeUpMissions(): Promise<void> {
  for (const { id, note } of await openMissions().catch(() => [])) {
    const wish = decodeObject(note) as Wish | null;
    if (wish && !isAwaited(id)) void bringHome(id, wish).then((ended) => tell(wish.thing, ended));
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
