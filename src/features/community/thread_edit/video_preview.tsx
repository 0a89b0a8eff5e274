/*
 * Plays the video chosen for a post and keeps the form informed about it. One player is built from
 * the path; once it is ready its duration goes into the form, and the footer reads it back from
 * there. A video that fails to load is dropped from the form. Durations are cut, not rounded, so
 * 65.9 seconds read as "1:05".
 */
import { Trash2, Video } from 'lucide-react';
import { useEffect } from 'react';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { ToastService } from '@/kit/toast/toast_service';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { LongFormVideoController } from '@/shared/player/long_form/long_form_video_controller';
import { LongFormVideoView } from '@/shared/player/long_form/long_form_video_view';
import type { ThreadEditController } from './thread_edit_controller';
import styles from './video_preview.module.css';

/** "0:05", "62:05": there are no hours. */
export const formatThreadVideoDuration = (seconds: number): string =>
  `${Math.trunc(seconds / 60)}:${String(Math.trunc(seconds % 60)).padStart(2, '0')}`;

/** The chosen video, to be watched before it goes out. */
export function ThreadEditVideoPreview({ form, path }: { form: ThreadEditController; path: string }) {
  const { duration, isPublishing } = useStore(form);
  const player = useOwned(() => new LongFormVideoController({ path, controls: 'bar' }));
  useEffect(() => {
    // Pauses when publishing starts; nothing here starts playback again if publishing ends and the
    // preview is still shown.
    if (isPublishing) player.core.pause();
  }, [player, isPublishing]);
  useEffect(() => {
    player.ready.then(
      () => form.set({ duration: player.duration }),
      () => {
        // A failure that arrives after the player was disposed must do nothing, or it would show
        // an error for a preview that has gone and drop whatever video the form holds by then.
        if (player.core.disposed) return;
        ToastService.error('视频加载失败，请重试');
        form.dropVideo();
      },
    );
  }, [player, form]);
  return (
    <section className={styles.preview} aria-label="已选视频">
      <div className={styles.frame}>
        <LongFormVideoView player={player} />
      </div>
      <footer>
        <Icon of={Video} size={16} />
        短视频
        {duration > 0 && <span>{formatThreadVideoDuration(duration)}</span>}
        <IconButton label="删除视频" onClick={() => void form.removeVideo()}>
          <Icon of={Trash2} size={18} />
        </IconButton>
      </footer>
    </section>
  );
}
