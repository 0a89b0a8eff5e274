import type { Ad } from '@/domain/models/ad';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { AdMark } from '@/kit/widgets/marks';
import styles from './ad_picture.module.css';

interface AdPictureProps {
  ad: Ad;
  onTap: () => void;
}

/** An advertisement's picture, as large as what is around it, with the word that says what it is. */
export const AdPicture = ({ ad, onTap }: AdPictureProps) => (
  <button type="button" className={styles.picture} onClick={onTap}>
    <KxCachedImage path={ad.image_url} alt={ad.description || ad.name} />
    <span className={styles.mark}>
      <AdMark />
    </span>
  </button>
);
