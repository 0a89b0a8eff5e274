import { Headset } from 'lucide-react';
import type { ReactNode } from 'react';
import { navigator } from '@/core/router/navigator';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Count } from '@/kit/widgets/marks';
import styles from './pay_dock.module.css';

interface PayDockProps {
  onPay: () => void;
  /** A line over both buttons. */
  note?: ReactNode;
  /** On the pay button. */
  children: ReactNode;
}

/** Leads to customer service, with what is still unread there. */
export function ServiceEntry({ label = '客服' }: { label?: string }) {
  const unread = useStore(BlocObj.global, ({ unreadChatMsgCount }) => unreadChatMsgCount);
  return (
    <button type="button" className={styles.help} onClick={() => void navigator.push('/my/onlineservice')}>
      <Icon of={Headset} size={22} />
      {label}
      <Count value={unread} className={styles.count} />
    </button>
  );
}

/** Customer service and the pay button, side by side at the foot of a page. */
export function PayDock({ onPay, note, children }: PayDockProps) {
  return (
    <>
      {note && <p className={styles.note}>{note}</p>}
      <div className={styles.dock}>
        <ServiceEntry />
        <Button className={styles.pay} onClick={onPay}>
          {children}
        </Button>
      </div>
    </>
  );
}
