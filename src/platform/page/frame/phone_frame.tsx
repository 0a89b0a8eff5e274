import '@/core/theme/tokens.css';
import type { ReactNode } from 'react';
import type { SimulatedPhone } from '../phone';
import styles from './phone_frame.module.css';

/** The body of the phone; everything of the client stands inside of it. */
export function PhoneFrame({ children }: { phone: SimulatedPhone; children: ReactNode }) {
  return (
    <div className={styles.desk}>
      <div className={styles.screen}>{children}</div>
    </div>
  );
}
