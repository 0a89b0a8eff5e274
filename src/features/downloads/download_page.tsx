/*
 * Puts the two download lists under tabs, with the state of the queue above them and a bar for
 * choosing and deleting below. One `TabPosition` drives the tab bar, the panels and the question
 * of which rows count, and one `Choice` serves both lists. Tasks come from `DownloadStore`, while
 * pausing, resuming and the status text come from the queue service. Leaving a tab ends choosing,
 * so a selection does not carry over to the other list.
 */
import { CirclePlay, Download, EllipsisVertical, Film, Hourglass, TriangleAlert } from 'lucide-react';
import { useEffect, useState } from 'react';
import { ServerConfig } from '@/core/globals/server_config';
import { type RouteProps, useEntry } from '@/core/router/page';
import { useStore, useValue } from '@/core/state/use_store';
import { Choice } from '@/kit/choosing/choice';
import { ChoiceBar, EditButton } from '@/kit/choosing/choice_bar';
import { TabBar } from '@/kit/tabs/tab_bar';
import { TabPanels } from '@/kit/tabs/tab_panels';
import { TabPosition } from '@/kit/tabs/tab_position';
import { ToastService } from '@/kit/toast/toast_service';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { IconBox } from '@/kit/widgets/icon_box';
import { Card } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { host } from '@/platform/host';
import { phone } from '@/platform/phone';
import { DownloadQueueService } from '@/shared/downloads/download_queue_service';
import { DownloadStore } from '@/shared/downloads/download_store';
import { deleteDownloadTasks } from './delete_download_tasks';
import { VideoDownloadListPage } from './download_list';
import styles from './download_page.module.css';
import { showQueueMenu } from './queue_menu';

const { instance: queue } = DownloadQueueService;
const tabs = [
  { label: '长视频', icon: Film },
  { label: '短视频', icon: CirclePlay },
];
/**
 * The places are indexes into `tabs`: 0 is long films and 1 is short ones. `idsOf` and the panels
 * both rely on that order, so reordering the tabs means changing them too.
 */
const places = [0, 1];
const keyOf = (place: number) => place;

/** What of the tab `place` lies or is to lie on this phone. */
const idsOf = (place: number) =>
  DownloadStore.videoDownloadTaskList.filter(({ islongvideo }) => islongvideo === (place === 0)).map(({ id }) => id);

/** The downloads of this phone: how the queue does, and what is in it. */
export function VideoDownloadPage({ args }: RouteProps<'/my/download'>) {
  // Only an explicit `long: false` opens the second tab. Missing arguments, or arguments without
  // `long`, lead to the first.
  const [at] = useState(() => new TabPosition(args?.long === false ? 1 : 0));
  const here = useValue(at.index);
  // Created once, so that the selection outlives a render. Its callbacks therefore stay those of
  // the first render.
  const [choice] = useState(
    () =>
      new Choice<string>({
        remove: deleteDownloadTasks,
        question: (count) => `确定删除${count}条下载内容吗？`,
        clear: {
          question: '确定清空所有下载内容吗？清空后将永久无法找回，请谨慎操作。',
          // Reads the tab at the moment of clearing. `here` would be frozen at its first value in
          // this callback, and clearing from the second tab could then delete the rows of the
          // first.
          run: () => deleteDownloadTasks(idsOf(at.index.value)),
        },
      }),
  );
  const entry = useEntry();
  useEffect(() => {
    // Without a service there is nothing behind this page but another start.
    entry.backGuard = () => {
      // With a server address known, the guard answers true. Otherwise it asks the phone to exit
      // and answers false.
      if (ServerConfig.baseUrl !== '') return true;
      phone.exit();
      return false;
    };
  }, [entry]);
  useEffect(() => {
    const tell = (text: string) => text !== '' && ToastService.show(text, { type: 'warning', length: 'long' });
    // An empty notice shows nothing, and a failed request is dropped on purpose, as the page works
    // without it.
    host.downloads.notice().then(tell, () => {});
  }, []);
  // Decides whether the bar for choosing is there at all, and tells the edit button whether this
  // tab has rows. It is asked for the visible tab, not for all downloads.
  const hasRows = useStore(DownloadStore, () => idsOf(here).length > 0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever leaves a tab is done with choosing.
  useEffect(() => choice.edit(false), [here]);

  return (
    <Scaffold
      account
      title="下载管理"
      scrolls={false}
      actions={
        <>
          <IconButton label="更多操作" onClick={() => void showQueueMenu()}>
            <Icon of={EllipsisVertical} size={21} />
          </IconButton>
          <EditButton choice={choice} hasRows={hasRows} />
        </>
      }
      header={
        <div className={styles.header}>
          <StatusBar />
          <TabBar at={at} tabs={tabs} look="segments" />
        </div>
      }
    >
      <div className={styles.panels}>
        <TabPanels
          at={at}
          items={places}
          keyOf={keyOf}
          panel={(place) => <VideoDownloadListPage isLong={place === 0} choice={choice} />}
        />
      </div>
      {hasRows && <ChoiceBar choice={choice} />}
    </Scaffold>
  );
}

/** How the queue does, while there is something to say. */
function StatusBar() {
  // The results of both hooks are thrown away. They are here to render the bar again when tasks or
  // the paused flag change, since the counts below are read straight from the queue, which is no
  // hook.
  useStore(DownloadStore);
  useValue(queue.isAllPaused);
  const { hasActiveDownloads, failedCount, downloadingCount } = queue;
  if (!hasActiveDownloads && failedCount === 0) return null;
  // Failures come first, then running downloads, then waiting. With 2 failed and 1 downloading the
  // warning sign shows; with none failed and none downloading, but some active, the hourglass
  // does.
  const [icon, hue] =
    failedCount > 0
      ? [TriangleAlert, 'var(--brand)']
      : downloadingCount > 0
        ? [Download, 'var(--brand)']
        : [Hourglass, 'var(--wait)'];
  return (
    <Card className={styles.status}>
      <IconBox of={icon} hue={hue} size={32} />
      <span role="status">{queue.getStatusDescription()}</span>
      {queue.canResume && (
        <button type="button" onClick={() => void queue.resumeAll()}>
          继续
        </button>
      )}
    </Card>
  );
}
