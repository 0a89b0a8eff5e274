/*
 * Draws one chapter from the state of its controller: the reader once there is a novel, an error
 * with a retry if none could be loaded, and a skeleton until then. The reader sets text and
 * reviews under a bar that shrinks as the page scrolls, with a dock at the foot. Buttons in the
 * chapter call the controller, whose new state comes back through useStore. A reward given from
 * the dock has the controller load both chapter and reviews again.
 */
import { Gift, KeyRound, LockKeyhole, MessageCircle, Search, ThumbsUp } from 'lucide-react';
import { type Ref, type UIEvent, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { type RouteProps, useEntry } from '@/core/router/page';
import { useRenewal } from '@/core/router/use_renewal';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { marks, useLikes } from '@/core/state/viewer_marks';
import { FormatUtils } from '@/core/utils/format_utils';
import type { Thread } from '@/domain/models/community';
import type { NovelItem } from '@/domain/models/novel';
import { BackButton } from '@/kit/widgets/back_button';
import { Button, IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Later } from '@/kit/widgets/later';
import { NameLine, Words } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { Skeleton, SkeletonLoader } from '@/kit/widgets/skeleton';
import { ErrorView } from '@/kit/widgets/status_view';
import { viewerActions } from '../people/viewer_actions';
import { commentsOn } from '../threads/comment_on_post';
import { GiftDialog } from '../threads/gift_dialog';
import { NovelController } from './novel_controller';
import styles from './novel_detail_page.module.css';
import { NovelReviews } from './novel_reviews';

/** One chapter to read. A locked one shows its beginning and its price. */
export function NovelDetailPage({ args }: RouteProps<'/novel/detail'>) {
  const controller = useOwned(() => new NovelController(args));
  const { novel, failure } = useStore(controller);
  // As load keeps the novel in state, the text stays in place while it is fetched again.
  useRenewal(['purchases'], () => controller.load());
  // Tested before the failure, so a failed reload doesn't take the text from someone who is
  // reading. The error view is for a chapter that never came.
  if (novel) return <Reader novel={novel} controller={controller} goesToReviews={args?.gotocomment === true} />;
  if (failure === undefined) return <NovelOnItsWay />;
  return (
    <Scaffold title="小说">
      <ErrorView text={failure} retry={() => void controller.load()} />
    </Scaffold>
  );
}

/** What a chapter looks like before its words are there. */
export const NovelOnItsWay = () => (
  <div className={styles.page}>
    <Top />
    <div className={styles.scroll}>
      <div className={`${styles.paper} ${styles.blank}`}>
        <Skeleton className={styles.soon}>
          <SkeletonLoader width={190} height={24} />
          <SkeletonLoader width={90} height={14} />
          {Array.from({ length: 18 }, (_, line) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: all lines are alike
            <SkeletonLoader key={line} width={line % 3 === 2 ? 210 : undefined} height={14} />
          ))}
        </Skeleton>
      </div>
    </div>
  </div>
);

function Top({ ref, title }: { ref?: Ref<HTMLElement>; title?: string }) {
  const entry = useEntry();
  // Skeleton and reader each have a bar of their own. When one gives way to the other, the cleanup
  // of the old bar runs before the effect of the new one, so the icons end up light.
  useLayoutEffect(() => {
    entry.barIcons.value = 'light';
    return () => {
      entry.barIcons.value = undefined;
    };
  }, [entry]);
  return (
    <header ref={ref} className={styles.top}>
      <div>
        <BackButton />
        <IconButton label="搜索小说" onClick={() => void navigator.push('/novel')}>
          <Icon of={Search} size={21} />
        </IconButton>
      </div>
      {title && <h1>{title}</h1>}
    </header>
  );
}

/** How far the bar shrinks, in design units. */
const shrinks = 66;

interface ReaderProps {
  novel: NovelItem;
  controller: NovelController;
  goesToReviews: boolean;
}

function Reader({ novel, controller, goesToReviews }: ReaderProps) {
  const top = useRef<HTMLElement>(null);
  const reviews = useRef<HTMLElement>(null);
  // Waits for the first render, since the section of the reviews is not in the ref before.
  useEffect(() => {
    if (goesToReviews) reviews.current?.scrollIntoView({ behavior: 'smooth' });
  }, [goesToReviews]);
  // Writes straight to the element of the bar and not to state, so scrolling doesn't render the
  // chapter and its reviews again.
  const shrink = ({ currentTarget: page }: UIEvent<HTMLElement>) => {
    // Turns design units into pixels: a page 393 wide needs 66 pixels of scrolling for the whole
    // way, one 786 wide needs 132.
    const way = (shrinks * page.clientWidth) / 393;
    // Runs from 0 at the top to 1 when the bar is at its smallest; 33 pixels of 66 give 0.5. The
    // limits hold it there when the page is pulled beyond its top or scrolled further down.
    const t = Math.min(1, Math.max(0, page.scrollTop / way));
    top.current!.style.setProperty('--t', String(t));
    // The limit above makes exactly 1 reachable, so the attribute stays on for the rest of the
    // page and goes when the bar starts to grow again.
    top.current!.toggleAttribute('data-over', t === 1);
  };
  // Made once, with the thread of the first render; a later load doesn't replace it. The ref is
  // read only when the callback runs, by which time the reviews are mounted.
  const [write] = useState(() =>
    commentsOn(novel.thread, () => reviews.current?.scrollIntoView({ behavior: 'smooth' })),
  );
  return (
    <div className={styles.page}>
      <Top ref={top} title={novel.isPaid || novel.contentLocked ? '付费章节详情页' : '免费章节详情页'} />
      <div className={styles.scroll} onScroll={shrink}>
        <Chapter novel={novel} controller={controller} />
        <div className={goesToReviews ? styles.sought : ''}>
          <NovelReviews ref={reviews} count={novel.thread.ext_info.comment_count} list={controller.reviews} />
        </div>
      </div>
      <Later>
        <Dock thread={novel.thread} onWrite={write} onRewarded={controller.renew} />
      </Later>
    </div>
  );
}

/**
 * Has three faces: an open chapter is just its text, a locked one that was paid for shows a wall
 * with a reload button, and any other locked one a wall with the price and the unlock button.
 */
function Chapter({ novel, controller }: { novel: NovelItem; controller: NovelController }) {
  // A price below 1 is one that could not be read: the tag then says only 付费 and the wall leaves
  // the sum out. The unlock button stays, because unlock asks for the price again.
  const { title, chapterTitle, content, contentLocked, priceFen, displayPriceText } = novel;
  // Here a failure only changes the waiting wall. Since load clears it first, a tap on reload
  // makes the button busy again until the answer is there.
  const { awaitsText, failure } = useStore(controller);
  const isOpen = !contentLocked;
  return (
    <article className={`${styles.paper} ${styles.chapter}`}>
      <h2>{chapterTitle}</h2>
      <NameLine apart className={styles.of}>
        <Words>{title}</Words>
        <b className={isOpen ? styles.free : ''}>
          {isOpen ? '免费公开' : priceFen > 0 ? `付费 ${displayPriceText} 金币` : '付费'}
        </b>
      </NameLine>
      {content.trim() !== '' && <p className={`${styles.text} ${contentLocked ? styles.fades : ''}`}>{content}</p>}
      {contentLocked && awaitsText && (
        <section className={styles.wall}>
          <p>{failure === undefined ? '已购买，正在加载完整正文' : '已购买，完整正文加载失败'}</p>
          <Button wide busy={failure === undefined} className={styles.buy} onClick={() => void controller.load()}>
            重新加载
          </Button>
        </section>
      )}
      {contentLocked && !awaitsText && (
        <section className={styles.wall}>
          <p>
            <Icon of={LockKeyhole} size={16} />
            本章为付费章节，需解锁观看
          </p>
          {priceFen > 0 && (
            <strong>
              {displayPriceText}
              <small> 金币</small>
            </strong>
          )}
          <Button wide className={styles.buy} onClick={() => void controller.unlock()}>
            <Icon of={KeyRound} size={18} />
            立即付费解锁
          </Button>
        </section>
      )}
    </article>
  );
}

interface DockProps {
  thread: Thread;
  onWrite: () => void;
  /**
   * Handed on to the gift dialog; a reward stands among the reviews, so they have to be fetched
   * anew.
   */
  onRewarded: () => void;
}

function Dock({ thread, onWrite, onRewarded }: DockProps) {
  const { hash, ext_info: info } = thread;
  // The button takes both its state and its number from here, and a tap asks for the opposite of
  // the state shown.
  const likes = useLikes(marks.likedThread(hash), info);
  return (
    <footer className={styles.dock}>
      <button
        type="button"
        aria-label="点赞"
        aria-pressed={likes.isOn}
        onClick={() => viewerActions.likeThread(hash, !likes.isOn)}
      >
        <Icon of={ThumbsUp} size={21} filled={likes.isOn} />
        {FormatUtils.formatNum(likes.count)}
      </button>
      <button type="button" aria-label="写书评" onClick={onWrite}>
        <Icon of={MessageCircle} size={21} />
        {FormatUtils.formatNum(info.comment_count)}
      </button>
      <Button size="middle" className={styles.reward} onClick={() => GiftDialog.show(thread, onRewarded)}>
        <Icon of={Gift} size={17} />
        打赏
      </Button>
    </footer>
  );
}
