import { Newspaper, Video } from 'lucide-react';
import type { CSSProperties } from 'react';
import { type Entry, navigator } from '@/core/router/navigator';
import { BlocObj } from '@/core/state/bloc_obj';
import { KxDialog } from '@/shared/dialogs/kx_dialog';
import { Sheet, showSheet } from '@/shared/dialogs/sheet';
import { Button } from '@/shared/widgets/button';
import { Icon } from '@/shared/widgets/icon';
import styles from './publish_menu.module.css';

/** From this level on a member may publish posts. */
const levelForPosts = 3;

function publishThread(): void {
  if ((BlocObj.user.currentUser?.vip_level ?? 0) >= levelForPosts) void navigator.push('/thread_edit');
  else
    void KxDialog.showCustomDialog(() => void navigator.push('/my/vip'), {
      text: '需要更高等级VIP才能发布动态',
      yes: '去开通',
    });
}

const kinds = [
  { label: '视频', icon: Video, hue: '#f04142', run: () => void navigator.push('/upload/selectvideo') },
  { label: '动态', icon: Newspaper, hue: '#3d89ff', run: publishThread },
];

const Menu = ({ entry }: { entry: Entry }) => (
  <Sheet title="选择发布类型">
    <div className={styles.kinds}>
      {kinds.map(({ label, icon, hue, run }) => (
        <button
          key={label}
          type="button"
          style={{ '--hue': hue } as CSSProperties}
          onClick={() => {
            if (!entry.isOpen) return;
            entry.close();
            run();
          }}
        >
          <span>
            <Icon of={icon} size={28} />
          </span>
          {label}
        </button>
      ))}
    </div>
    <div className={styles.footer}>
      <Button look="plain" wide onClick={() => entry.close()}>
        取消
      </Button>
    </div>
  </Sheet>
);

export const showPublishMenu = (): void => {
  showSheet('publish', (entry) => <Menu entry={entry} />);
};
