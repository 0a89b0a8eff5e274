import { CircleCheck, CirclePause, Download, Hourglass, type LucideIcon, RefreshCw } from 'lucide-react';
import { type CSSProperties, useEffect, useState } from 'react';
import { Application } from '@/core/foundation/event_bus';
import { UpdateVideoDownloadTask } from '@/core/foundation/events';
import type { VideoModel } from '@/domain/models/video';
import { Icon } from '@/shared/widgets/icon';
import { downloadOf, requestDownload, TaskState } from './film_download';
import { Action } from './video_info_panel';
import styles from './video_info_panel.module.css';

const looks: Readonly<Record<number, [icon: LucideIcon, label: string]>> = {
  [TaskState.queued]: [Hourglass, '等待'],
  [TaskState.done]: [CircleCheck, '已下载'],
  [TaskState.paused]: [CirclePause, '已停止'],
  [TaskState.failed]: [RefreshCw, '重试'],
};

/** Whether the film lies on this phone, and the way to put it there. */
export function DownloadAction({ video }: { video: VideoModel }) {
  const [, redraw] = useState(0);
  useEffect(
    () =>
      Application.eventBus.on(UpdateVideoDownloadTask, ({ task }) => {
        if (task.id === video.hash) redraw((times) => times + 1);
      }),
    [video.hash],
  );
  const task = downloadOf(video);
  const press = () => void requestDownload(video).then(() => redraw((times) => times + 1));
  if (task?.state === TaskState.running)
    return (
      <Action
        isOn
        icon={<i className={styles.ring} style={{ '--part': task.part } as CSSProperties} />}
        label={`${Math.round(task.part * 100)}%`}
        onPress={press}
      />
    );
  const [icon, label] = (task && looks[task.state]) ?? [Download, '下载'];
  return (
    <Action
      isOn={task?.state === TaskState.done || undefined}
      icon={<Icon of={icon} size={22} />}
      label={label}
      onPress={press}
    />
  );
}
