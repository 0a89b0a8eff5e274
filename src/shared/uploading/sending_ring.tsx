/*
 * Draws the state of a `VideoSender` as a ring with a line of text, and renders anew whenever the
 * sender's state changes.
 */
import type { CSSProperties } from 'react';
import { useStore } from '@/core/state/use_store';
import { FormatUtils } from '@/core/utils/format_utils';
import styles from './sending_ring.module.css';
import { partOf, type VideoSender } from './video_sender';

/** How far a film is on its way to the service. */
export function SendingRing({ sender, otherwise }: { sender: VideoSender; otherwise?: string }) {
  const state = useStore(sender);
  const { stage, sent, total } = state;
  // Starts from 0 again when sending follows compressing, since `partOf` measures the present
  // stage. When idle it would be 0, so the ring takes a fixed 25 and shows no number.
  const percent = Math.round(partOf(state) * 100);
  return (
    <div className={styles.sending} role="status">
      <span
        className={styles.ring}
        data-stage={stage}
        style={{ '--part': stage === 'idle' ? 25 : percent } as CSSProperties}
      >
        {stage !== 'idle' && <b>{percent}%</b>}
      </span>
      <p>{stage === 'idle' ? otherwise : stage === 'compressing' ? '视频压缩中...' : '视频上传中...'}</p>
      {stage === 'sending' && (
        <small>
          {FormatUtils.formatFileSize(sent)} / {FormatUtils.formatFileSize(total)}
        </small>
      )}
    </div>
  );
}
