import { type LucideIcon, X } from 'lucide-react';
import type { ReactNode } from 'react';
import { IconButton } from '../widgets/button';
import { Icon } from '../widgets/icon';
import { DialogBody } from './dialog_body';
import styles from './notice_card.module.css';

interface NoticeCardProps {
  icon?: LucideIcon;
  /** Stands in the icon's place. */
  picture?: string;
  title: string;
  text: ReactNode;
  onClose?: () => void;
  /** The ways on, one below the other. */
  children: ReactNode;
}

/** A dialog that explains something and offers more than yes and no. */
export const NoticeCard = ({ icon, picture, title, text, onClose, children }: NoticeCardProps) => (
  <div className={styles.card}>
    {onClose && (
      <IconButton label="关闭" className={styles.close} onClick={onClose}>
        <Icon of={X} />
      </IconButton>
    )}
    <DialogBody className={styles.body}>
      {picture && <img src={picture} alt="" className={styles.picture} />}
      {icon && (
        <span className={styles.badge}>
          <Icon of={icon} size={26} />
        </span>
      )}
      <h3>{title}</h3>
      <p>{text}</p>
    </DialogBody>
    <div className={styles.ways}>{children}</div>
  </div>
);
