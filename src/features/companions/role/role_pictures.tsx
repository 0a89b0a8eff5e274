/*
 * Shows a companion's pictures in a carousel, with a row of dots below when there is more than
 * one. The carousel reports its place, which is kept here to mark the right dot. Each frame draws
 * its picture twice, blurred behind and whole in front, and learns the proportions from the front
 * one when it loads.
 */
import { type CSSProperties, useState } from 'react';
import type { AIRole } from '@/domain/models/companion';
import { showImageView } from '@/kit/pictures/image_view';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { Carousel } from '@/kit/sliding/carousel';
import { NoFace } from '../role_avatar';
import styles from './role_pictures.module.css';

/** The pictures of a companion, which take turns; a tap shows them large. */
export function RolePictures({ role: { avatar, detail_images } }: { role: AIRole }) {
  const [at, setAt] = useState(0);
  // The avatar stands in only for an empty list. It is trimmed so that one of mere blanks becomes
  // '' and falls to the filter below, which ends in NoFace.
  const given = detail_images.length > 0 ? detail_images : [avatar.trim()];
  // Filtered once, before anything is drawn, so that the carousel, the dots and the index given to
  // the large view count the same list: ['a', '', 'b'] has the places 0 and 1.
  const pictures = given.filter((path) => path !== '');
  if (pictures.length === 0) return <NoFace size={80} />;
  return (
    <>
      <Carousel
        items={pictures.map((path, place) => ({ path, place }))}
        keyOf={({ path, place }) => `${place} ${path}`}
        interval={3000}
        speed={420}
        dots="none"
        onChange={setAt}
        className={styles.pictures}
      >
        {({ path }, index) => (
          <Frame path={path} onOpen={() => showImageView(pictures, { index, isHiddenTitle: pictures.length === 1 })} />
        )}
      </Carousel>
      {pictures.length > 1 && (
        <div className={styles.dots} aria-hidden>
          {pictures.map((path, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a role may have the same picture twice.
            <i key={`${place} ${path}`} className={place === at ? styles.here : ''} />
          ))}
        </div>
      )}
    </>
  );
}

/** The whole picture before itself, blurred. */
function Frame({ path, onOpen }: { path: string; onOpen: () => void }) {
  // Width over height. Until the picture has loaded, 3 to 4 is assumed; one of 1200 by 800 then
  // sets 1.5.
  const [ratio, setRatio] = useState(0.75);
  return (
    <button type="button" className={styles.frame} aria-label="查看图片" onClick={onOpen}>
      <span className={styles.blur}>
        <KxCachedImage path={path} fadeIn={100} errorView={<NoFace size={80} />} />
      </span>
      <span className={styles.room}>
        <span className={styles.whole} style={{ '--ratio': ratio } as CSSProperties}>
          <KxCachedImage
            path={path}
            fadeIn={100}
            errorView={<NoFace size={80} />}
            onLoad={({ naturalWidth, naturalHeight }) => setRatio(naturalWidth / naturalHeight)}
          />
        </span>
      </span>
    </button>
  );
}
