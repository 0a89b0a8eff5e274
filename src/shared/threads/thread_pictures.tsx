import type { Thread } from '@/domain/models/community';
import { ownTap } from '../cards/card_frame';
import { KxCachedImage } from '../pictures/kx_cached_image';
import { NineGridView } from '../pictures/nine_grid_view';
import { Mark } from '../widgets/marks';
import { openThreadPictures, picturePath, picturesOf } from './thread_media';
import styles from './thread_pictures.module.css';

interface ThreadPicturesProps {
  thread: Thread;
  /** A single picture says what it is also when it does not move. */
  compact?: boolean;
}

const most = 9;

/** A post's pictures: a single one large, up to nine in a grid. Each opens the gallery of all of them. */
export function ThreadPictures({ thread, compact }: ThreadPicturesProps) {
  const pictures = picturesOf(thread);
  const [only] = pictures;
  if (!only) return null;
  const nameOf = (index: number) => `图片 ${index + 1}，共 ${pictures.length} 张`;
  if (pictures.length === 1) {
    const isGif = only.format === 'gif';
    return (
      <button
        type="button"
        aria-label={nameOf(0)}
        className={`${styles.single} ${compact ? styles.compact : ''} ${ownTap}`}
        onClick={() => openThreadPictures(pictures, 0)}
      >
        <KxCachedImage path={picturePath(only, '_2.f1d')} />
        {(compact || isGif) && (
          <span className={styles.mark}>
            <Mark look="time">{isGif ? 'GIF' : '图文'}</Mark>
          </span>
        )}
      </button>
    );
  }
  return (
    <div className={`${styles.grid} ${ownTap}`}>
      <NineGridView
        count={pictures.length}
        cell={(index) => {
          const picture = pictures[index]!;
          const more = index === most - 1 ? pictures.length - most : 0;
          return (
            <button
              type="button"
              aria-label={nameOf(index)}
              className={styles.cell}
              onClick={() => openThreadPictures(pictures, index)}
            >
              <KxCachedImage path={picturePath(picture, '_3.f1d')} />
              {more > 0 ? (
                <b className={styles.more}>+{more}</b>
              ) : (
                picture.format === 'gif' && (
                  <span className={styles.mark}>
                    <Mark look="time">GIF</Mark>
                  </span>
                )
              )}
            </button>
          );
        }}
      />
    </div>
  );
}
