import { useState } from 'react';
import type { SimulatedPhone } from '@/platform/page/phone';
import styles from './home_screen.module.css';

/** What the phone shows once the client has closed itself; the client starts anew from here. */
export function HomeScreen({ phone }: { phone: SimulatedPhone }) {
  const [now] = useState(() => new Date(phone.now()));
  return (
    <div className={styles.home}>
      <p>{now.toLocaleDateString('zh-CN', { month: 'long', day: 'numeric', weekday: 'long' })}</p>
      <button type="button" onClick={() => location.reload()}>
        <img src="/images/icon.svg" alt="" />
        云帆
      </button>
    </div>
  );
}
