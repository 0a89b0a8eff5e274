import type { ReactNode } from 'react';
import { DialogBody } from '@/kit/dialogs/dialog_body';
import styles from './notice_box.module.css';

interface NoticeBoxProps {
  title: string;
  /** What is done with it, at the foot. */
  actions: ReactNode;
  children: ReactNode;
}

/** Words to read on a sheet of their own; only the words scroll. */
export const NoticeBox = ({ title, actions, children }: NoticeBoxProps) => (
  <section className={styles.box}>
    <h3>{title}</h3>
    <DialogBody className={styles.words}>{children}</DialogBody>
    <div className={styles.actions}>{actions}</div>
  </section>
);
