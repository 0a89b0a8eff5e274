import { UserRound } from 'lucide-react';
import type { CSSProperties } from 'react';
import { Icon } from '@/kit/widgets/icon';
import styles from './community_avatar.module.css';
import { UserAvatar } from './user_avatar';

interface CommunityAvatarProps {
  /** Below 1 there is no such person, as with what the service wrote. */
  userId: number;
  /** A path or an address, where the answer names one. */
  avatar?: string;
  size?: number;
}

/** The round picture of somebody in the community. */
export const CommunityAvatar = ({ userId, avatar = '', size = 36 }: CommunityAvatarProps) =>
  userId < 1 ? (
    <span className={styles.nobody} style={{ '--size': size } as CSSProperties}>
      <Icon of={UserRound} size={size * 0.55} />
    </span>
  ) : (
    <UserAvatar id={userId} address={avatar || undefined} size={size} />
  );
