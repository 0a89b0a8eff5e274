/*
 * Provides the pieces that the lottery pages share: marked titles, progress, participants, reviews
 * and the dialog of numbers. They take their person, time and pictures from sample, so the pages
 * tell one consistent story. SampleMark goes into titles and the dialog, to show there that the
 * content is an example.
 */
import { ChevronRight, X } from 'lucide-react';
import type { CSSProperties, ReactNode } from 'react';
import { navigator } from '@/core/router/navigator';
import { showImageView } from '@/kit/pictures/image_view';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { NineGridView } from '@/kit/pictures/nine_grid_view';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { UserAvatar } from '@/shared/people/user_avatar';
import styles from './parts.module.css';
import { sample } from './sample';

/** A longer text on its own card. */
export const Text = ({ children }: { children: ReactNode }) => <p className={styles.text}>{children}</p>;

export const SampleMark = () => <span className={styles.sample}>示例</span>;

/** A page's title with the mark that stays in sight. */
export const SampleTitle = ({ children }: { children: ReactNode }) => (
  <span className={styles.title}>
    {children}
    <SampleMark />
  </span>
);

/**
 * The percentage is written both as text and as the custom property --part for the stylesheet: 42
 * gives "42%". The cast is needed because CSSProperties does not know custom properties.
 */
export const Progress = ({ percent }: { percent: number }) => (
  <div className={styles.progress} style={{ '--part': `${percent}%` } as CSSProperties}>
    {percent}%
  </div>
);

const Person = () => <UserAvatar id={sample.userId} size={32} />;

/** Somebody who takes part; a tap shows their numbers. */
export const Participant = () => (
  <button type="button" className={styles.joined} onClick={showNumbers}>
    <Person />
    <span>
      <span>
        {sample.person} 参与了 <b>88</b>次
      </span>
      <small>{sample.time}</small>
    </span>
    <Icon of={ChevronRight} size={16} />
  </button>
);

/**
 * The values 0 to 49 serve only as keys; each line shows the same number.
 */
const numbers = Array.from({ length: 50 }, (_, at) => at);

function showNumbers(): void {
  // The view's close button uses dialog, which is assigned by the time anyone can tap it. Turning
  // the view into something that reads dialog while drawing could reach it too early.
  const dialog = navigator.open({
    kind: 'dialog',
    name: 'lottery_numbers',
    view: () => (
      <section className={styles.numbers}>
        <header>
          <h2>
            {sample.person} - 第123期号码
            <SampleMark />
          </h2>
          <IconButton label="关闭" onClick={() => dialog.close()}>
            <Icon of={X} />
          </IconButton>
        </header>
        <ul>
          {numbers.map((at) => (
            <li key={at}>100000345</li>
          ))}
        </ul>
        <footer>共参与88次</footer>
      </section>
    ),
  });
}

/**
 * The order matters: LotteryReviewItem colours places 1 and 2 red, the count and the lucky number.
 * A row put in front would move the colour to the wrong lines.
 */
const facts = [
  ['获得商品：', '头戴式耳机，白色'],
  ['本次参与：', '2次'],
  ['幸运码：', '10000654'],
  ['揭晓时间：', '2022-11-12 12:34:56'],
] as const;

/** What a winner would write. */
export function LotteryReviewItem() {
  // Read while drawing, because sample.picture is a getter that asks the settings each time;
  // reading it at module level would need the settings at import. The six equal entries let the
  // image view open at the tapped index, and the alt text counts from 1.
  const pictures = Array.from({ length: 6 }, () => sample.picture);
  return (
    <article className={styles.review}>
      <header>
        <Person />
        <div>
          <b>{sample.person}</b>
          <small>{sample.time}</small>
        </div>
      </header>
      <dl>
        {facts.map(([name, value], place) => (
          <div key={name}>
            <dt>{name}</dt>
            <dd className={place === 1 || place === 2 ? styles.red : ''}>{value}</dd>
          </div>
        ))}
      </dl>
      <p>示例晒单：中奖的人会在这里写下收到奖品后的感受，并配上照片。</p>
      <NineGridView
        count={pictures.length}
        cell={(index) => (
          <button type="button" className={styles.cell} onClick={() => showImageView(pictures, { index })}>
            <KxCachedImage path={sample.picture} radius={8} alt={`图片 ${index + 1}`} />
          </button>
        )}
      />
    </article>
  );
}
