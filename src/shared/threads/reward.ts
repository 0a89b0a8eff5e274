import type { Thread } from '@/domain/models/community';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { fenOf } from '../money/money';
import { commentOnPost, longestComment } from './comment_on_post';

/** It is posted as a comment below the sum: what that can't hold would be refused after the money has gone. */
export const longestMessage = longestComment - 25;

/** "0.005" is a fen, what is less is nothing. */
export const rewardFen = (yuan: string): number => (fenOf(yuan) ?? 0) + Number(/\.\d\d[5-9]/.test(yuan));

/** 1000 → "10.0" */
const plainYuan = (fen: number): string => (fen % 100 === 0 ? `${fen / 100}.0` : String(fen / 100));

/** What was said with a reward whose sum already stands above the words. */
export const wordsBelowSum = (content: string): string => content.replace(/^🎁 打赏了 ¥[\d.]+\n/, '');

/**
 * What the person says with it, as a comment. Whether it can be posted changes nothing about the reward, and their
 * words are offered again until they stand there or are given up.
 */
export async function sayWithReward(post: Thread, fen: number, message: string): Promise<void> {
  for (;;) {
    const sent = await commentOnPost(post, `🎁 打赏了 ¥${plainYuan(fen)}\n${message}`);
    if (sent?.state === 'unclear') ToastService.show(`留言：${sent.reason}`, { length: 'long' });
    if (sent?.state !== 'refused') return;
    const text = `留言“${message}”未能发出：${sent.reason || '未知原因'}`;
    if (!(await KxDialog.ask({ title: '打赏已成功', text, yes: '重新发送', cancel: '不发了' }))) return;
  }
}
