/*
 * Lists the sales of videos with their total above, for one video when the route names it and
 * otherwise for all. Pages come from the video service through a PagedList, and MoneyHistory draws
 * them with the totals and row functions below.
 */
import { CirclePlus, ReceiptText, Wallet } from 'lucide-react';
import { useState } from 'react';
import type { RouteProps } from '@/core/router/page';
import { VideoAPI } from '@/core/services/api/api_video';
import { Order } from '@/domain/models/order';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';
import { TotalsCard } from '@/shared/cards/ground_card';
import { yuan } from '@/shared/money/money';
import { MoneyHistory, MoneyRow, TimeNote } from '@/shared/money/money_history';

/**
 * Sums only the orders handed in, so prices of 500 and 300 give yuan 800 and a count of 2. The
 * loaded text is appended to both labels.
 */
const totals = (orders: readonly Order[], loaded: string) => (
  <TotalsCard
    ground="--money-income"
    icon={Wallet}
    label={`累计收益${loaded}`}
    value={`¥${yuan(orders.reduce((sum, { price }) => sum + price, 0))}`}
    totals={[{ icon: ReceiptText, label: `交易笔数${loaded}`, value: orders.length }]}
  />
);

const row = ({ description, create_time, price }: Order) => (
  <MoneyRow
    icon={CirclePlus}
    hue="--good"
    title={description}
    note={<TimeNote time={create_time} />}
    side={<b>+¥{yuan(price)}</b>}
  />
);

/** Every sale of one of the viewer's videos, or of all of them. */
export function VideoMyPaidOrderPage({ args }: RouteProps<'/my/video_paid_order'>) {
  // Without a video the service is asked with ID 0, and the title leaves out the video's name.
  const video = args?.video;
  // The initializer keeps one list for the page's lifetime, so a redraw neither loses the loaded
  // rows nor loads them again.
  const [list] = useState(
    () =>
      new PagedList<Order>({
        load: async (cursor = 0) =>
          answerPage(await VideoAPI.myPaidOrderList(video?.id ?? 0, cursor), 'records', Order.fromJson, '加载失败'),
        key: ({ id }) => id,
      }),
  );
  return (
    <MoneyHistory
      title={video ? `${video.title} - 收益明细` : '收益明细'}
      list={list}
      totals={totals}
      row={row}
      estimate={64}
      empty={{ title: '暂无收益记录', text: '当有用户购买您的视频时，收益将显示在这里' }}
    />
  );
}
