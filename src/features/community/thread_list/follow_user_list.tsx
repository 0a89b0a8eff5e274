/*
 * Draws the strip of followed people that stands above the follow board, and the placeholder shown
 * while it loads. Neither holds any state: the users come in as a prop, and a tap either opens
 * that person or goes on to the full list. With no users the strip would still show its heading
 * and the last button, so the caller decides whether it appears at all.
 */
import { UsersRound } from 'lucide-react';
import { navigator } from '@/core/router/navigator';
import type { User } from '@/domain/models/user';
import { Strip } from '@/kit/sliding/strip';
import { Icon } from '@/kit/widgets/icon';
import { Card } from '@/kit/widgets/rows';
import { Skeleton, SkeletonLoader } from '@/kit/widgets/skeleton';
import { CommunityAvatar } from '@/shared/people/community_avatar';
import { openPerson } from '@/shared/people/open_person';
import styles from './follow_user_list.module.css';

/**
 * The radius of 28 is half of 56, which makes each placeholder a circle. The five numbers serve
 * only as keys.
 */
export const FollowUserListSoon = () => (
  <Card className={styles.card}>
    <Skeleton className={styles.soon}>
      <SkeletonLoader width={48} height={22} />
      <div>
        {[0, 1, 2, 3, 4].map((at) => (
          <SkeletonLoader key={at} width={56} height={56} radius={28} />
        ))}
      </div>
    </Skeleton>
  </Card>
);

/** Whom the viewer follows, with the way to the whole list at the end. */
export const FollowUserList = ({ users }: { users: readonly User[] }) => (
  <Card className={styles.card}>
    <h2>已关注</h2>
    <Strip>
      {users.map((user) => (
        <button key={user.id} type="button" onClick={() => openPerson({ user })}>
          <span className={styles.face}>
            <CommunityAvatar userId={user.id} size={48} />
          </span>
          <span className={styles.name}>{user.username}</span>
        </button>
      ))}
      <button type="button" onClick={() => void navigator.push('/user/follow')}>
        <span className={`${styles.face} ${styles.all}`}>
          <Icon of={UsersRound} size={24} />
        </span>
        <span className={styles.name}>全部关注</span>
      </button>
    </Strip>
  </Card>
);
