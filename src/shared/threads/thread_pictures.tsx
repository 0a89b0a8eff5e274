/*
 * Draws the pictures of a post as buttons that open the gallery at the one tapped. `picturesOf`
 * has already left out films, and its list is used for the layout, the labels and the gallery
 * alike, so an index means the same picture in all three. The single picture and the grid load
 * different sizes, and `openThreadPictures` picks its small previews by the same rule, so the
 * endings here and there must change together.
 */
import type { Thread } from '@/domain/models/community';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { NineGridView } from '@/kit/pictures/nine_grid_view';
import { Mark } from '@/kit/widgets/marks';
import { ownTap } from '../cards/card_frame';
import { openThreadPictures, picturePath, picturesOf } from './thread_media';
import styles from './thread_pictures.module.css';

interface ThreadPicturesProps {
  thread: Thread;
  /** Cards of lists are `compact` or not; `page` is the post's own. */
  look?: 'card' | 'compact' | 'page';
}

/** On a single picture; a card only says of moving ones that they do. */
const captions = {
  // `false` for a still picture means that no mark is drawn at all. The other two looks always
  // give a text.
  card: (isGif: boolean) => isGif && 'GIF',
  compact: (isGif: boolean) => (isGif ? 'GIF' : '图文'),
  page: (isGif: boolean) => `${isGif ? 'GIF · ' : ''}点击查看大图`,
};

/**
 * The number of cells after which the rest is only counted.
 */
const most = 9;

/** A post's pictures: a single one large, up to nine in a grid. Each opens the gallery of all of them. */
export function ThreadPictures({ thread, look = 'card' }: ThreadPicturesProps) {
  const pictures = picturesOf(thread);
  const [only] = pictures;
  // Also the way out for a post whose media are all films.
  if (!only) return null;
  // Counts from 1 for the listener, and names the full number even when the grid shows fewer.
  const nameOf = (index: number) => `图片 ${index + 1}，共 ${pictures.length} 张`;
  if (pictures.length === 1) {
    // `only.format` decides between the moving and the still caption; `look` decides how much is
    // said.
    const caption = captions[look](only.format === 'gif');
    return (
      <button
        type="button"
        aria-label={nameOf(0)}
        className={`${styles.single} ${styles[look] ?? ''} ${ownTap}`}
        onClick={() => openThreadPictures(pictures, 0)}
      >
        <KxCachedImage path={picturePath(only, '_2.f1d')} />
        {caption && (
          <span className={styles.mark}>
            <Mark look="time">{caption}</Mark>
          </span>
        )}
      </button>
    );
  }
  return (
    <div className={`${styles.grid} ${ownTap}`}>
      <NineGridView
        count={pictures.length}
        spacing={look === 'page' ? 8 : undefined}
        cell={(index) => {
          // The grid asks by index below `pictures.length`, which is why the entry is taken to
          // exist.
          const picture = pictures[index]!;
          // Only the ninth cell can carry a remainder: of 12 pictures it shows "+3", of exactly 9
          // it gives 0 and the cell looks like the others. The "+3" takes the place of a GIF mark,
          // and a tap there opens the ninth picture, from which the gallery holds the rest.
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
