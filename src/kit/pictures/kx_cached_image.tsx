import { ImageOff } from 'lucide-react';
import { type CSSProperties, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { PictureLoader } from '@/core/foundation/picture_loader';
import { pictureSource } from '@/core/foundation/picture_source';
import type { PictureCache, PictureSource } from '@/platform/contract/pictures';
import { Icon } from '../widgets/icon';
import styles from './kx_cached_image.module.css';
import { LazyPicture } from './lazy_picture';

/** What stands in a picture's place while it is on its way; a plain block without. */
export type KxImageLoadingPlaceholderType = 'gameIcon' | 'largePoster' | 'smallPoster';

interface PictureLook {
  fit?: 'cover' | 'contain';
  /** Milliseconds. */
  fadeIn?: number;
  placeholder?: KxImageLoadingPlaceholderType;
  /** What to show when there is no picture to be had. */
  errorView?: ReactNode;
  /** What a screen reader says; a picture without it is an ornament. */
  alt?: string;
  className?: string;
  /** In design units, like the corners; the picture fills what is around it without. */
  width?: number;
  height?: number;
  radius?: number;
  /** Loads before it comes near the screen, such as on the next page of a pager. */
  eager?: boolean;
  onLoad?: (picture: HTMLImageElement) => void;
}

interface KxCachedImageProps extends PictureLook {
  /** A whole address, a path below the resource host, or a file of the phone. */
  path: string;
  cache?: PictureCache;
}

/** A picture from the network, decrypted and kept, or from the phone. Its place has the final size from the start. */
export function KxCachedImage({ path, cache, ...look }: KxCachedImageProps) {
  const source = pictureSource(path, cache);
  return <CachedPicture key={source?.address} source={source} {...look} />;
}

/** Fetches a picture into the cache, so that it is there when it is shown; fails when it cannot be had. */
KxCachedImage.warmDisplayCache = async (path: string): Promise<void> => {
  const source = pictureSource(path);
  if (source) await PictureLoader.load(source);
};
KxCachedImage.clearCacheContains = PictureLoader.forget;
KxCachedImage.handleMemoryPressure = PictureLoader.releaseMemory;

const length = (units: number | undefined) => (units === undefined ? undefined : `calc(${units} * var(--dp))`);

function CachedPicture({ source, ...look }: PictureLook & { source: PictureSource | undefined }) {
  const { fit = 'cover', fadeIn, placeholder, errorView, alt = '', className = '', width, height, radius } = look;
  const box = useRef<HTMLSpanElement>(null);
  const img = useRef<HTMLImageElement>(null);
  const [failed, setFailed] = useState(!source || PictureLoader.isMissing(source));
  // A picture keeps its source: another one is drawn under another key.
  const [first] = useState({ source, address: source && PictureLoader.known(source), eager: look.eager });
  const onLoad = useRef(look.onLoad);
  onLoad.current = look.onLoad;

  useLayoutEffect(() => {
    if (!first.source) return;
    const picture = new LazyPicture(first.source, {
      box: box.current!,
      img: img.current!,
      eager: first.eager,
      onShown: (shown) => onLoad.current?.(shown),
      onFailed: setFailed,
    });
    return () => picture.end();
  }, [first]);

  const sizes: CSSProperties & Record<`--${string}`, string | undefined> = {
    width: length(width),
    height: length(height),
    borderRadius: length(radius),
    '--fade-in': fadeIn === undefined ? undefined : `${fadeIn}ms`,
  };
  return (
    <span ref={box} className={`${styles.box} ${className}`} style={sizes}>
      {placeholder && !failed && <i className={`${styles.waiting} ${styles[placeholder]}`} />}
      <img
        ref={img}
        src={first.address}
        alt={failed ? '' : alt}
        decoding="async"
        draggable={false}
        className={`${styles.picture} ${styles[fit]}`}
      />
      {failed &&
        (errorView ?? (
          <span className={styles.missing} role="img" aria-label={alt} aria-hidden={alt === ''}>
            <Icon of={ImageOff} />
          </span>
        ))}
    </span>
  );
}
