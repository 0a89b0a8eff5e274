/*
 * Opens a dialog that counts up to a person's number of likes and adds praise to match. The number
 * picks the praise from a table of thresholds, while an animation loop writes the running count
 * straight into the page element, without a React render per frame.
 */
import { Flame, Heart, type LucideIcon, Star, ThumbsUp, Trophy } from 'lucide-react';
import { type CSSProperties, useLayoutEffect, useRef } from 'react';
import { type Entry, navigator } from '@/core/router/navigator';
import { FormatUtils } from '@/core/utils/format_utils';
import type { User } from '@/domain/models/user';
import { DialogBody } from '@/kit/dialogs/dialog_body';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import styles from './like_dialog.module.css';

/** Tells somebody how many likes their works have received. */
export const LikeDialog = {
  show: (user: User): void =>
    void navigator.open({ kind: 'dialog', name: 'likes', view: (entry) => <LikeCard user={user} entry={entry} /> }),
};

interface Praise {
  /**
   * The smallest number of likes that earns this praise, itself included.
   */
  from: number;
  icon: LucideIcon;
  color: string;
  text: string;
}

/**
 * Must stay sorted from high to low, because the first match wins. The type demands at least one
 * entry, which the fallback in praiseFor relies on.
 */
const praises: readonly [...Praise[], Praise] = [
  { from: 10_000, icon: Star, color: '#b77900', text: '太厉害了！你是超级大咖！' },
  { from: 1000, icon: ThumbsUp, color: '#2476c7', text: '真棒！继续保持哦！' },
  { from: 100, icon: Trophy, color: '#c46200', text: '不错哦！再接再厉！' },
  { from: 0, icon: Flame, color: '#d84315', text: '继续加油，会越来越好的！' },
];

/**
 * For 999 likes, 10,000 and 1000 fail and 100 matches. A number below 0 matches nothing and gets
 * the last entry.
 */
export const praiseFor = (likes: number): Praise => praises.find(({ from }) => likes >= from) ?? praises.at(-1)!;

/**
 * Length of the count in milliseconds, whatever the number of likes.
 */
const countingTime = 1200;

function LikeCard({ user, entry }: { user: User; entry: Entry }) {
  const { like_count: likes } = user.ext_info;
  const { icon, color, text } = praiseFor(likes);
  const sum = useRef<HTMLElement>(null);
  // A layout effect runs before the browser paints, and the direct call to step fills in the first
  // number, so the element is not seen empty.
  useLayoutEffect(() => {
    const began = performance.now();
    let frame = 0;
    const step = () => {
      // Capped at 1 so that a late frame cannot overshoot. With 999 likes, 600 ms give 0.5 and
      // show 499; at 1 the exact total stands there and the loop ends.
      const part = Math.min(1, (performance.now() - began) / countingTime);
      sum.current!.textContent = FormatUtils.formatNum(Math.trunc(likes * part));
      if (part < 1) frame = requestAnimationFrame(step);
    };
    step();
    // Stops the loop on closing; a later frame would find sum.current null.
    return () => cancelAnimationFrame(frame);
  }, [likes]);
  return (
    <section className={styles.card} aria-label="获赞总数">
      <DialogBody className={styles.body}>
        <header>
          <span>
            <Icon of={ThumbsUp} size={40} filled />
          </span>
          <h3>{user.username}</h3>
        </header>
        <p>获赞总数</p>
        <p className={styles.sum}>
          <Icon of={Heart} size={22} filled />
          <b ref={sum} style={{ minWidth: `${FormatUtils.formatNum(likes).length}ch` }} />
        </p>
        <p className={styles.praise} style={{ '--praise': color } as CSSProperties}>
          <Icon of={icon} size={16} />
          {text}
        </p>
      </DialogBody>
      <Button wide onClick={() => entry.close()}>
        太棒了！
      </Button>
    </section>
  );
}
