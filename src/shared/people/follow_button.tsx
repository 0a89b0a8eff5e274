import { Check, Plus } from 'lucide-react';
import { useState } from 'react';
import { marks, useMark, viewerMarks } from '@/core/state/viewer_marks';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { useMayFollow } from './use_may_follow';
import { viewerActions } from './viewer_actions';

interface FollowButtonProps {
  userId: number;
  /** What the record says. */
  followed: boolean;
  /** Where following is the first thing to do. */
  filled?: boolean;
  /** Larger, with signs in place of the plus. */
  withIcon?: boolean;
  className?: string;
}

/** Follows a person or stops it; every other button of the same person changes with it. */
export function FollowButton({ userId, followed, filled, withIcon, className }: FollowButtonProps) {
  const mark = marks.followedUser(userId);
  const isFollowed = useMark(mark, followed);
  const [busy, setBusy] = useState(false);
  const mayFollow = useMayFollow(userId);
  if (!mayFollow) return null;
  const change = async () => {
    setBusy(true);
    if (await viewerActions.askToFollow(userId, !isFollowed)) viewerMarks.set(mark, !isFollowed);
    setBusy(false);
  };
  return (
    <Button
      size={withIcon ? 'middle' : 'small'}
      look={isFollowed ? 'plain' : filled ? 'main' : 'line'}
      busy={busy}
      aria-pressed={isFollowed}
      className={className}
      onClick={() => void change()}
    >
      {withIcon && <Icon of={isFollowed ? Check : Plus} size={16} />}
      {isFollowed ? '已关注' : withIcon ? '关注' : '+ 关注'}
    </Button>
  );
}
