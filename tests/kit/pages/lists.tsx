/*
 * Shows video cards, a long paged list and loading skeletons with made-up data. `video` computes a
 * whole model from its id, so equal ids give equal cards and no list of fixtures has to be stored.
 * On the list page the footer buttons reach the loader through a ref: a button leaves a trouble
 * there, and the next load takes it away and acts on it.
 */
import { useRef, useState } from 'react';
import { VideoModel, VideoModelExtInfo } from '@/domain/models/video';
import { PagedList } from '@/kit/paged/paged_list';
import { PagedListView } from '@/kit/paged/paged_list_view';
import type { RefreshListHandle } from '@/kit/paged/refresh_list';
import { RowsOnTheWay } from '@/kit/paged/rows_on_the_way';
import { Strip } from '@/kit/sliding/strip';
import { Button } from '@/kit/widgets/button';
import { Heading } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { FloorSoon, PostSoon, RowSoon } from '@/shared/cards/skeleton';
import { VideoCard } from '@/shared/cards/video_card';
import { covers, tall } from '../samples';
import styles from './kit.module.css';

const titles = [
  '雪线之上：在海拔五千米守一片冰湖',
  '凌晨四点的面馆，一碗汤熬了三十年',
  '蓝调时刻：站在天台看一座城亮起来',
  '开进深秋',
];
const people = ['老周在路上', '阿禾的厨房', '夜行者阿岚', '公路日记'];
const tags = ['纪录片', '美食', '城市', '自驾'];

/**
 * The varying fields follow from the id, mostly by remainders. Id 8 gets title, person and tag 0,
 * a duration of 500 + 8 * 37 = 796, 63,352 plays and, because 8 % 5 is 3, the price 500. The id
 * must be a whole number from 0 up, or the array lookups find nothing.
 */
export const video = (id: number): VideoModel =>
  VideoModel.of({
    id,
    hash: `hash${id}`,
    image: covers[(id * 7) % covers.length]!,
    title: titles[id % 4]!,
    duration: 500 + id * 37,
    played: (id * 7919) % 1_300_000,
    price: id % 5 === 3 ? 500 : 0,
    ext_info: {
      ...VideoModelExtInfo.empty,
      user_id: id,
      user_name: people[id % 4]!,
      tags: [tags[id % 4]!],
      like_count: (id * 631) % 90_000,
    },
  });

export const Cards = () => (
  <Scaffold title="卡片">
    <div className={styles.cards}>
      <Heading onMore={() => {}}>山野纪实</Heading>
      <VideoCard look="large" video={video(4)} onPress={() => {}} />
      <div className={styles.pairs}>
        {[1, 2, 3, 7].map((id) => (
          <VideoCard key={id} video={video(id)} onPress={() => {}} />
        ))}
      </div>
      <Strip>
        {[3, 1, 2].map((id) => (
          <VideoCard key={id} look="tall" video={{ ...video(id), image: tall[id]! }} onPress={() => {}} />
        ))}
      </Strip>
      {[5, 8].map((id) => (
        <VideoCard key={id} look="row" video={video(id)} onPress={() => {}} />
      ))}
    </div>
  </Scaffold>
);

/**
 * Stands outside the component so that `row` keeps the same identity on every render of
 * `LongList`.
 */
const drawVideo = (one: VideoModel) => <VideoCard video={one} onPress={() => {}} />;

/** A list of any length; the buttons make the next answer fail or never come. */
export function LongList() {
  const handle = useRef<RefreshListHandle>(null);
  // A ref and not state: `load` is created once, together with the list, and would go on seeing
  // the first value of a state variable. The ref is read at the time of the call.
  const trouble = useRef<'none' | 'fails' | 'hangs'>('none');
  // Calling this during the render just makes the click handler; the trouble is set when the
  // button is pressed.
  const next = (what: 'fails' | 'hangs') => () => {
    trouble.current = what;
  };
  // The initializer runs once per mount, so the list and its loaded pages outlive later renders.
  const [list] = useState(
    () =>
      new PagedList<VideoModel>({
        key: ({ id }) => id,
        async load(cursor = 0) {
          const now = trouble.current;
          // Reset before the first await, so one press spoils one load and a retry goes through.
          trouble.current = 'none';
          // This promise never settles, so the lines below aren't reached and the load stays
          // pending.
          if (now === 'hangs') await new Promise(() => {});
          await new Promise((resolve) => setTimeout(resolve, 500));
          if (now === 'fails') return { failure: '网络连接超时' };
          // The following cursor, which hides the outer `next` in this block. Cursor 0 gives ids 1
          // to 40, cursor 1960 gives 1961 to 2000, and cursor 2000 gives an empty page because
          // 2040 is above the limit. That makes 2000 videos in fifty full pages.
          const next = cursor + 40;
          return { items: next > 2000 ? [] : Array.from({ length: 40 }, (_, at) => video(cursor + at + 1)), next };
        },
      }),
  );
  return (
    <Scaffold
      title="长列表"
      scrolls={false}
      actions={
        <Button size="small" look="plain" onClick={() => handle.current?.requestRefresh()}>
          刷新
        </Button>
      }
      footer={
        <div className={styles.row}>
          <Button size="small" look="plain" onClick={next('fails')}>
            下次失败
          </Button>
          <Button size="small" look="plain" onClick={next('hangs')}>
            下次不答
          </Button>
        </div>
      }
    >
      <PagedListView ref={handle} list={list} row={drawVideo} columns={2} failurePrefix="视频加载失败：" />
    </Scaffold>
  );
}

/**
 * The heights double as React keys, so no two of them may be equal.
 */
export const Skeletons = () => (
  <Scaffold title="骨架">
    {[
      { height: 690, row: <FloorSoon /> },
      { height: 100, row: <RowSoon look="ranked" /> },
      { height: 68, row: <RowSoon look="person" /> },
      { height: 380, row: <PostSoon /> },
    ].map(({ height, row }) => (
      <RowsOnTheWay key={height} columns={1} estimate={height} className="" row={row} />
    ))}
  </Scaffold>
);
