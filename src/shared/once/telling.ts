/** Tells people what has become of their wishes when they no longer wait for it. */
import { navigator } from '@/core/router/navigator';
import type { PlainRoute } from '@/core/router/routes';
import { copyPlainText } from '@/core/services/device/copy_plain_text';
import { BlocObj } from '@/core/state/bloc_obj';
import { cutText } from '@/domain/characters';
import { decodeObject } from '@/domain/parse';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { bringHome, type Ended, isAwaited, openMissions, settle, type Wish } from './endings';
import { rowOf, type Thing } from './things';

/** So many characters of somebody's words are enough to know them again. */
const excerpt = 60;

/** Asks whether to try again, wherever the person is by now. */
export async function askAgain(text: string, yes: string): Promise<boolean> {
  await navigator.untilSmall();
  return KxDialog.ask({ title: '处理结果', text, yes, cancel: '放弃', dismissible: false });
}

/** Says what has become of it, wherever the person is by now; resolves when they have read it. */
export async function tell(thing: Thing, ended: Ended): Promise<void> {
  const row = rowOf(thing);
  const name = row.name(thing);
  if (ended.state === 'done' && row.is === 'said') return ToastService.success(`${name}成功`);
  await navigator.untilSmall();
  const card = { title: '处理结果', dismissible: false };
  const notice = (text: string) =>
    new Promise<void>((resolve) => KxDialog.alert(text, { ...card, yesCallBack: resolve }));
  if (ended.state === 'done') return notice(`${name}成功`);

  const text = `${name}${ended.state === 'refused' ? '失败' : ''}：${ended.reason || '未知原因'}`;
  const offer = (yes: string, run: () => void, more = '') =>
    KxDialog.showCustomDialog(run, { ...card, text: text + more, yes, cancel: '关闭' });
  const words = 'content' in thing ? thing.content : '';
  if (words !== '') return offer('复制内容', () => void copyPlainText(words), `\n“${cutText(words, excerpt, '…')}”`);
  const history = ended.state === 'unclear' && row.history?.(thing);
  return history ? offer('查看记录', () => openHistory(history)) : notice(text);
}

/** Whoever looks at it already sees it anew. */
function openHistory(history: PlainRoute): void {
  const page = navigator.topPage;
  if (page?.name === history) page.replace(history);
  else void navigator.push(history);
}

/** Tells a late end, and again after a new start until it has been read. */
export async function tellLate(id: string, thing: Thing, end: Promise<Ended>): Promise<void> {
  await tell(thing, await end);
  settle(id);
}

/** Waits for what an earlier page, or another window, has begun for this person. */
export async function takeUpMissions(): Promise<void> {
  for (const { id, note } of await openMissions().catch(() => [])) {
    const wish = decodeObject(note) as Wish | null;
    if (wish && !isAwaited(id)) void tellLate(id, wish.thing, bringHome(id, wish));
  }
}

/** From now on whoever signs in hears what has become of their wishes. */
export function watchMissions(): void {
  let wasHere = false;
  const look = () => {
    const { isLogin } = BlocObj.user;
    if (isLogin && !wasHere) void takeUpMissions();
    wasHere = isLogin;
  };
  BlocObj.user.subscribe(look);
  look();
}
