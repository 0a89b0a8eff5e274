/*
 * Shows the reviews of a chapter from a paged list that the caller owns. The section subscribes to
 * that list, so rows, loading state and failure all arrive through the store, while the total in
 * the heading is passed in separately and may exceed the rows loaded so far. One button fetches
 * further pages and also serves as the retry after a failure.
 */
import type { Ref } from 'react';
import { useStore } from '@/core/state/use_store';
import type { Comment } from '@/domain/models/community';
import { EmojiText } from '@/kit/emoji/emoji_text';
import type { PagedList } from '@/kit/paged/paged_list';
import { ToastService } from '@/kit/toast/toast_service';
import { Heading, NameLine, Words } from '@/kit/widgets/rows';
import { CommunityAvatar } from '../people/community_avatar';
import { openPerson } from '../people/open_person';
import styles from './novel_reviews.module.css';

interface NovelReviewsProps {
  ref: Ref<HTMLElement>;
  /** All there are. */
  count: number;
  list: PagedList<Comment>;
}

/** What readers say about a chapter. */
export function NovelReviews({ ref, count, list }: NovelReviewsProps) {
  const { items, loading, ended, failure } = useStore(list);
  const isLoading = loading !== 'none';
  const more = async () => {
    // A failed first load leaves no rows to continue from, so the retry refreshes instead of
    // asking for more.
    await (items.length > 0 ? list.loadMore() : list.refresh());
    // Read from the list again, because `failure` still holds the value of the render in which the
    // button was pressed.
    if (list.state.failure) ToastService.error(list.state.failure);
  };
  return (
    <section ref={ref} className={styles.reviews}>
      <Heading>读者高热度书评 ({count}条)</Heading>
      {items.map((review, index) => (
        <Review key={list.keyOf(review)} review={review} floor={index + 1} />
      ))}
      {items.length === 0 && !isLoading && failure === undefined && (
        <p className={styles.none}>还没有书评，来写第一条吧</p>
      )}
      {(!ended || failure !== undefined) && (
        <button type="button" className={styles.more} disabled={isLoading} onClick={() => void more()}>
          {isLoading ? '加载中…' : '加载更多书评'}
        </button>
      )}
    </section>
  );
}

function Review({ review, floor }: { review: Comment; floor: number }) {
  const { user_id, is_virtual, avatar, content } = review;
  // An empty name falls back too, not just a missing one.
  const name = review.display_name || '读者';
  const face = <CommunityAvatar userId={user_id} avatar={avatar} />;
  // Virtual authors and those without a positive id get a bare avatar, as there is no page to
  // open.
  return (
    <article className={styles.review}>
      {user_id > 0 && !is_virtual ? (
        <button type="button" aria-label={`${name}的主页`} onClick={() => openPerson({ user_id })}>
          {face}
        </button>
      ) : (
        face
      )}
      <div>
        <NameLine className={styles.by}>
          <Words>{name}</Words>
          {is_virtual && <i>系统</i>}
          <small>{floor}楼</small>
        </NameLine>
        <p className={styles.words}>
          <EmojiText size={20}>{content}</EmojiText>
        </p>
      </div>
    </article>
  );
}
