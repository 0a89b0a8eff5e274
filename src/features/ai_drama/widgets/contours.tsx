import type { ReactNode } from 'react';
import styles from './contours.module.css';

/** 393 by 300, as the header of a phone is. */
const [w, h] = [393, 300];
const steps = (count: number) => Array.from({ length: count }, (_, at) => at * w * 0.035);

const drawings = {
  rank: steps(6).map((a) => (
    <rect
      key={a}
      x={0.68 * w - a}
      y={-0.16 * h - a}
      width={0.55 * w + 2 * a}
      height={0.8 * h + 2 * a}
      rx={0.18 * w + a}
    />
  )),
  search: steps(7).map((a) => (
    <path
      key={a}
      d={`M${0.8 * w - a} ${-a}C${0.35 * w - a} ${0.3 * h} ${1.3 * w + a} ${0.44 * h} ${0.7 * w - a} ${h + a}`}
    />
  )),
};

/** A page with lines like those of a map behind its header; they fade into its ground. */
export const ContourPage = ({ lines, children }: { lines: keyof typeof drawings; children: ReactNode }) => (
  <div className={styles.page}>
    <div className={styles.ground} aria-hidden>
      <svg viewBox={`0 0 ${w} ${h}`} preserveAspectRatio="xMidYMin slice" aria-hidden="true">
        {drawings[lines]}
      </svg>
    </div>
    {children}
  </div>
);
