/*
 * Shows a paged list of who commented on, liked or posted what, with a fixed introduction on top.
 * The list loads page by page through the community API, turns the entries into models and draws a
 * card for each. Cards lead to the person and to the thread when the ids for them are usable.
 */
import { navigator } from '@/core/router/navigator';
import { CommunityAPI } from '@/core/services/api/api_community';
import { useOwned } from '@/core/state/use_owned';
import { FormatUtils } from '@/core/utils/format_utils';
import { CommunityActivity } from '@/domain/models/community';
import { EmojiText } from '@/kit/emoji/emoji_text';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { Card } from '@/kit/widgets/rows';
import { EmptyView } from '@/kit/widgets/status_view';
import { CommunityAvatar } from '@/shared/people/community_avatar';
import { openPerson } from '@/shared/people/open_person';
import listStyles from '../thread_list/thread_list_page.module.css';
import styles from './activity_feed.module.css';
import introStyles from './feed_intro.module.css';

/**
 * The key is built from what happened: actor 7 liking post 12 at 5000 with no excerpt gives
 * "7,5000,like,12,". Entries that agree in all five fields share a key.
 */
const keyOf = ({ actor_user_id, occurred_at, event_type, post_id, comment_excerpt }: CommunityActivity) =>
  [actor_user_id, occurred_at, event_type, post_id, comment_excerpt].join();

const activities = () =>
  new PagedList<CommunityActivity>({
    key: keyOf,
    // The first page is asked for without a cursor and then starts at 0.
    load: async (cursor = 0) =>
      answerPage(await CommunityAPI.getActivity(cursor), 'list', CommunityActivity.fromJson, '加载失败'),
  });

/**
 * Defined outside the component, so the list gets the same function on each render.
 */
const drawActivity = (activity: CommunityActivity) => <CommunityActivityCard activity={activity} />;

/**
 * One element made at load time; it depends on no state, so it can be reused for each render.
 */
const intro = (
  <section className={`${introStyles.intro} ${introStyles.activity}`}>
    <div>
      <span>社区互动中心</span>
      <h2>最新用户互动与动态</h2>
      <p>实时查看社区内的点赞与精彩评论</p>
    </div>
  </section>
);

/** What people do in the community, as it happens. */
export function ActivityFeed() {
  const list = useOwned(activities);
  return (
    <PagedListView
      list={list}
      row={drawActivity}
      estimate={132}
      className={listStyles.list}
      rowsClassName={listStyles.rows}
      header={intro}
      empty={<EmptyView text="暂无内容，点击刷新" onTap={() => void list.refresh()} />}
    />
  );
}

/**
 * An event without an entry here is worded as having posted something.
 */
const verbs: Readonly<Record<string, string>> = { comment: '评论了', like: '点赞了' };
/**
 * A content type without an entry is called a picture-and-text post.
 */
const kinds: Readonly<Record<string, string>> = { novel: '小说', video: '视频' };

function CommunityActivityCard({ activity }: { activity: CommunityActivity }) {
  const { actor_user_id: actor, actor_name: name, occurred_at: time, event_type: event, post_id: post } = activity;
  // Used by both the face and the name, and only where the actor id is at least 1. Below that
  // there is no person to open, and both are drawn without a button.
  const openActor = () => openPerson({ user_id: actor });
  const face = <CommunityAvatar userId={actor} avatar={activity.actor_avatar} />;
  // Built once because it goes either into a button or, when the post id is below 1, into a plain
  // paragraph. A like on a video reads 点赞了视频帖 followed by the title.
  const deed = (
    <>
      {verbs[event] ?? '发布了'}
      {kinds[activity.content_type] ?? '图文'}帖：<b>《{activity.title}》</b>
    </>
  );
  // The time is divided by 1000 and rounded before formatting, so 1600 becomes 2, and a time of 0
  // is left out. An excerpt appears only for a comment that has text; a like shows none even if
  // the entry carries one.
  return (
    <Card className={styles.card}>
      {actor >= 1 ? (
        <button type="button" aria-label={`${name}的主页`} className={styles.face} onClick={openActor}>
          {face}
        </button>
      ) : (
        face
      )}
      <div className={styles.words}>
        <p className={styles.by}>
          {actor >= 1 ? (
            <button type="button" onClick={openActor}>
              {name}
            </button>
          ) : (
            <b>{name}</b>
          )}
          {time > 0 && <time>{FormatUtils.formatTime(Math.round(time / 1000))}</time>}
        </p>
        {post >= 1 ? (
          <button
            type="button"
            className={styles.deed}
            onClick={() => void navigator.push('/thread', { post_id: post })}
          >
            {deed}
          </button>
        ) : (
          <p className={styles.deed}>{deed}</p>
        )}
        {event === 'comment' && activity.comment_excerpt !== '' && (
          <div className={styles.excerpt}>
            <p>
              <EmojiText size={16}>{activity.comment_excerpt}</EmojiText>
            </p>
          </div>
        )}
      </div>
    </Card>
  );
}
