import { useEffect, useRef, useState } from 'react';
import { phone } from '@/platform/phone';

/** The time, anew every second, and at once when the client comes to the front: timers rest while it is away. */
function useNow(): number {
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

/** Milliseconds since this view began. A clock that is set back gives nobody more time. */
export function usePassed(): number {
  const now = useNow();
  const last = useRef({ now, passed: 0 });
  const passed = last.current.passed + Math.max(0, now - last.current.now);
  last.current = { now, passed };
  return passed;
}
