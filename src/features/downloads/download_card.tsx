/*
 * Draws one download as a card and carries out what is done to it. The state code decides the
 * cover: a finished task gets a button that plays it, the others a veil that pauses or resumes.
 * The grip and a hold open the same menu, which moves the task in the queue or deletes it. The
 * work itself goes to `host.downloads` and the queue service; the card keeps no copy of the task
 * and shows what it is given.
 */
import {
  ArrowDown,
  ArrowDownToLine,
  ArrowUp,
  ArrowUpToLine,
  Check,
  GripVertical,
  Hourglass,
  type LucideIcon,
  Pause,
  RotateCw,
  Trash2,
} from 'lucide-react';
import { type CSSProperties, memo } from 'react';
import { navigator } from '@/core/router/navigator';
import { FormatUtils } from '@/core/utils/format_utils';
import type { Choice } from '@/kit/choosing/choice';
import { ChoosableRow } from '@/kit/choosing/choosable_row';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { choose, type SheetChoice } from '@/kit/dialogs/sheet';
import { useHold } from '@/kit/fingers/use_hold';
import { ToastService } from '@/kit/toast/toast_service';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { StateChip, type StateLook } from '@/kit/widgets/marks';
import { DownloadState, type VideoDownloadTask } from '@/platform/contract/downloads';
import { host } from '@/platform/host';
import { Cover } from '@/shared/cards/cover';
import { Title } from '@/shared/cards/title';
import { DownloadQueueService } from '@/shared/downloads/download_queue_service';
import { deleteDownloadTasks } from './delete_download_tasks';
import styles from './download_card.module.css';

const { queued, running, done, paused, failed } = DownloadState;

interface Veil {
  look: StateLook;
  icon: LucideIcon;
  word: string;
  /** What a tap does. */
  action: string;
}

/**
 * `done` has no entry, and a code unknown here finds none either, although the type does not say
 * so. The card therefore checks `veil` before using it and falls back to the 'off' look for the
 * chip.
 */
const veils: Readonly<Record<number, Veil>> = {
  [queued]: { look: 'wait', icon: Hourglass, word: '排队中', action: '暂停' },
  [running]: { look: 'bad', icon: ArrowDown, word: '下载中', action: '暂停' },
  [paused]: { look: 'off', icon: Pause, word: '已暂停', action: '继续' },
  [failed]: { look: 'bad', icon: RotateCw, word: '重试', action: '重试' },
};

/**
 * Has to agree with `action` in `veils`: queued and running are paused, anything else is resumed,
 * so a failed task is retried through `resume` as well.
 */
const toggle = ({ id, state_code }: VideoDownloadTask): Promise<void> =>
  state_code === queued || state_code === running ? host.downloads.pause([id]) : host.downloads.resume([id]);

/** Plays what is there. A file that somebody else has removed is offered again. */
async function play({ id, video_filename }: VideoDownloadTask): Promise<void> {
  // A failing `stat` counts as a missing file, so both cases end in the question below and not in
  // an error.
  if (await host.files.stat(video_filename).catch(() => null))
    return void navigator.push('/download_player', { filename: video_filename });
  // Only handed to the dialog here, not run. It resumes the existing task by its id and creates no
  // second one.
  const fetchAgain = () => void host.downloads.resume([id]);
  await KxDialog.showCustomDialog(fetchAgain, { text: '文件可能已经被删除，是否重新下载？', yes: '重新下载' });
}

const { instance: queue } = DownloadQueueService;
/**
 * The methods are stored as values and later called as bare functions with the id, so they cannot
 * count on `this` being `queue` through the call. Entries added here must work that way too.
 */
const moves: SheetChoice<(id: string) => Promise<void>>[] = [
  { value: queue.moveToTop, label: '移到最前', note: '下一个开始下载', icon: ArrowUpToLine, hue: 'var(--brand)' },
  { value: queue.moveUp, label: '上移一位', icon: ArrowUp, hue: 'var(--calm)' },
  { value: queue.moveDown, label: '下移一位', icon: ArrowDown, hue: 'var(--wait)' },
  { value: queue.moveToBottom, label: '移到最后', icon: ArrowDownToLine },
];

async function confirmDelete(id: string, title: string): Promise<void> {
  // Anything but a yes ends here, before a file is touched.
  if (!(await KxDialog.ask({ text: `确定删除"${title}"吗？`, yes: '删除' }))) return;
  // `deleteDownloadTasks` answers undefined when nothing is left behind, so `rest` is set only if
  // the file could not be removed, and its text is then shown.
  const rest = await runWithLoading('正在删除...', () => deleteDownloadTasks([id]));
  if (rest) ToastService.error(rest.failure);
}

async function showMenu({ id, title }: VideoDownloadTask): Promise<void> {
  // Takes id and title from this task and ignores the id it is called with, so it fits into one
  // list with the moves.
  const remove = { value: () => confirmDelete(id, title), label: '删除任务', icon: Trash2, hue: 'var(--brand)' };
  const run = await choose(title, [...moves, remove]);
  // Without a choice `run` is undefined and nothing happens.
  await run?.(id);
}

/** One download: how far it is, and the way to watch it, stop it or let it go on. */
export const DownloadCard = memo(({ task, choice }: { task: VideoDownloadTask; choice: Choice<string> }) => {
  // `state` is only shown as text, while decisions rest on `state_code`. `process` is a fraction:
  // 0.427 shows as 42%, and 0.999 as 99%, since rounding down keeps 100% from appearing early; at
  // 0 the figure is left out. `memo` compares `task` and `choice` by identity, so progress must
  // come as a new task object to be drawn.
  const { id, title, duration, process, state, state_code, cover_filename, cover_url, islongvideo, size } = task;
  const isDone = state_code === done;
  const veil = veils[state_code];
  const hold = useHold(() => void showMenu(task));
  // Turns milliseconds into whole seconds, 90500 into 91. A duration of 0 or less becomes
  // undefined, so the cover is not given a length of zero.
  const seconds = duration > 0 ? Math.round(duration / 1000) : undefined;
  return (
    <ChoosableRow choice={choice} id={id} label={title} className={styles.card}>
      <article className={styles.task} aria-label={title} {...hold}>
        {isDone && (
          <button type="button" className={styles.open} aria-label={`播放${title}`} onClick={() => void play(task)} />
        )}
        <Cover
          path={cover_filename || cover_url}
          seconds={seconds}
          className={`${styles.cover} ${islongvideo ? '' : styles.high}`}
        >
          {isDone ? (
            <span className={styles.done}>
              <Icon of={Check} size={11} />
            </span>
          ) : (
            veil && (
              <button
                type="button"
                className={styles.veil}
                aria-label={`${veil.action}${title}`}
                onClick={() => void toggle(task)}
              >
                <span className={styles.ring} style={{ '--part': process } as CSSProperties}>
                  <Icon of={veil.icon} size={16} />
                </span>
                <span>{veil.word}</span>
              </button>
            )
          )}
        </Cover>
        <div className={styles.about}>
          <Title>{title}</Title>
          <p>
            <StateChip look={isDone ? 'good' : (veil?.look ?? 'off')}>
              {isDone ? FormatUtils.formatFileSize(size) : state}
            </StateChip>
            {!isDone && process > 0 && <b>{Math.floor(process * 100)}%</b>}
          </p>
        </div>
        <IconButton label={`管理${title}`} className={styles.grip} onClick={() => void showMenu(task)}>
          <Icon of={GripVertical} size={18} />
        </IconButton>
      </article>
    </ChoosableRow>
  );
});
