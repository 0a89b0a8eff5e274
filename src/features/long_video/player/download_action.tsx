/*
 * Draws the download button of a video and keeps it in step with the download store. The task
 * found by the video's hash chooses the look: a ring with a percentage while it runs, otherwise an
 * icon and a word. A press makes the same request in every state, so what it leads to is decided
 * in the download service.
 */
import { CircleCheck, CirclePause, Download, Hourglass, type LucideIcon, RefreshCw } from 'lucide-react';
import type { CSSProperties } from 'react';
import type { VideoModel } from '@/domain/models/video';
import { Icon } from '@/kit/widgets/icon';
import { DownloadState } from '@/platform/contract/downloads';
import { useDownload } from '@/shared/downloads/download_store';
import { requestDownload } from '@/shared/downloads/download_task_service';
import { Action } from './video_info_panel';
import styles from './video_info_panel.module.css';

/**
 * Running is absent because it is drawn apart, with its progress.
 */
const looks: Readonly<Record<number, [icon: LucideIcon, label: string]>> = {
  [DownloadState.queued]: [Hourglass, '等待'],
  [DownloadState.done]: [CircleCheck, '已下载'],
  [DownloadState.paused]: [CirclePause, '已停止'],
  [DownloadState.failed]: [RefreshCw, '重试'],
};

/** Whether the film lies on this phone, and the way to put it there. */
export function DownloadAction({ video }: { video: VideoModel }) {
  const task = useDownload(video.hash);
  const press = () => void requestDownload(video);
  // `process` is a fraction: 0.426 reads 43%, and the ring gets the unrounded value.
  if (task?.state_code === DownloadState.running)
    return (
      <Action
        isOn
        icon={<i className={styles.ring} style={{ '--part': task.process } as CSSProperties} />}
        label={`${Math.round(task.process * 100)}%`}
        onPress={press}
      />
    );
  // Without a task, or with a state that has no look, the button offers the download.
  const [icon, label] = (task && looks[task.state_code]) ?? [Download, '下载'];
  return (
    <Action
      isOn={task?.state_code === DownloadState.done || undefined}
      icon={<Icon of={icon} size={22} />}
      label={label}
      onPress={press}
    />
  );
}
