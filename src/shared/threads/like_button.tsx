import { Heart } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { Icon } from '@/kit/widgets/icon';
import styles from './like_button.module.css';

interface LikeButtonProps {
  isLiked: boolean;
  onPress: () => void;
  size?: number;
  /** Beside the heart. */
  children?: ReactNode;
}

/** A heart that bursts when it is tapped, never when it is only drawn. */
export function LikeButton({ isLiked, onPress, size = 19, children }: LikeButtonProps) {
  const [bursts, setBursts] = useState(false);
  return (
    <button
      type="button"
      aria-label="点赞"
      aria-pressed={isLiked}
      className={styles.like}
      onClick={() => {
        setBursts(true);
        onPress();
      }}
    >
      <span className={`${styles.heart} ${bursts && isLiked ? styles.bursts : ''}`}>
        <Icon of={Heart} size={size} filled={isLiked} />
      </span>
      {children}
    </button>
  );
}
