/*
 * Lists the bought videos of one kind, long or short, under a card with their number and the money
 * spent. Each kind is described by a constant with its name, icon, cover size and way of opening,
 * and the rest of the code reads these instead of asking for the kind again. The paged list
 * fetches the records, and the money rows draw them.
 */
import { CirclePlay, Film } from 'lucide-react';
import { useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { useEntry } from '@/core/router/page';
import { VideoAPI } from '@/core/services/api/api_video';
import { BuyVideo } from '@/domain/models/buy_video';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';
import { OwnedMark } from '@/kit/widgets/marks';
import { Card } from '@/kit/widgets/rows';
import { TotalsCard } from '@/shared/cards/ground_card';
import { VideoRow } from '@/shared/cards/video_row';
import { yuan } from '@/shared/money/money';
import { MoneyRows, TimeNote } from '@/shared/money/money_history';
import { openVideo } from '@/shared/player/open_video';
import styles from './buy_list_page.module.css';

const long = {
  name: '长视频',
  icon: Film,
  ground: '--money-bank',
  cover: { width: 130, height: 80 },
  // A long video is opened by the shared helper, a short one goes straight to its own player
  // route.
  open: ({ video }: BuyVideo) => void openVideo(video),
} as const;

const short = {
  name: '短视频',
  icon: CirclePlay,
  ground: '--money-nx',
  cover: { width: 90, height: 110 },
  open: ({ video }: BuyVideo) => void navigator.push('/shortvideo_player', { videoModel: video }),
} as const;

/**
 * Takes the kind first and gives back the function that draws a row. A purchase with a price of 0
 * shows no price, only its time.
 */
const rowOf =
  ({ cover, open }: typeof long | typeof short) =>
  (bought: BuyVideo) => (
    <Card className={styles.card}>
      <VideoRow video={bought.video} {...cover} mark={<OwnedMark />} onPress={() => open(bought)}>
        {bought.pay_price > 0 && <b className={styles.price}>¥{yuan(bought.pay_price)}</b>}
        <TimeNote time={bought.pay_time} />
      </VideoRow>
    </Card>
  );
/**
 * Built once for the module, so the list gets the same function on every draw.
 */
const longRow = rowOf(long);
const shortRow = rowOf(short);

/** The long or the short videos that the person has bought. */
export function BuyVideoListPage({ isLong }: { isLong: boolean }) {
  const entry = useEntry();
  const kind = isLong ? long : short;
  // The list is made on the first draw and keeps the kind it had then, so one mounted page must
  // not switch isLong. The tabs use a separate element for each kind.
  const [list] = useState(
    () =>
      new PagedList<BuyVideo>({
        load: async (cursor = 0) =>
          answerPage(await VideoAPI.buyList(isLong, cursor), 'records', BuyVideo.fromJson, '加载失败'),
        key: ({ id }) => id,
        shows: ['purchases'],
      }),
  );
  // The estimated row height is the cover's plus 24: 104 for long videos and 134 for short ones. A
  // change of cover size carries over by itself. The sum spent covers the rows passed in, in fen
  // until yuan formats it.
  return (
    <MoneyRows
      list={list}
      row={isLong ? longRow : shortRow}
      estimate={kind.cover.height + 24}
      totals={(rows, loaded) => (
        <TotalsCard
          ground={kind.ground}
          icon={kind.icon}
          label={`已购${kind.name}${loaded}`}
          value={`${rows.length} 部`}
          aside={{
            label: `累计消费${loaded}`,
            value: `¥${yuan(rows.reduce((sum, { pay_price }) => sum + pay_price, 0))}`,
          }}
        />
      )}
      empty={{
        title: '暂无购买记录',
        text: `您还没有购买过${kind.name}`,
        action: { text: '去发现', run: () => entry.close() },
      }}
    />
  );
}
