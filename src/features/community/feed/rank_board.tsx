/*
 * Shows one of three rankings as a page, with a leader card for rank 1 and compact cards for the
 * other ranks. The ranking decides which threads the controller loads, the style class of the
 * board, and the title, icon, unit and fallback count from rankStyles. A row gets its place from
 * its index; the card then lets a rank and a score that came with the post win over that place and
 * count.
 */
import { ChevronRight, Crown, Gift, Heart, type LucideIcon, MessageCircle } from 'lucide-react';
import { useCallback } from 'react';
import { navigator } from '@/core/router/navigator';
import { useOwned } from '@/core/state/use_owned';
import { Thread, type ThreadExtInfo } from '@/domain/models/community';
import { looseInt } from '@/domain/parse';
import { EmojiText } from '@/kit/emoji/emoji_text';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { RowsOnTheWay } from '@/kit/paged/rows_on_the_way';
import { Icon } from '@/kit/widgets/icon';
import { Scaffold } from '@/kit/widgets/scaffold';
import { Skeleton, SkeletonLoader } from '@/kit/widgets/skeleton';
import { CardFrame } from '@/shared/cards/card_frame';
import { hasFilm } from '@/shared/threads/thread_media';
import { ThreadListController, type ThreadRow } from '../thread_list/thread_list_controller';
import listStyles from '../thread_list/thread_list_page.module.css';
import styles from './rank_board.module.css';

export type Ranking = 'like' | 'comment' | 'reward';

interface RankStyle {
  title: string;
  icon: LucideIcon;
  unit: string;
  /**
   * Stands in for the score when the post brings no readable rank_score.
   */
  count: (info: ThreadExtInfo) => number;
}

const rankStyles: Readonly<Record<Ranking, RankStyle>> = {
  like: { title: '点赞榜', icon: Heart, unit: '赞', count: (info) => info.like_count },
  comment: { title: '评论榜', icon: MessageCircle, unit: '条评论', count: (info) => info.comment_count },
  reward: { title: '打赏榜', icon: Gift, unit: '次打赏', count: (info) => info.reward_count },
};

/**
 * The order of the tests matters: a novel that also has film is still labelled 小说, and film is
 * enough for 视频 whatever the content type says.
 */
const kindOf = (thread: Thread): string => {
  if (Thread.isNovel(thread)) return '小说';
  return hasFilm(thread) || Thread.contentType(thread) === 'video' ? '视频' : '图文';
};

const rowHeight = 84;

/** The first place and those after it. */
const soon = (
  <>
    <Skeleton className={styles.soon}>
      <SkeletonLoader height={160} radius={14} />
    </Skeleton>
    <RowsOnTheWay columns={1} estimate={rowHeight} className={listStyles.rows!} />
  </>
);

/** The posts that were liked, talked about or rewarded most. */
export function CommunityRankBoard({ ranking }: { ranking: Ranking }) {
  const controller = useOwned(() => new ThreadListController(ranking));
  // The index starts at 0, so the first row gets place 1.
  const draw = useCallback(
    ({ thread }: ThreadRow, index: number) => <CommunityRankCard thread={thread} place={index + 1} ranking={ranking} />,
    [ranking],
  );
  return (
    <Scaffold title={rankStyles[ranking].title} scrolls={false}>
      <PagedListView
        list={controller.rows}
        row={draw}
        onPull={controller.forget}
        estimate={rowHeight}
        className={`${styles.board} ${styles[ranking]}`}
        rowsClassName={listStyles.rows}
        loading={soon}
        emptyText="暂无上榜帖子"
        emptyAction={{ text: '刷新', run: controller.reload }}
      />
    </Scaffold>
  );
}

interface RankCardProps {
  thread: Thread;
  /** In the list; the service may name another rank. */
  place: number;
  ranking: Ranking;
}

function CommunityRankCard({ thread, place, ranking }: RankCardProps) {
  const { icon, unit, count } = rankStyles[ranking];
  // An absent or unreadable rank becomes 0, and what is below 1 gives way to the place in the
  // list: in the third row, rank 0 shows 3 while rank 7 shows 7.
  const named = looseInt(thread.post.rank) ?? 0;
  const rank = named >= 1 ? named : place;
  // With ?? instead of ||, a score of 0 that came with the post stays 0 and is not replaced by the
  // count. The 'en' locale groups the digits: 12345 reads 12,345.
  const score = (looseInt(thread.post.rank_score) ?? count(thread.ext_info)).toLocaleString('en');
  // Many posts have no title; their words say more than that there is a post.
  const title = thread.title.trim() || thread.content.trim() || '查看帖子';
  // Below id 1 there is no thread to push; open is then undefined, and the arrows in both kinds of
  // card disappear with it.
  const open = thread.id >= 1 ? () => void navigator.push('/thread', { post_id: thread.id }) : undefined;
  const words = (
    <div className={styles.words}>
      <h3>
        <EmojiText>{title}</EmojiText>
      </h3>
      <span className={styles.kind}>{kindOf(thread)}</span>
    </div>
  );
  // Tests the rank, not the place, so a post that the service names first gets the leader card in
  // whichever row it stands.
  if (rank === 1)
    return (
      <CardFrame label={`第 1 名 ${title}`} className={styles.leader} onPress={open}>
        <p>
          <span className={styles.crown}>
            <Icon of={Crown} size={14} filled />第 1 名
          </span>
          <b>
            {score} <small>{unit}</small>
            {open && <Icon of={ChevronRight} size={16} />}
          </b>
        </p>
        {words}
        <i aria-hidden>TOP 1</i>
      </CardFrame>
    );
  // Ranks 2 and 3 add silver and bronze; from 4 on the number has no extra class.
  return (
    <CardFrame label={`第 ${rank} 名 ${title}`} className={styles.card} onPress={open}>
      <span className={`${styles.place} ${rank === 2 ? styles.silver : rank === 3 ? styles.bronze : ''}`}>{rank}</span>
      {words}
      <span className={styles.score} title={`${score} ${unit}`}>
        <Icon of={icon} size={13} />
        {score}
      </span>
      {open && <Icon of={ChevronRight} size={16} className={styles.on} />}
    </CardFrame>
  );
}
