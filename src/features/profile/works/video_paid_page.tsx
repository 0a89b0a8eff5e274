/*
 * Shows what the viewer's paid videos have earned: totals on top, then a card for each video. The
 * rows come page by page from the video service into one PagedList, and MoneyRows draws them with
 * the totals and row functions. From a card the user can play the video or move on to its separate
 * sales, and an empty list offers the way to uploading.
 */
import { ChevronRight, CircleDollarSign, Clock, Film, UsersRound } from 'lucide-react';
import { useState } from 'react';
import { coverPath } from '@/core/foundation/picture_source';
import { goOrReturn } from '@/core/router/go';
import { navigator } from '@/core/router/navigator';
import { VideoAPI } from '@/core/services/api/api_video';
import { FormatUtils } from '@/core/utils/format_utils';
import { isShort, VideoModel } from '@/domain/models/video';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';
import { Icon } from '@/kit/widgets/icon';
import { Mark } from '@/kit/widgets/marks';
import { Card } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { Cover } from '@/shared/cards/cover';
import { TotalsCard } from '@/shared/cards/ground_card';
import { LedgerAction } from '@/shared/money/ledger_action';
import { price as priceText, yuan } from '@/shared/money/money';
import { MoneyRows } from '@/shared/money/money_history';
import { playVideo } from '@/shared/player/open_video';
import styles from './video_paid_page.module.css';

/**
 * The field is limited to the two that can be added up. The sum starts at 0, so an empty list
 * gives 0 rather than an error.
 */
const sumOf = (videos: readonly VideoModel[], field: 'all_paid' | 'buy_count') =>
  videos.reduce((sum, video) => sum + video[field], 0);

/**
 * Everything here is reckoned from the videos handed in: two videos with 3 and 5 buyers show 2部
 * and 8人. The loaded text is appended to each label, so a caller can mark how far the figures
 * reach.
 */
const totals = (videos: readonly VideoModel[], loaded: string) => (
  <TotalsCard
    ground="--money-income"
    icon={CircleDollarSign}
    label={`累计视频收益${loaded}`}
    value={`¥${yuan(sumOf(videos, 'all_paid'))}`}
    totals={[
      { icon: Film, label: `收费视频${loaded}`, value: `${videos.length}部` },
      { icon: UsersRound, label: `总购买人数${loaded}`, value: `${sumOf(videos, 'buy_count')}人` },
    ]}
  />
);

/**
 * Two buttons side by side rather than one inside the other, as HTML does not allow nested
 * buttons. The upper one plays the video; the lower one passes the whole video to the sales page,
 * which takes the ID for its request and the title for its heading. A short video shows no
 * duration on its cover.
 */
function PaidVideoCard({ video }: { video: VideoModel }) {
  const { title, image, duration, played, price, add_time, buy_count, all_paid } = video;
  return (
    <Card className={styles.card}>
      <button type="button" className={styles.film} onClick={() => playVideo(video)}>
        <Cover
          className={styles.cover}
          path={coverPath(image, 1)}
          plays={played}
          seconds={isShort(video) ? undefined : duration}
          mark={<Mark look="amber">¥{priceText(price)}</Mark>}
        />
        <span className={styles.words}>
          <b>{title.trim()}</b>
          <span>
            <Icon of={Clock} size={13} />
            {FormatUtils.formatDay(add_time)}
          </span>
        </span>
      </button>
      <button
        type="button"
        className={styles.sums}
        onClick={() => void navigator.push('/my/video_paid_order', { video })}
      >
        <span>
          购买人数<b>{buy_count}人</b>
        </span>
        <span>
          总收益<b className={styles.money}>¥{yuan(all_paid)}</b>
        </span>
        <Icon of={ChevronRight} size={16} />
      </button>
    </Card>
  );
}

/**
 * Defined outside the page, so the list receives the same function on every draw.
 */
const row = (video: VideoModel) => <PaidVideoCard video={video} />;

/** What each of the viewer's paid videos has earned. */
export function VideoMyPaidPage() {
  // Made once by the initializer and kept across redraws, together with the rows it has loaded.
  const [list] = useState(
    () =>
      new PagedList<VideoModel>({
        // The first page is asked for without a cursor, which becomes 0. Later cursors are passed
        // on to the service unchanged.
        load: async (cursor = 0) =>
          answerPage(await VideoAPI.myPaidList(cursor), 'records', VideoModel.fromJson, '加载失败'),
        // The hash identifies a video when there is one; an empty hash falls back on the ID, since
        // videos sharing an empty key could not be told apart.
        key: ({ id, hash }) => hash || id,
        shows: ['works'],
      }),
  );
  return (
    <Scaffold account title="视频收益" scrolls={false} actions={<LedgerAction />}>
      <MoneyRows
        list={list}
        totals={totals}
        row={row}
        estimate={154}
        empty={{
          title: '暂无收费视频',
          text: '上传收费视频开始赚取收益',
          action: { text: '去上传', run: goOrReturn('/upload/selectvideo') },
        }}
      />
    </Scaffold>
  );
}
