import { Check, Plus } from 'lucide-react';
import { useState } from 'react';
import { useMark, viewerMarks } from '@/core/state/viewer_marks';
import { viewerActions } from '../viewer/viewer_actions';
import { Button } from '../widgets/button';
import { Icon } from '../widgets/icon';

interface FollowButtonProps {
  userId: number;
  /** What the record says. */
  followed: boolean;
  /** Asks the service; true when it agreed. Whoever asks also tells the person of a refusal. */
  send?: (follow: boolean) => Promise<boolean>;
  /** Where following is the first thing to do. */
  filled?: boolean;
  /** Over pictures and on cards with little room, without the plus. */
  plain?: boolean;
  /** Larger, with signs in place of the plus. */
  withIcon?: boolean;
  className?: string;
}

/** Follows a person or stops it; every other button of the same person changes with it. */
export function FollowButton({
  userId,
  followed,
  send = (follow) => viewerActions.askToFollow(userId, follow),
  filled,
  plain,
  withIcon,
  className,
}: FollowButtonProps) {
  const mark = `followed user ${userId}` as const;
  const isFollowed = useMark(mark, followed);
  const [busy, setBusy] = useState(false);
  const change = async () => {
    setBusy(true);
    if (await send(!isFollowed).catch(() => false)) viewerMarks.set(mark, !isFollowed);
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
      {withIcon && !busy && <Icon of={isFollowed ? Check : Plus} size={16} />}
      {isFollowed ? '已关注' : plain || withIcon ? '关注' : '+ 关注'}
    </Button>
  );
}
