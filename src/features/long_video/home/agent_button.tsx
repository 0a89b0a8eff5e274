/*
 * Draws a floating image button that opens `/my/agent`; `useFloating` gets the button's ref and
 * supplies the class name and the `inert` value that are set on it.
 */
import { useRef } from 'react';
import { navigator } from '@/core/router/navigator';
import { useFloating } from '@/kit/visibility/use_floating';
import styles from './agent_button.module.css';

/** The way to the agent programme, half-way down the screen. */
export function LongVideoAgentButton() {
  const button = useRef<HTMLButtonElement>(null);
  const floating = useFloating(button);
  return (
    <button
      ref={button}
      type="button"
      inert={floating.inert}
      className={`${styles.agent} ${floating.className}`}
      aria-label="代理计划"
      onClick={() => void navigator.push('/my/agent')}
    >
      <img src="/images/btn_agent.webp" alt="" />
    </button>
  );
}
