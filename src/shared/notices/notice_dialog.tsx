/*
 * Opens one announcement as a dialog and reports it as shown once the viewer leaves it by a button
 * or the cross. Each of these goes through leave, which closes the entry, reports the notice and
 * then follows the button's target, if there is one.
 */
import { X } from 'lucide-react';
import { type Entry, navigator } from '@/core/router/navigator';
import { AnnouncementService } from '@/core/services/advertising/announcement_service';
import { Announcement } from '@/domain/models/announcement';
import { Button, IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { openNoticeTarget } from '../advertising/jumps';
import { NoticeBox } from './notice_box';
import styles from './notice_dialog.module.css';
import { NoticeWords } from './notice_words';

/** The back gesture closes a notice too; it then counts as not shown. */
export const openNotice = (notice: Announcement): Entry =>
  navigator.open({
    kind: 'dialog',
    name: 'notice',
    view: (entry) => <NoticeDialog notice={notice} entry={entry} />,
  });

function NoticeDialog({ notice, entry }: { notice: Announcement; entry: Entry }) {
  const leave = (goOn?: () => void) => {
    // Once the entry is closed a further tap does nothing, so the notice is reported and its
    // target opened at most once.
    if (!entry.isOpen) return;
    entry.close();
    // Not awaited, so the jump doesn't have to wait for the report.
    void AnnouncementService.instance.markAsShown(notice);
    goOn?.();
  };
  const { button_jump_type1, button_jump_param1, button_jump_type2, button_jump_param2 } = notice;
  const first = () => leave(() => openNoticeTarget(button_jump_type1, button_jump_param1));
  const second = () => leave(() => openNoticeTarget(button_jump_type2, button_jump_param2));
  // These decide the foot of the dialog: with neither button a plain 我知道了 stands there, which only
  // leaves.
  const [hasFirst, hasSecond] = [Announcement.hasButton1(notice), Announcement.hasButton2(notice)];
  return (
    <div className={styles.notice}>
      <NoticeBox
        title={notice.title || '系统公告'}
        actions={
          <>
            {hasSecond && (
              <Button look="line" className={styles.second} onClick={second}>
                {notice.button_title2}
              </Button>
            )}
            {hasFirst && <Button onClick={first}>{notice.button_title1}</Button>}
            {!hasFirst && !hasSecond && <Button onClick={() => leave()}>我知道了</Button>}
          </>
        }
      >
        <NoticeWords content={notice.content} />
      </NoticeBox>
      <IconButton label="关闭公告" className={styles.close} onClick={() => leave()}>
        <Icon of={X} />
      </IconButton>
    </div>
  );
}
