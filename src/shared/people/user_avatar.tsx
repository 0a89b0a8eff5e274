import { fallbackSystemAvatarIndex, systemAvatarAsset } from '@/core/foundation/built_in_avatars';
import { avatarAddress } from '@/core/foundation/picture_source';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import styles from './user_avatar.module.css';

const sizes = { small: 24, medium: 36, large: 48, extraLarge: 64 };

interface UserAvatarProps {
  /** Whose it is. Who has none that can be had, or is nobody, gets a built-in one, always the same. */
  id: number;
  /** Where an answer says that the picture is; also a file of the phone. */
  address?: string;
  /** A kind, or any size in design units. */
  size?: keyof typeof sizes | number;
  alt?: string;
  eager?: boolean;
  className?: string;
}

/** A person's round picture. */
export function UserAvatar({
  id,
  address = id > 0 ? avatarAddress(id) : '',
  size = 'medium',
  alt = '',
  eager,
  className,
}: UserAvatarProps) {
  const across = typeof size === 'number' ? size : sizes[size];
  const builtIn = <img src={`/${systemAvatarAsset(fallbackSystemAvatarIndex(id))}`} alt={alt} decoding="async" />;
  return (
    <KxCachedImage
      path={address}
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
