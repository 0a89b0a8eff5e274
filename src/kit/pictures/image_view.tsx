import { Download, ImageOff, X } from 'lucide-react';
import { type CSSProperties, useLayoutEffect, useRef, useState } from 'react';
import { useEntry } from '@/core/router/page';
import { fileAddress } from '@/platform/contract/files';
import { IconButton } from '../widgets/button';
import { Icon } from '../widgets/icon';
import { Spinner } from '../widgets/spinner';
import { pushFadeRoute } from './fade_route';
import { GallerySlider } from './gallery_slider';
import styles from './image_view.module.css';
import { KxCachedImage } from './kx_cached_image';
import { savePicture } from './save_picture';

/** The address or resource path of a picture, also with a `small` one that stands there until it has come; or a file of the phone. */
type GalleryPicture = string | { path: string; small: string } | { file: string };

interface ImageViewProps {
  items: readonly GalleryPicture[];
  index?: number;
  /** Without the button, a tap, a pull down or the back gesture closes it. */
  isHiddenClose?: boolean;
  isHiddenTitle?: boolean;
  /** Offers to put the picture into the phone's gallery. */
  canSave?: boolean;
}

/** Opens the pictures over the page. */
export const showImageView = (items: readonly GalleryPicture[], options: Omit<ImageViewProps, 'items'> = {}): void => {
  if (items.length > 0)
    pushFadeRoute('image_view', () => <ImageView items={items} {...options} />, { seeThrough: true });
};

const pathOf = (item: GalleryPicture) => (typeof item === 'string' ? item : 'file' in item ? item.file : item.path);

/** Pictures over the whole screen: swiped, pinched, tapped twice to come closer, pulled down to leave. */
function ImageView({ items, index = 0, isHiddenClose, isHiddenTitle, canSave }: ImageViewProps) {
  const entry = useEntry();
  const view = useRef<HTMLElement>(null);
  const frame = useRef<HTMLDivElement>(null);
  const gallery = useRef<GallerySlider>(undefined);
  const [first] = useState(Math.min(Math.max(index, 0), items.length - 1));
  const [at, setAt] = useState(first);

  useLayoutEffect(() => {
    const formerIcons = entry.barIcons.value;
    entry.barIcons.value = 'light';
    const slider = new GallerySlider(frame.current!, { first, onChange: setAt, onLeave: () => entry.close() });
    gallery.current = slider;
    // Its keys work from the first moment.
    view.current!.focus({ preventScroll: true });
    return () => {
      slider.end();
      entry.barIcons.value = formerIcons;
    };
  }, [entry, first]);

  return (
    <section
      ref={view}
      className={styles.view}
      tabIndex={-1}
      data-theme="dark"
      aria-label="图片"
      onKeyDown={({ key }) => gallery.current?.press(key)}
    >
      <div ref={frame} className={styles.frame}>
        <div className={styles.row}>
          {items.map((item, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a gallery may show the same picture twice, and never moves one.
            <div key={place} className={styles.slide} inert={place !== at}>
              <div className={styles.ground}>
                <GallerySlide item={item} name={`第 ${place + 1} 张，共 ${items.length} 张`} />
              </div>
            </div>
          ))}
        </div>
      </div>
      {!isHiddenTitle && (
        <p className={styles.title} aria-live="polite">
          {at + 1}/{items.length}
        </p>
      )}
      {!isHiddenClose && (
        <IconButton label="关闭" className={styles.close} onClick={() => entry.close()}>
          <Icon of={X} size={24} />
        </IconButton>
      )}
      {canSave && (
        <button type="button" className={styles.save} onClick={() => void savePicture(pathOf(items[at]!))}>
          <Icon of={Download} size={16} />
          保存相册
        </button>
      )}
    </section>
  );
}

function GallerySlide({ item, name }: { item: GalleryPicture; name: string }) {
  const [ratio, setRatio] = useState<number>();
  const measure = ({ naturalWidth, naturalHeight }: HTMLImageElement) => setRatio(naturalWidth / naturalHeight);
  const missing = (
    <span className={styles.missing}>
      <Icon of={ImageOff} size={36} />
      图片加载失败
    </span>
  );
  return (
    <>
      {!ratio && (
        <span className={styles.waiting}>
          <Spinner size={30} />
        </span>
      )}
      <span className={`swiper-zoom-target ${styles.picture}`} style={{ '--ratio': ratio } as CSSProperties}>
        {typeof item === 'object' && 'small' in item && (
          <KxCachedImage path={item.small} fit="contain" onLoad={measure} errorView={<span />} />
        )}
        {typeof item === 'object' && 'file' in item ? (
          <img src={fileAddress(item.file)} alt={name} onLoad={(event) => measure(event.currentTarget)} />
        ) : (
          <KxCachedImage
            path={pathOf(item)}
            fit="contain"
            alt={name}
            onLoad={measure}
            // The small one stays when there is no other.
            errorView={ratio ? <span /> : missing}
          />
        )}
      </span>
    </>
  );
}
