/*
 * Lists what the viewer has published, one kind at a time, in pages. Each kind has a factory that
 * makes a PagedList from its own request and model, and a component that keeps one such list and
 * hands it to PagedListView with a function that draws a row. The exported component only chooses
 * between threads and videos, and tells the videos whether they are long.
 */
import { useState } from 'react';
import { CommunityAPI } from '@/core/services/api/api_community';
import { VideoAPI } from '@/core/services/api/api_video';
import { Thread } from '@/domain/models/community';
import { VideoModel } from '@/domain/models/video';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { showPublishMenu } from './publish_menu';
import { ThreadWorkCard } from './thread_work_card';
import { VideoWorkCard } from './video_work_card';
import styles from './works_list.module.css';

const publish = { text: '去发布', run: showPublishMenu };
const failed = '加载失败';

const videosOf = (long: boolean) =>
  new PagedList<VideoModel>({
    // The first load comes without a cursor and starts at 0. A page that cannot be read as an
    // answer falls back on the shared failure text.
    load: async (cursor = 0) => answerPage(await VideoAPI.getMyList(long, cursor), 'list', VideoModel.fromJson, failed),
    // The hash names a video, and the id steps in where the hash is empty. Threads do it the other
    // way round.
    key: ({ id, hash }) => hash || id,
    shows: ['works'],
  });

const threads = () =>
  new PagedList<Thread>({
    load: async (cursor = 0) => answerPage(await CommunityAPI.getMyList(cursor), 'list', Thread.fromApiPost, failed),
    key: ({ id, hash }) => id || hash,
    shows: ['works'],
  });

/**
 * Kept outside the components so that the row function stays the same one from render to render.
 */
const drawVideo = (video: VideoModel) => <VideoWorkCard video={video} />;
const drawThread = (thread: Thread) => <ThreadWorkCard thread={thread} />;

function MyVideos({ long }: { long: boolean }) {
  // The factory runs on the first render only, so the pages survive later renders. A later change
  // of long would alter the texts but not the list, hence one instance has to stay with one kind.
  const [list] = useState(() => videosOf(long));
  const emptyText = long ? '还没有发布长视频' : '还没有发布短视频';
  return (
    <PagedListView
      list={list}
      row={drawVideo}
      estimate={long ? 151 : 169}
      rowsClassName={styles.rows}
      emptyText={emptyText}
      emptyAction={publish}
    />
  );
}

function MyThreads() {
  const [list] = useState(threads);
  return (
    <PagedListView
      list={list}
      row={drawThread}
      estimate={156}
      rowsClassName={styles.rows}
      emptyText="还没有发布动态"
      emptyAction={publish}
    />
  );
}

export type WorkKind = 'longvideo' | 'shortvideo' | 'thread';

/** What the viewer has published of one kind, the newest first. */
export const MyVideoListPage = ({ kind }: { kind: WorkKind }) =>
  kind === 'thread' ? <MyThreads /> : <MyVideos long={kind === 'longvideo'} />;
