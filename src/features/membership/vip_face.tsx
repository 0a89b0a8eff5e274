import type { ReactNode } from 'react';
import styles from './vip_face.module.css';

/** A plan looks the same where it is bought and where it is shown. */
const pictures: Record<number, string> = { 4: '999', 3: '365', 2: '90' };

interface VipFaceProps {
  /** What the plan brings, or the person has. */
  level: number;
  title: string;
  children: ReactNode;
  /** At the lower edge. */
  foot: ReactNode;
}

/** A membership as a card. */
export const VipFace = ({ level, title, children, foot }: VipFaceProps) => (
  <article className={styles.face}>
    <img src={`/images/vipplan/${pictures[level] ?? '30'}.webp`} alt="" />
    {title !== 'VIP' && <span className={styles.vip}>VIP</span>}
    <h2>{title}</h2>
    {children}
    <div className={styles.foot}>{foot}</div>
  </article>
);
