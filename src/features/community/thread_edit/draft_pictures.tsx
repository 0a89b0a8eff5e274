/*
 * Shows the draft's pictures, each with a button to view it and one to remove it, and a button for
 * more while there is room. What is drawn comes from the form's state, and changes go back through
 * the form's methods.
 */
import { ImagePlus, X } from 'lucide-react';
import { useRef } from 'react';
import { useStore } from '@/core/state/use_store';
import { useGlide } from '@/kit/animation/use_glide';
import { showImageView } from '@/kit/pictures/image_view';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { Icon } from '@/kit/widgets/icon';
import styles from './draft_pictures.module.css';
import { mostPictures, type ThreadEditController } from './thread_edit_controller';

/** The pictures of the post, and a place for the next one. */
export function DraftPictures({ form }: { form: ThreadEditController }) {
  const pictures = useStore(form, (state) => state.pictures);
  const place = useRef<HTMLDivElement>(null);
  useGlide(place);
  // Stands after the hooks, which React needs in the same order on each render. Without pictures
  // the adding button is gone too, so the first one has to come in by another way.
  if (pictures.length === 0) return null;
  // The viewer gets the whole list and the place of the pressed picture, not just that one file.
  const open = (index: number) =>
    showImageView(
      pictures.map((file) => ({ file })),
      { index, isHiddenClose: true },
    );
  return (
    <div ref={place} className={styles.pictures}>
      {pictures.map((file, index) => (
        <div key={file}>
          <button type="button" className={styles.picture} aria-label="查看图片" onClick={() => open(index)}>
            <KxCachedImage path={file} />
          </button>
          <button type="button" className={styles.remove} aria-label="移除" onClick={() => form.removePicture(index)}>
            <Icon of={X} size={12} />
          </button>
        </div>
      ))}
      {pictures.length < mostPictures && (
        <button type="button" className={styles.add} onClick={() => void form.selectImages()}>
          <Icon of={ImagePlus} size={26} />
          添加图片
        </button>
      )}
    </div>
  );
}
