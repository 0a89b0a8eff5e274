import { useEffect, useRef } from 'react';
import { navigator } from '@/core/router/navigator';
import type { TabPosition } from '@/shared/tabs/tab_position';
import styles from './agent_button.module.css';
import { wayToClearPlace } from './clear_of_words';

/** Milliseconds without a movement after which the page counts as resting. */
const rests = 150;

/** The way to the agent programme, half-way down the screen. Where it would cover words at rest, it steps aside. */
export function LongVideoAgentButton({ at }: { at: TabPosition }) {
  const place = useRef<HTMLDivElement>(null);
  const button = useRef<HTMLButtonElement>(null);
  useEffect(() => {
    const ground = place.current!.parentElement!;
    let timer: ReturnType<typeof setTimeout>;
    const later = () => {
      clearTimeout(timer);
      timer = setTimeout(() => {
        button.current!.style.transform = `translateY(${wayToClearPlace(place.current!, ground) * 100}%)`;
      }, rests);
    };
    later();
    const listening = new AbortController();
    // New rows bring new pictures.
    for (const sign of ['scroll', 'load'])
      ground.addEventListener(sign, later, { capture: true, passive: true, signal: listening.signal });
    const stop = at.subscribe(later);
    return () => {
      clearTimeout(timer);
      listening.abort();
      stop();
    };
  }, [at]);
  return (
    <div ref={place} className={styles.place}>
      <button ref={button} type="button" aria-label="代理计划" onClick={() => void navigator.push('/my/agent')}>
        <img src="/images/btn_agent.webp" alt="" />
      </button>
    </div>
  );
}
