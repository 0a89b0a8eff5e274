/*
 * Draws the views that stand in for content that is on its way, missing or failed. Each puts its
 * text under the same boat, whose `sea` picks both the line of the water and the style class. The
 * loading view alone asks `useLateness`, so it shows at once where it follows another sign of
 * waiting.
 */
import type { ReactNode } from 'react';
import { BounceWidget } from '../animation/entrance';
import { Button } from './button';
import { Sailboat } from './sailboat';
import styles from './status_view.module.css';
import { useLateness } from './use_lateness';

type Sea = 'going' | 'calm' | 'rough';

/**
 * Each line runs from x 4 to 128: 8 arcs of 15.5 make 124, and so do 2 of 20.6 with 4 of 20.7.
 * `Boat` draws it twice, once closed down to 76 as the body of the water, so a line of another
 * length would move the water's right edge.
 */
const waves: Record<Sea, string> = {
  going: 'M4 59q7.75-5 15.5 0t15.5 0 15.5 0 15.5 0 15.5 0 15.5 0 15.5 0 15.5 0',
  calm: 'M4 59h124',
  rough: 'M4 59q10.3-12 20.6 0t20.7 0 20.7 0 20.7 0 20.7 0 20.6 0',
};

function Boat({ sea }: { sea: Sea }) {
  return (
    <svg className={`${styles.sea} ${styles[sea]}`} viewBox="0 0 132 76" aria-hidden="true">
      <g>
        <Sailboat x="24" y="-4" width="84" height="84" />
      </g>
      <path className={styles.water} d={`${waves[sea]}V76H4z`} />
      <path className={styles.line} d={waves[sea]} />
    </svg>
  );
}

interface StatusViewProps {
  text: string;
  /** In small under the text. */
  note?: ReactNode;
  /** A way on, or a way back. */
  action?: { text: string; run: () => void };
  /** A second way on, beside the first. */
  other?: { text: string; run: () => void };
}

export const LoadingView = ({ text = '加载中...' }: { text?: string }) => (
  <div className={`${styles.view} ${useLateness() ? styles.late : ''}`} role="status">
    <Boat sea="going" />
    <p>{text}</p>
  </div>
);

interface EmptyViewProps extends StatusViewProps {
  /** Asks again, wherever it is tapped; in place of buttons. */
  onTap?: () => void;
  /** The boat goes up and down. */
  floats?: boolean;
}

/**
 * With `onTap` the whole view is one button, and `action` and `other` are not drawn, since HTML
 * allows no button inside a button. `other` shows only together with `action`.
 */
export function EmptyView({ text, note, action, other, onTap, floats }: EmptyViewProps) {
  const boat = <Boat sea="calm" />;
  const words = (
    <>
      {floats ? <BounceWidget>{boat}</BounceWidget> : boat}
      <p>{text}</p>
      {note && <small>{note}</small>}
    </>
  );
  if (onTap)
    return (
      <button type="button" className={styles.view} onClick={onTap}>
        {words}
      </button>
    );
  return (
    <div className={styles.view}>
      {words}
      {action && (
        <div className={styles.ways}>
          {other && (
            <Button look="line" size="middle" onClick={other.run}>
              {other.text}
            </Button>
          )}
          <Button look="tint" size="middle" onClick={action.run}>
            {action.text}
          </Button>
        </div>
      )}
    </div>
  );
}

/**
 * Without `retry` the action's `look` is undefined and `Button` falls back to `main`; beside a
 * retry the action is `line` and the retry is `main`.
 */
export const ErrorView = ({ text, note, retry, action }: StatusViewProps & { note?: string; retry?: () => void }) => (
  <div className={styles.view} role="alert">
    <Boat sea="rough" />
    <p>{text}</p>
    {note && <small>{note}</small>}
    <div className={styles.ways}>
      {action && (
        <Button look={retry && 'line'} size="middle" onClick={action.run}>
          {action.text}
        </Button>
      )}
      {retry && (
        <Button size="middle" onClick={retry}>
          重新加载
        </Button>
      )}
    </div>
  </div>
);
