import { type CSSProperties, type PointerEvent, useRef } from 'react';
import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { followFinger } from '@/kit/fingers/follow_finger';
import { useFloating } from '@/kit/visibility/use_floating';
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

const styleAt = ({ right, bottom }: Place) => ({ '--right': `${right}px`, '--bottom': `${bottom}px` }) as CSSProperties;

/** Opens the AI companions. It can be dragged anywhere on the screen, and nowhere off it. */
export function FloatingAiButton({ place, onMove }: FloatingAiButtonProps) {
  const own = useRef<HTMLButtonElement>(null);
  const floating = useFloating(own, !place);

  const drag = (event: PointerEvent<HTMLButtonElement>) => {
    const button = event.currentTarget;
    const area = button.offsetParent as HTMLElement;
    const { m41, m42 } = new DOMMatrix(getComputedStyle(button).transform);
    const right = area.clientWidth - button.offsetLeft - button.offsetWidth - m41;
    const bottom = area.clientHeight - button.offsetTop - button.offsetHeight - m42;
    followFinger(event, { slack, move: ({ x, y }) => onMove({ right: right - x, bottom: bottom - y }) });
  };
  const open = () => {
    if (UserSessionService.checkLogin()) void navigator.push('/ai/role_list');
  };

  return (
    <button
      ref={own}
      type="button"
      aria-label="AI伴聊"
      inert={floating.inert}
      className={`${styles.button} ${floating.className}`}
      style={place && styleAt(place)}
      onPointerDown={drag}
      onClick={open}
    >
      <img src="/images/nav/ai_girl.png" alt="" />
    </button>
  );
}
