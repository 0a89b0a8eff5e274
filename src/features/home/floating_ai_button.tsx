import { type CSSProperties, type PointerEvent, useRef } from 'react';
import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { useClearOfWords } from '@/shared/floating/clear_of_words';
import styles from './floating_ai_button.module.css';

/** Its distance from the right and from the lower edge, in page pixels. */
export interface Place {
  right: number;
  bottom: number;
}

interface FloatingAiButtonProps {
  /** Where it was left; undefined until it is moved. */
  place: Place | undefined;
  onMove: (place: Place) => void;
}

const slack = 6;

/** Opens the AI companions. It can be dragged anywhere on the screen, and nowhere off it. */
export function FloatingAiButton({ place, onMove }: FloatingAiButtonProps) {
  const held = useRef<{ x: number; y: number; from: Place; moved: boolean }>(undefined);
  const own = useRef<HTMLButtonElement>(null);
  // Where somebody has put it, it stays.
  useClearOfWords(own, !place);

  const begin = (event: PointerEvent<HTMLButtonElement>) => {
    const button = event.currentTarget;
    const area = button.offsetParent as HTMLElement;
    button.setPointerCapture(event.pointerId);
    const { transform, translate } = getComputedStyle(button);
    const { m41, m42 } = new DOMMatrix(transform);
    const [, down = '0'] = translate.split(' ');
    const right = area.clientWidth - button.offsetLeft - button.offsetWidth - m41;
    const bottom = area.clientHeight - button.offsetTop - button.offsetHeight - m42 - Number.parseFloat(down);
    held.current = { x: event.clientX, y: event.clientY, from: { right, bottom }, moved: false };
  };
  const move = ({ clientX, clientY }: PointerEvent) => {
    const now = held.current;
    if (!now) return;
    const [across, down] = [clientX - now.x, clientY - now.y];
    now.moved ||= Math.hypot(across, down) > slack;
    if (now.moved) onMove({ right: now.from.right - across, bottom: now.from.bottom - down });
  };
  const open = () => {
    const dragged = held.current?.moved;
    held.current = undefined;
    if (!dragged && UserSessionService.checkLogin()) void navigator.push('/ai/role_list');
  };

  return (
    <button
      ref={own}
      type="button"
      aria-label="AI伴聊"
      className={styles.button}
      style={place && ({ '--right': `${place.right}px`, '--bottom': `${place.bottom}px` } as CSSProperties)}
      onPointerDown={begin}
      onPointerMove={move}
      onPointerCancel={() => {
        held.current = undefined;
      }}
      onClick={open}
    >
      <img src="/images/nav/ai_girl.png" alt="" />
    </button>
  );
}
