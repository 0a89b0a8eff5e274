import { Image as ImageIcon, ImageOff, Play } from 'lucide-react';
import { pictureSource } from '@/core/foundation/picture_source';
import type { TicketAttachment } from '@/domain/models/ticket';
import { showImageView } from '@/kit/pictures/image_view';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { LocalVideoStill } from '@/kit/pictures/local_video_still';
import { ToastService } from '@/kit/toast/toast_service';
import { Icon } from '@/kit/widgets/icon';
import styles from './attachment_view.module.css';
import { showTicketVideo } from './tickets/ticket_video_preview';

/** "2KB", "5.5MB"; a part of a kilobyte counts as a whole one. */
function sizeText(bytes: number): string {
  if (bytes < 1) return '0KB';
  return bytes < 1 << 20 ? `${Math.ceil(bytes / 1024)}KB` : `${(bytes / (1 << 20)).toFixed(1)}MB`;
}

/** Where a stored file is loaded from; empty for a file without a path. */
const remoteAddress = (path: string): string => pictureSource(path)?.address ?? '';

function open({ type, path, localFile, name, size }: TicketAttachment): void {
  if (type === 'image') {
    const picture = localFile ?? path;
    if (picture !== '') showImageView([picture], { isHiddenTitle: true, canSave: true });
    return;
  }
  const source = localFile ?? remoteAddress(path);
  if (source === '') ToastService.error('视频文件不可预览');
  // The name under which the service keeps a file tells nobody anything.
  else if (localFile) showTicketVideo({ source, title: name, subtitle: size < 1 ? '视频附件' : sizeText(size) });
  else showTicketVideo({ source, title: '视频附件', subtitle: size < 1 ? '' : sizeText(size) });
}

const placeholder = (
  <span className={styles.placeholder}>
    <Icon of={ImageIcon} size={22} />
  </span>
);
const broken = (
  <span className={`${styles.placeholder} ${styles.broken}`}>
    <Icon of={ImageOff} size={22} />
  </span>
);
const film = (
  <span className={styles.placeholder}>
    <Icon of={Play} size={22} filled />
  </span>
);

function Preview({ attachment: { type, path, localFile, name } }: { attachment: TicketAttachment }) {
  if (type === 'video') return localFile ? <LocalVideoStill path={localFile}>{film}</LocalVideoStill> : film;
  const picture = localFile ?? path;
  if (picture === '') return placeholder;
  return <KxCachedImage path={picture} fit="contain" fadeIn={100} alt={name} errorView={broken} />;
}

/** A picture or a video in a square; a tap shows it large. */
export const AttachmentView = ({ attachment }: { attachment: TicketAttachment }) => (
  <button
    type="button"
    className={styles.tile}
    aria-label={attachment.type === 'image' ? '查看图片' : '播放视频'}
    onClick={() => open(attachment)}
  >
    <Preview attachment={attachment} />
  </button>
);
