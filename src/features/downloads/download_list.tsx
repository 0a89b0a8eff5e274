/*
 * Shows the downloads of either long or short films, picked by `isLong` from the one task list in
 * `DownloadStore`. The same filtered list feeds the head card, with its count and finished size,
 * and the row of cards below it. The `choice` belongs to the caller and is handed on to each card,
 * so that choosing is shared with whatever else holds it.
 */
import { ArrowDownToLine, Download } from 'lucide-react';
import { goDiscover } from '@/core/router/go';
import { useStore } from '@/core/state/use_store';
import { FormatUtils } from '@/core/utils/format_utils';
import type { Choice } from '@/kit/choosing/choice';
import { Icon } from '@/kit/widgets/icon';
import { EmptyView, LoadingView } from '@/kit/widgets/status_view';
import { DownloadState } from '@/platform/contract/downloads';
import { GroundCard } from '@/shared/cards/ground_card';
import { DownloadStore } from '@/shared/downloads/download_store';
import { DownloadCard } from './download_card';
import styles from './download_list.module.css';

interface VideoDownloadListPageProps {
  isLong: boolean;
  choice: Choice<string>;
}

/** The downloads of one kind, in the order in which they are worked on. */
export function VideoDownloadListPage({ isLong, choice }: VideoDownloadListPageProps) {
  DownloadStore.watch();
  const tasks = useStore(DownloadStore, (state) => state.tasks);
  const kind = isLong ? '长视频' : '短视频';
  // Missing tasks and an empty list are different things: without a list the page still waits,
  // while a list with nothing of this kind gets the empty view and a way to discover films.
  if (!tasks) return <LoadingView />;
  const shown = tasks.filter(({ islongvideo }) => islongvideo === isLong);
  if (shown.length === 0)
    return (
      <div className={styles.empty}>
        <EmptyView
          text="暂无下载任务"
          action={{ text: '去发现', run: goDiscover }}
          note={
            <>
              <Icon of={Download} size={14} />
              下载{kind}后可离线观看
            </>
          }
        />
      </div>
    );
  // Only finished tasks count towards the size. With sizes 100 and 200 done and 50 still waiting,
  // the card tells 3 tasks, 2 finished and the formatted size of 300.
  const done = shown.filter(({ state_code }) => state_code === DownloadState.done);
  return (
    <div className={styles.list}>
      <GroundCard ground="--downloads" className={styles.stats}>
        <span className={styles.box}>
          <Icon of={ArrowDownToLine} size={24} />
        </span>
        <p>
          {kind}下载
          <b>
            {shown.length} <small>个任务</small>
          </b>
        </p>
        <p className={styles.done}>
          <span>已完成 {done.length}</span>
          {FormatUtils.formatFileSize(done.reduce((sum, { size }) => sum + size, 0))}
        </p>
      </GroundCard>
      {shown.map((task) => (
        <DownloadCard key={task.id} task={task} choice={choice} />
      ))}
    </div>
  );
}
