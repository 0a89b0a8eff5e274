import { SkeletonLoader } from '@/kit/widgets/skeleton';
import styles from './skeleton.module.css';

const Lines = () => (
  <div className={styles.lines}>
    <SkeletonLoader height={14} />
    <SkeletonLoader width={110} height={10} />
  </div>
);

/** What stands for a large video. */
const LargeCardSoon = () => (
  <div className={styles.large}>
    <SkeletonLoader height={221} radius={14} />
    <Lines />
  </div>
);

/** What stands for two videos side by side. */
export const PairSoon = () => (
  <div className={styles.pair}>
    {[0, 1].map((at) => (
      <div key={at} className={styles.small}>
        <SkeletonLoader height={110.5} radius={10} />
        <Lines />
      </div>
    ))}
  </div>
);

/** What stands for a floor of videos: its heading, a large one and those after it. */
export const FloorSoon = () => (
  <div className={styles.floor}>
    <SkeletonLoader width={96} height={22} />
    <LargeCardSoon />
    <PairSoon />
    <PairSoon />
  </div>
);

const pictures = {
  ranked: { width: 150, height: 100, radius: 10 },
  half: { width: 179.5, height: 108, radius: 10 },
  next: { width: 140, height: 90, radius: 10 },
  person: { width: 48, height: 48, radius: 24 },
  comment: { width: 40, height: 40, radius: 20 },
};

/** What stands for a row with a picture at its left: a film's, or a person's face. */
export const RowSoon = ({ look }: { look: keyof typeof pictures }) => (
  <div className={`${styles.row} ${pictures[look].radius > 10 ? styles.person : ''}`}>
    <SkeletonLoader {...pictures[look]} />
    <Lines />
  </div>
);

/** What stands for a post: a person, a few lines and a picture. */
export const PostSoon = () => (
  <div className={styles.post}>
    <div className={styles.person}>
      <SkeletonLoader width={40} height={40} radius={20} />
      <Lines />
      <SkeletonLoader width={60} height={28} radius={14} />
    </div>
    <SkeletonLoader height={14} />
    <SkeletonLoader width={200} height={14} />
    <i className={styles.picture} />
  </div>
);
