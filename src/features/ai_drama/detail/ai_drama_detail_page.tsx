/*
 * Shows one drama and leads into playing it. The page owns a controller, loads it on mount and
 * again when purchases, membership or history change, and draws an error, a skeleton or the drama
 * from its state. Both ways to play end in controller.play: the wide button hands over no episode
 * number, the episode sheet hands over the chosen one. Favourites go past this controller, through
 * the shared marks and actions.
 */
import { LayoutGrid, Star } from 'lucide-react';
import { useEffect } from 'react';
import type { RouteProps } from '@/core/router/page';
import { useRenewal } from '@/core/router/use_renewal';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { marks, useMark } from '@/core/state/viewer_marks';
import { AiDramaDetail } from '@/domain/models/ai_drama/detail';
import { AiDrama } from '@/domain/models/ai_drama/drama';
import { Arrival } from '@/kit/widgets/arrival';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { PlayMark } from '@/kit/widgets/own_icons';
import { Words } from '@/kit/widgets/rows';
import { Skeleton, SkeletonLoader } from '@/kit/widgets/skeleton';
import { ErrorView } from '@/kit/widgets/status_view';
import { AiDramaNav } from '@/shared/dramas/ai_drama_nav';
import { AiDramaAuthorRow } from '@/shared/dramas/author_row';
import { dramaActions } from '@/shared/dramas/drama_actions';
import { AiDramaPoster } from '@/shared/dramas/drama_poster';
import { aiDramaFormatHeat } from '@/shared/dramas/drama_texts';
import { AiDramaEpisodeSheet } from '../episodes/episode_sheet';
import { AiDramaSecondaryScaffold } from '../widgets/drama_scaffold';
import { AiDramaDetailController } from './ai_drama_detail_controller';
import styles from './ai_drama_detail_page.module.css';

/** What a drama is about, and the way into it. */
export function AiDramaDetailPage({ args }: RouteProps<'/ai_drama/detail'>) {
  // Without a drama id the controller is made with 0, so the page still mounts and the outcome is
  // left to load.
  const controller = useOwned(() => new AiDramaDetailController(args?.dramaId ?? 0));
  useEffect(() => {
    void controller.load();
  }, [controller]);
  // Also for the episode at which the viewer has arrived.
  useRenewal(['purchases', 'membership', 'history'], () => controller.load());
  const { detail, error } = useStore(controller);
  // A non-empty error wins over a detail that is already there; the empty string stands for no
  // error. The drama is drawn by a function, so detail! is not read until Arrival calls it.
  return (
    <AiDramaSecondaryScaffold title="短剧详情" scrolls>
      {error !== '' ? (
        <ErrorView text={error} retry={() => void controller.load()} />
      ) : (
        <Arrival isComing={!detail} soon={<DetailSoon />}>
          {() => <Detail detail={detail!} onPlay={(episodeNo) => controller.play(episodeNo)} />}
        </Arrival>
      )}
    </AiDramaSecondaryScaffold>
  );
}

/**
 * Borrows the detail, head and more classes of the real content, so both share one layout. When
 * the sections of Detail change, these blocks have to follow, or the page can jump as the drama
 * arrives.
 */
const DetailSoon = () => (
  <Skeleton className={styles.detail}>
    <div className={styles.head}>
      <SkeletonLoader width={110} height={146} radius={10} />
      <div>
        <SkeletonLoader width={120} height={28} />
        <SkeletonLoader width={80} height={20} />
        <SkeletonLoader width={90} height={20} />
        <SkeletonLoader width={70} height={20} />
      </div>
    </div>
    <SkeletonLoader width={190} height={28} radius={14} />
    <SkeletonLoader height={44} radius={22} />
    <div className={styles.more}>
      <SkeletonLoader height={44} radius={22} />
      <SkeletonLoader height={44} radius={22} />
    </div>
    <SkeletonLoader height={150} radius={14} />
  </Skeleton>
);

function Detail({ detail, onPlay }: { detail: AiDramaDetail; onPlay: (episodeNo?: number) => void }) {
  const { drama, episodes } = detail;
  const { id, title, author, type, tags, intro, actors } = drama;
  // Undefined when the drama has no episodes; the play and the episode buttons are both disabled
  // then.
  const [first] = episodes;
  // Decides the label of the wide button: with episode 7 here it reads 继续观看 第7集, with undefined
  // 开始观看. A drama without episodes reads 暂无可播放剧集 whatever this holds.
  const next = AiDramaDetail.resumeEpisode(detail);
  // The button below asks for the opposite of this value, so what is shown and what is requested
  // have to come from the same place, not from drama.isFavorite directly.
  const isFavorite = useMark(marks.favouritedDrama(id), drama.isFavorite);

  // Runs from a button that is disabled without episodes, which is what makes the assertion on
  // next ?? first hold. Another caller would have to keep to that.
  const select = async () => {
    const current = (next ?? first)!.episodeNo;
    const words = <p className={styles.intro}>{intro || '暂无简介'}</p>;
    const chosen = await AiDramaEpisodeSheet.show({ drama, episodes, current, intro: words });
    // Closing the sheet without a choice gives undefined. Passing that on would start playback
    // just as the wide button does.
    if (chosen !== undefined) onPlay(chosen);
  };

  // Tags go through a Set because each tag is also the key of its list item, and a repeated one
  // would give two items the same key. First places are kept: a, b, a becomes a, b.
  return (
    <div className={styles.detail}>
      <section className={styles.head}>
        <AiDramaPoster drama={drama} className={styles.poster} />
        <div>
          <h2>{title}</h2>
          {author && <AiDramaAuthorRow author={author} />}
          <p>{AiDrama.episodeCountLabel(drama)}</p>
          <p>热度 {aiDramaFormatHeat(drama.playCount)}</p>
          {type && <p>{type.name}</p>}
        </div>
      </section>
      {tags.length > 0 && (
        <ul className={styles.tags}>
          {[...new Set(tags)].map((tag) => (
            <li key={tag}>
              <button type="button" onClick={() => void AiDramaNav.toTagOf(drama, tag)}>
                <Words>{tag}</Words>
              </button>
            </li>
          ))}
        </ul>
      )}
      <Button wide disabled={!first} data-testid="ai_drama_detail_play" onClick={() => onPlay()}>
        {first && <Icon of={PlayMark} size={18} />}
        {!first ? '暂无可播放剧集' : next ? `继续观看 第${next.episodeNo}集` : '开始观看'}
      </Button>
      <div className={styles.more}>
        <Button look="plain" disabled={!first} data-testid="ai_drama_detail_episodes" onClick={() => void select()}>
          <Icon of={LayoutGrid} size={18} />
          选集
        </Button>
        <Button
          look="plain"
          aria-pressed={isFavorite}
          data-testid="ai_drama_detail_favorite"
          onClick={() => void dramaActions.favorite(id, !isFavorite)}
        >
          <Icon of={Star} size={18} filled={isFavorite} className={isFavorite ? styles.kept : ''} />
          {isFavorite ? '取消收藏' : '收藏'}
        </Button>
      </div>
      <section className={styles.about}>
        <h3>剧情简介</h3>
        <p>{intro || '暂无简介'}</p>
        {actors.length > 0 && <p>演员：{actors.join('、')}</p>}
      </section>
    </div>
  );
}
