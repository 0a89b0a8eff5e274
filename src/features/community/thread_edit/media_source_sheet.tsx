/*
 * Asks in a sheet whether media comes from the gallery or the camera. The kind selects a pair of
 * choices from `sources`, and a press closes the sheet with that choice's `source`, which the
 * caller's promise then yields.
 */
import { ArrowRight, Camera, Images, type LucideIcon, SquarePlay, Video } from 'lucide-react';
import { Sheet, showSheet } from '@/kit/dialogs/sheet';
import { Icon } from '@/kit/widgets/icon';
import styles from './media_source_sheet.module.css';

/**
 * For pictures, `EditTools` treats whatever is not 'camera' as the gallery, so a third source
 * would need a branch there.
 */
type MediaSource = 'gallery' | 'camera';

interface SourceChoice {
  /**
   * Also the React key of its button, so it must not occur twice within one list.
   */
  source: MediaSource;
  icon: LucideIcon;
  title: string;
  text: string;
  /**
   * Passed on as `data-hue`, which leaves the actual colour to the style sheet.
   */
  hue: string;
}

/**
 * The keys are shown to people as well: the sheet's title is 选择 followed by the key.
 */
const sources: Record<'图片' | '视频', SourceChoice[]> = {
  图片: [
    { source: 'gallery', icon: Images, title: '从相册选择', text: '选择已有的照片', hue: 'blue' },
    { source: 'camera', icon: Camera, title: '拍照', text: '使用相机拍摄新照片', hue: 'violet' },
  ],
  视频: [
    { source: 'gallery', icon: SquarePlay, title: '从相册选择', text: '选择已有的视频', hue: 'pink' },
    { source: 'camera', icon: Video, title: '拍摄视频', text: '使用相机拍摄新视频', hue: 'orange' },
  ],
};

/** Asks where pictures or a video come from; undefined when the person chose neither. */
export const showMediaSourceSheet = (kind: '图片' | '视频'): Promise<MediaSource | undefined> =>
  showSheet<MediaSource>('media_source', (entry) => (
    <Sheet title={<span className={styles.title}>选择{kind}</span>}>
      <div className={styles.sources}>
        {sources[kind].map(({ source, icon, title, text, hue }) => (
          <button key={source} type="button" onClick={() => entry.close(source)}>
            <span data-hue={hue}>
              <Icon of={icon} size={26} />
            </span>
            <p>
              <b>{title}</b>
              {text}
            </p>
            <Icon of={ArrowRight} size={18} />
          </button>
        ))}
      </div>
    </Sheet>
  )).result;
