import styles from './contours.module.css';

/** 393 by 300, as the header of a phone is. */
const [w, h] = [393, 300];
const lines = (count: number) => Array.from({ length: count }, (_, at) => at * w * 0.035);

const drawings = {
  rank: lines(6).map((a) => (
    <rect
      key={a}
      x={0.68 * w - a}
      y={-0.16 * h - a}
      width={0.55 * w + 2 * a}
      height={0.8 * h + 2 * a}
      rx={0.18 * w + a}
    />
  )),
  search: lines(7).map((a) => (
    <path
      key={a}
      d={`M${0.8 * w - a} ${-a}C${0.35 * w - a} ${0.3 * h} ${1.3 * w + a} ${0.44 * h} ${0.7 * w - a} ${h + a}`}
    />
  )),
};

/** Lines like those of a map, behind the header of a page; they fade into its ground. */
export const Contours = ({ of }: { of: keyof typeof drawings }) => (
  <div className={styles.ground} aria-hidden>
    <svg viewBox={`0 0 ${w} ${h}`} preserveAspectRatio="xMidYMin slice" aria-hidden="true">
      {drawings[of]}
    </svg>
  </div>
);
