import { useEffect, useState } from 'react';
import { phone } from '@/platform/phone';

/** The time, anew every second, and at once when the client comes to the front: timers rest while it is away. */
export function useNow(): number {
  const [now, setNow] = useState(() => phone.now());
  useEffect(() => {
    const look = () => setNow(phone.now());
    const timer = setInterval(look, 1000);
    const stop = phone.lifecycle.subscribe(look);
    return () => {
      clearInterval(timer);
      stop();
    };
  }, []);
  return now;
}
