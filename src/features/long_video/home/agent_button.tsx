import { useRef } from 'react';
import { navigator } from '@/core/router/navigator';
import { useClearOfWords } from '@/kit/visibility/clear_of_words';
import styles from './agent_button.module.css';

/** The way to the agent programme, half-way down the screen. */
export function LongVideoAgentButton() {
  const button = useRef<HTMLButtonElement>(null);
  useClearOfWords(button);
  return (
    <button
      ref={button}
      type="button"
      className={styles.agent}
      aria-label="代理计划"
      onClick={() => void navigator.push('/my/agent')}
    >
      <img src="/images/btn_agent.webp" alt="" />
    </button>
  );
}
