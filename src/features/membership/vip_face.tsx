import type { ReactNode } from 'react';
import styles from './vip_face.module.css';

interface VipFaceProps {
  /** Names the picture. */
  picture: '30' | '90' | '365' | '999';
  title: string;
  children: ReactNode;
  /** At the lower edge. */
  foot: ReactNode;
}

/** A membership as a card. */
export const VipFace = ({ picture, title, children, foot }: VipFaceProps) => (
  <article className={styles.face}>
    <img src={`/images/vipplan/${picture}.webp`} alt="" />
    <span className={styles.vip}>VIP</span>
    <h2>{title}</h2>
    {children}
    <div className={styles.foot}>{foot}</div>
  </article>
);
