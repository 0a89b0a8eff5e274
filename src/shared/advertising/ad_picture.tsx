import type { Ad } from '@/domain/models/ad';
import { KxCachedImage } from '../pictures/kx_cached_image';
import { AdMark } from '../widgets/marks';
import styles from './ad_picture.module.css';

interface AdPictureProps {
  ad: Ad;
  /** The name and the description stand on the picture. */
  hasWords?: boolean;
  onTap: () => void;
}

/** An advertisement's picture, as large as what is around it, with the word that says what it is. */
export function AdPicture({ ad, hasWords = false, onTap }: AdPictureProps) {
  const { name, description, display_position } = ad;
  // Without a position the name only says where the advertisement stands.
  const saysName = hasWords && display_position.trim() !== '';
  return (
    <button type="button" className={styles.picture} onClick={onTap}>
      <KxCachedImage path={ad.image_url} alt={saysName ? '' : description || name} />
      {saysName && (
        <span className={styles.words}>
          <b>{name}</b>
          {description !== name && <span>{description}</span>}
        </span>
      )}
      <span className={styles.mark}>
        <AdMark />
      </span>
    </button>
  );
}
