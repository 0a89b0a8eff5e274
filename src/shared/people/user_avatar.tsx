import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { ProfilePrivilegeHelper } from './profile_privilege_helper';
import styles from './user_avatar.module.css';

const sizes = { small: 24, medium: 36, large: 48, extraLarge: 64 };

interface UserAvatarProps {
  /** Where the picture is, also a file of the phone; a built-in one is shown without, or when it cannot be had. */
  address?: string;
  /** Chooses the built-in picture, always the same for the same person. */
  fallbackKey: string | number;
  /** A kind, or any size in design units. */
  size?: keyof typeof sizes | number;
  alt?: string;
  eager?: boolean;
  className?: string;
}

/** A person's round picture. */
export function UserAvatar({ address, fallbackKey, size = 'medium', alt = '', eager, className }: UserAvatarProps) {
  const across = typeof size === 'number' ? size : sizes[size];
  const builtIn = (
    <img
      className={styles.builtIn}
      src={`/${ProfilePrivilegeHelper.systemAvatarAsset(ProfilePrivilegeHelper.fallbackSystemAvatarIndex(fallbackKey))}`}
      alt={alt}
      decoding="async"
    />
  );
  return (
    <KxCachedImage
      path={address ?? ''}
      cache="avatar"
      className={`${styles.avatar} ${className ?? ''}`}
      width={across}
      height={across}
      fadeIn={100}
      eager={eager}
      alt={alt}
      errorView={builtIn}
    />
  );
}
