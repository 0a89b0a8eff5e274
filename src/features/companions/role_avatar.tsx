/*
 * Draws a role's avatar as a circle, with or without a ring, and offers the icon that other
 * picture views of the companions also show when a picture fails.
 */
import { Bot } from 'lucide-react';
import type { AIRole } from '@/domain/models/companion';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { Icon } from '@/kit/widgets/icon';
import styles from './role_avatar.module.css';

/** In the place of a picture that is missing. */
export const NoFace = ({ size }: { size: number }) => (
  <span className={styles.none}>
    <Icon of={Bot} size={size} />
  </span>
);

interface RoleAvatarProps {
  role: AIRole;
  /** In design units, without the ring. */
  size: number;
  ring?: boolean;
}

/**
 * Half the size as radius makes the square a circle: at 80 the radius is 40, and the icon for a
 * failed picture takes 0.55 of the size, 44.
 */
export const RoleAvatar = ({ role, size, ring }: RoleAvatarProps) => (
  <span className={ring ? styles.ring : styles.plain}>
    <KxCachedImage
      path={role.avatar}
      width={size}
      height={size}
      radius={size / 2}
      fadeIn={100}
      errorView={<NoFace size={size * 0.55} />}
    />
  </span>
);
