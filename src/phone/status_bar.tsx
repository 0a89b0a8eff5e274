/*
 * Draws the strip with time, network and battery. Its values come by three ways: the time is
 * polled from the phone every second, the battery level arrives through browser events, and the
 * connectivity is read from the phone's store. Each hook turns its source into plain state, so the
 * component itself only draws.
 */
import { useEffect, useState } from 'react';
import { useValue } from '@/core/state/use_store';
import type { SimulatedPhone } from '@/platform/page/phone';
import styles from './status_bar.module.css';

const clock = (time: number) =>
  new Date(time).toLocaleTimeString('zh-CN', { hour: '2-digit', minute: '2-digit', hour12: false });

/**
 * The time is the phone's, not read from the computer here. The text holds hours and minutes only,
 * so within one minute the same string is set again and React has nothing new to draw.
 */
function useClock(phone: SimulatedPhone): string {
  const [text, setText] = useState(() => clock(phone.now()));
  useEffect(() => {
    const timer = setInterval(() => setText(clock(phone.now())), 1000);
    return () => clearInterval(timer);
  }, [phone]);
  return text;
}

interface Battery extends EventTarget {
  level: number;
}

/** The computer's own battery; one that hangs on the wall is full. */
function useBattery(): number {
  // Stays at 1, a full battery, until a real level has been read.
  const [level, setLevel] = useState(1);
  useEffect(() => {
    // Kept outside the promise so that both `read` and the cleanup can reach it.
    let battery: Battery | undefined;
    const read = () => battery && setLevel(battery.level);
    // `getBattery` does not exist in every browser. Where it is missing the whole chain, `then`
    // included, is skipped and the level stays full; a refusal ends the same way.
    const engine = navigator as { getBattery?: () => Promise<Battery> };
    void engine.getBattery?.().then(
      (found) => {
        battery = found;
        battery.addEventListener('levelchange', read);
        read();
      },
      () => {},
    );
    return () => battery?.removeEventListener('levelchange', read);
  }, []);
  return level;
}

interface StatusBarProps {
  phone: SimulatedPhone;
  /** The colour of its signs; `theme` is the one that can be read on the theme's ground. */
  tone: 'light' | 'dark' | 'theme';
  low: boolean;
}

export function StatusBar({ phone, tone, low }: StatusBarProps) {
  const time = useClock(phone);
  const battery = useBattery();
  const network = useValue(phone.connectivity);
  // The four bars share the lower edge 12: bar 0 starts at 8.4 and is 3.6 high, bar 3 starts at
  // 0.6 and is 11.4 high. The battery's filling is 19.6 wide at level 1 and 9.8 at 0.5; at 0.05 it
  // would be 0.98, so the minimum of 2 keeps it visible.
  return (
    <div className={styles.bar} data-tone={tone} data-low={low || undefined} aria-hidden>
      {/* Drawn by the style sheet: the client's own texts are the only ones on the screen. */}
      <span className={styles.time} data-text={time} />
      <span className={styles.state}>
        <svg aria-hidden viewBox="0 0 17 12" width="17" height="12" fill="currentColor">
          {[0, 1, 2, 3].map((bar) => (
            <rect
              key={bar}
              x={bar * 4.4}
              y={8.4 - bar * 2.6}
              width="3"
              height={3.6 + bar * 2.6}
              rx="1"
              opacity={network === 'none' ? 0.35 : 1}
            />
          ))}
        </svg>
        {network === 'wifi' && (
          <svg
            aria-hidden
            viewBox="0 0 17 12"
            width="17"
            height="12"
            fill="none"
            stroke="currentColor"
            strokeLinecap="round"
          >
            <path d="M1.6 4.3a10 10 0 0 1 13.8 0M4.1 7a6.3 6.3 0 0 1 8.8 0" strokeWidth="1.9" />
            <circle cx="8.5" cy="10.1" r="1.5" fill="currentColor" stroke="none" />
          </svg>
        )}
        <svg aria-hidden viewBox="0 0 27 13" width="27" height="13" fill="none">
          <rect
            x=".6"
            y=".6"
            width="22.8"
            height="11.8"
            rx="3.8"
            stroke="currentColor"
            strokeWidth="1.1"
            opacity=".45"
          />
          <path d="M25 4.4v4.2c.9-.3 1.5-1.1 1.5-2.1S25.9 4.7 25 4.4Z" fill="currentColor" opacity=".5" />
          <rect x="2.2" y="2.2" width={Math.max(2, 19.6 * battery)} height="8.6" rx="2.4" fill="currentColor" />
        </svg>
      </span>
    </div>
  );
}
