/*
 * Opens a sheet that asks what to publish, a video or a post, and starts the chosen path. The
 * sheet's own entry is handed to the menu, which closes it on a choice or on cancel.
 */
import { Newspaper, Video } from 'lucide-react';
import type { CSSProperties } from 'react';
import { Errand } from '@/core/router/errand';
import { type Entry, navigator } from '@/core/router/navigator';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { Sheet, showSheet } from '@/kit/dialogs/sheet';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { writeThread } from '@/shared/threads/publishing';
import styles from './publish_menu.module.css';

const kinds = [
  { label: '视频', icon: Video, hue: '#f04142', run: () => void navigator.push('/upload/selectvideo') },
  {
    label: '动态',
    icon: Newspaper,
    hue: '#3d89ff',
    // Runs under a loading dialog, unlike the video choice, which goes straight to its page.
    run: () => void runWithLoading('加载中...', () => writeThread(new Errand())),
  },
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
            // A further tap on a sheet that is already closed ends here, so one menu cannot start
            // two tasks.
            if (!entry.isOpen) return;
            // Closed before the task runs, so that what the task opens does not land on top of the
            // menu.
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
    <footer>
      <Button look="plain" wide onClick={() => entry.close()}>
        取消
      </Button>
    </footer>
  </Sheet>
);

export const showPublishMenu = (): void => {
  showSheet('publish', (entry) => <Menu entry={entry} />);
};
