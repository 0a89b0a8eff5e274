/*
 * Offers the speeds as a radio group that stays in the page and is `inert` while closed. Opening
 * it takes over the back gesture and the focus, and the cleanups of the two effects give both
 * back. The choice goes into the speed shared by the whole client, not to a player.
 */
import { useEffect, useRef } from 'react';
import { useEntry } from '@/core/router/page';
import { useValue } from '@/core/state/use_store';
import { PlayerSpeedSelector, speedLabel } from './player_speed_selector';
import styles from './speed_panel.module.css';

/** All speeds in one row along the right edge; choosing one closes it, and so does the back gesture. */
export function SpeedPanel({ isOpen, onClose }: { isOpen: boolean; onClose: () => void }) {
  const chosen = useValue(PlayerSpeedSelector.speed);
  const entry = useEntry();
  useEffect(() => {
    if (!isOpen) return;
    // The earlier guard is put back on closing, on unmounting and also when `onClose` changes, so
    // guards do not pile up over each other.
    const before = entry.backGuard;
    entry.backGuard = () => {
      onClose();
      return false;
    };
    return () => {
      entry.backGuard = before;
    };
  }, [entry, isOpen, onClose]);
  const panel = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (!isOpen) return;
    // Must be read before the focus moves on the next line, or the way back to the opener is lost.
    const opener = document.activeElement;
    // Runs after the drawing that took `inert` away; before that, the button could not take the
    // focus.
    panel.current!.querySelector<HTMLElement>('[aria-checked="true"]')?.focus({ preventScroll: true });
    return () => {
      if (opener instanceof HTMLElement) opener.focus({ preventScroll: true });
    };
  }, [isOpen]);
  const choose = (speed: number) => {
    PlayerSpeedSelector.speed.value = speed;
    onClose();
  };
  return (
    <>
      {isOpen && <button type="button" aria-label="关闭倍速" className={styles.beside} onClick={onClose} />}
      <div ref={panel} className={styles.panel} inert={!isOpen} role="radiogroup" aria-label="播放倍速">
        {PlayerSpeedSelector.speeds.toReversed().map((speed) => (
          // biome-ignore lint/a11y/useSemanticElements: the client has no browser controls
          <button
            key={speed}
            type="button"
            role="radio"
            aria-checked={speed === chosen}
            className={styles.speed}
            onClick={() => choose(speed)}
          >
            {speedLabel(speed)}
          </button>
        ))}
      </div>
    </>
  );
}
