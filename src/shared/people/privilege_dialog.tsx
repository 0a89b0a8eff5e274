/*
 * Shows a card that explains a member privilege and can lead to the membership page. The caller
 * waits on the entry's result, which comes whether the card was dismissed or its button pressed.
 */
import { BadgeCheck } from 'lucide-react';
import { type Entry, navigator } from '@/core/router/navigator';
import { DialogBody } from '@/kit/dialogs/dialog_body';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import styles from './privilege_dialog.module.css';

const PrivilegeCard = ({ entry }: { entry: Entry }) => (
  <div className={styles.card}>
    <DialogBody className={styles.body}>
      <span className={styles.badge}>
        <Icon of={BadgeCheck} size={26} />
      </span>
      <h3>尊享权益提示</h3>
      <p>上传头像、选择系统头像与修改昵称为最高等级会员专属特权，开通后且会员有效期内可使用。</p>
    </DialogBody>
    <Button
      wide
      onClick={() => {
        // A second press during closing would otherwise open the membership page twice. The card
        // closes before the push, so it doesn't stay open under the new page.
        if (!entry.isOpen) return;
        entry.close();
        void navigator.push('/my/vip');
      }}
    >
      立即去开通
    </Button>
  </div>
);

/** Tells whoever may not change name and avatar what it takes; resolves when the dialog has closed. */
export async function showPrivilegeDialog(): Promise<void> {
  const view = (entry: Entry) => <PrivilegeCard entry={entry} />;
  await navigator.open({ kind: 'dialog', name: 'privilege', closesBeside: true, view }).result;
}
