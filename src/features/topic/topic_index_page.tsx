/*
 * Shows the videos of one topic as a paged list in two columns. The route's arguments are checked
 * by readTopic first, and without a usable topic the page shows an empty view and asks the service
 * for nothing.
 */
import { useState } from 'react';
import type { RouteProps } from '@/core/router/page';
import { OtherAPI } from '@/core/services/api/api_other';
import { VideoModel } from '@/domain/models/video';
import { isObject, looseInt } from '@/domain/parse';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { Scaffold } from '@/kit/widgets/scaffold';
import { EmptyView } from '@/kit/widgets/status_view';
import { ShortVideoCard } from '@/shared/cards/short_video_card';

interface Topic {
  id: number;
  name: string;
}

/**
 * Accepts arguments of unknown shape. A missing, unreadable, zero or negative id gives undefined;
 * a name that is no text is replaced by the general title.
 */
function readTopic(args: unknown): Topic | undefined {
  const topic = isObject(args) && isObject(args.topic) ? args.topic : undefined;
  const id = looseInt(topic?.id) ?? 0;
  return id > 0 ? { id, name: typeof topic?.name === 'string' ? topic.name : '话题' } : undefined;
}

/** The videos of one topic. */
export function TopicIndexPage({ args }: RouteProps<'/topic'>) {
  const topic = readTopic(args);
  return (
    <Scaffold title={topic?.name ?? '话题'} scrolls={false}>
      {topic ? <Videos topic={topic} /> : <EmptyView text="没有指定话题" />}
    </Scaffold>
  );
}

function Videos({ topic }: { topic: Topic }) {
  // Made once per mount, so the pages loaded so far survive a new render.
  const [list] = useState(
    () =>
      new PagedList<VideoModel>({
        key: ({ hash }) => hash,
        // The first page is asked for without a cursor, which becomes 0 here. An answer that fails
        // carries the message given last.
        load: async (cursor = 0) =>
          answerPage(await OtherAPI.getTopicVideo(topic.id, cursor, ''), 'list', VideoModel.fromJson, '视频加载失败'),
      }),
  );
  return (
    <PagedListView
      list={list}
      columns={2}
      estimate={299}
      emptyText="这个话题下还没有视频"
      row={(video: VideoModel, at) => <ShortVideoCard video={video} at={at} list={list} />}
    />
  );
}
