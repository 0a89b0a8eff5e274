import { Film } from 'lucide-react';
import type { CSSProperties, ReactNode } from 'react';
import { AiDrama, type AiDramaBadge, aiDramaBadges } from '@/domain/models/ai_drama/drama';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { Icon } from '@/kit/widgets/icon';
import styles from './drama_poster.module.css';

interface AiDramaPosterProps {
  drama: AiDrama;
  className?: string;
  /** Over the picture. */
  children?: ReactNode;
}

/** A drama's upright cover with its price mark; it fills the width it is given. */
export const AiDramaPoster = ({ drama, className = '', children }: AiDramaPosterProps) => (
  <div className={`${styles.poster} ${className}`}>
    <KxCachedImage
      path={drama.cover}
      placeholder="smallPoster"
      errorView={
        <span className={styles.missing}>
          <Icon of={Film} size={24} />
        </span>
      }
    />
    {children}
    {AiDrama.isPaid(drama) && (
      <span className={styles.paid} data-testid={`ai_drama_paid_${drama.id}`}>
        付费
      </span>
    )}
  </div>
);

/** A strip of marks in the poster's upper left corner. */
export const DramaBadges = ({ badges }: { badges: readonly AiDramaBadge[] }) =>
  badges.length > 0 ? (
    <span className={styles.badges} style={{ '--count': badges.length } as CSSProperties}>
      {badges.map((badge) => (
        <span key={badge} className={styles[badge]}>
          {aiDramaBadges[badge]}
        </span>
      ))}
    </span>
  ) : null;
