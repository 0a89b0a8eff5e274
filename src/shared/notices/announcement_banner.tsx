/*
 * Runs the announcements of one type through a strip as a single line of text and opens them on
 * tap. The effect waits for the service, which fetches only when it has no data yet, and then puts
 * the notices of this type into state, from which the line is built. A tap on a lone notice goes
 * straight to its dialog. Where there are several, a sheet lists them first, and each row closes
 * the sheet and opens that same dialog.
 */
import { ChevronRight, type LucideIcon, X } from 'lucide-react';
import { useEffect, useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { AnnouncementService } from '@/core/services/advertising/announcement_service';
import type { Announcement } from '@/domain/models/announcement';
import { Sheet, showSheet } from '@/kit/dialogs/sheet';
import { MarqueeText } from '@/kit/sliding/marquee_text';
import { Button, IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import styles from './announcement_banner.module.css';
import { NoticeBox } from './notice_box';

interface AnnouncementBannerProps {
  /** Such as 4 in the community and 8 on the top-up page. */
  announcementType: number;
  /** In design units. */
  height: number;
  /** Colours as CSS writes them. */
  backgroundColor: string;
  textColor: string;
  icon: LucideIcon;
  iconColor: string;
  /** Beside the icon, on a red chip; also the title of notices that have none. */
  label?: string;
  /** Over all of them, where there are several. */
  listTitle?: string;
  /** Passes through when there is no notice. */
  defaultText?: string;
  /** Keeps the strip also when its default text is empty. */
  showWhenEmpty?: boolean;
}

const between = ' '.repeat(10);
/**
 * An untitled notice runs by its content. One with neither gives '' and is left out of the line,
 * though it still counts as a notice for the tap.
 */
const lineOf = ({ title, content }: Announcement): string => title || content;

const { instance: service } = AnnouncementService;

/** The notices of one kind pass through a strip; a tap shows them whole. */
export function AnnouncementBanner({
  announcementType,
  height,
  backgroundColor,
  textColor,
  icon,
  iconColor,
  label,
  listTitle = '全部公告',
  defaultText,
  showWhenEmpty = false,
}: AnnouncementBannerProps) {
  // Undefined until the service has answered; an empty array means that it has no notices of this
  // type. Only then can the default text come in.
  const [notices, setNotices] = useState<readonly Announcement[]>();
  useEffect(() => {
    // Turns false on unmount and when the type changes, so a late answer for the old type can't
    // replace the notices of the new one.
    let isThere = true;
    void (service.hasData ? Promise.resolve() : service.fetchAnnouncements()).then(() => {
      if (isThere) setNotices(service.getStripAnnouncements(announcementType));
    });
    return () => {
      isThere = false;
    };
  }, [announcementType]);

  if (!notices) return null;
  // Titles 'A' and '' with content 'B' in the second give 'A', ten spaces and 'B'. Without any
  // words the default text takes over.
  const text = notices.map(lineOf).filter(Boolean).join(between) || defaultText || '';
  // An empty strip needs both props: showWhenEmpty with defaultText '' keeps it, showWhenEmpty
  // without a defaultText doesn't.
  if (text === '' && !(showWhenEmpty && defaultText !== undefined)) return null;
  return (
    <button
      type="button"
      className={styles.strip}
      style={{ height: `calc(${height} * var(--dp))`, background: backgroundColor, color: textColor }}
      disabled={notices.length === 0}
      onClick={() => (notices.length === 1 ? showNotice(notices[0]!, label) : showList(notices, listTitle, label))}
    >
      <span className={label && styles.label} style={{ color: iconColor }}>
        <Icon of={icon} size={label ? 12 : 16} />
        {label}
      </span>
      <MarqueeText speed={40} className={styles.line}>
        {text}
      </MarqueeText>
    </button>
  );
}

function showList(notices: readonly Announcement[], listTitle: string, label: string | undefined): void {
  showSheet('notices', (entry) => (
    <Sheet title={listTitle}>
      <IconButton label="关闭" className={styles.close} onClick={() => entry.close()}>
        <Icon of={X} />
      </IconButton>
      <ul className={styles.list}>
        {notices.map((notice) => (
          <li key={notice.id}>
            <button
              type="button"
              onClick={() => {
                // The list goes first, so that closing the notice doesn't lead back to it.
                entry.close();
                showNotice(notice, label);
              }}
            >
              <span>{lineOf(notice)}</span>
              <Icon of={ChevronRight} size={16} />
            </button>
          </li>
        ))}
      </ul>
    </Sheet>
  ));
}

function showNotice({ title, content }: Announcement, otherwise = '公告'): void {
  navigator.open({
    kind: 'dialog',
    name: 'notice',
    view: (entry) => (
      <NoticeBox title={title || otherwise} actions={<Button onClick={() => entry.close()}>我知道了</Button>}>
        <p className={styles.words}>{content}</p>
      </NoticeBox>
    ),
  });
}
