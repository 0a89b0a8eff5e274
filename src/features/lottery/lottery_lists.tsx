/*
 * Holds two sample lists, the winners' reviews and the viewer's purchases. Both take their length
 * from the service's category list, whose contents are ignored: a row is nothing but its place. In
 * the purchases that place picks the state shown, while the reviews all look alike. Each page
 * creates its own list once and keeps it while mounted.
 */
import { useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { OtherAPI } from '@/core/services/api/api_other';
import { PagedList } from '@/kit/paged/paged_list';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { Button } from '@/kit/widgets/button';
import { Scaffold } from '@/kit/widgets/scaffold';
import styles from './lottery_lists.module.css';
import { LotteryReviewItem, Progress, SampleTitle } from './parts';
import { sample } from './sample';

/**
 * The place counts from 0 through all pages, not within one page.
 */
interface Row {
  place: number;
}

/** Each page holds as many samples as the service has categories. */
const createList = () =>
  new PagedList<Row>({
    // Unique across pages because load counts on from first.
    key: ({ place }) => place,
    async load(first = 0) {
      const { code, data, error } = await OtherAPI.getCategoryList();
      // Any code but 1 is a failure, and an empty error text falls back to 未知原因.
      if (code !== 1) return { failure: `明细加载失败：${error || '未知原因'}` };
      // An answer without a proper list counts as an empty page.
      const list = Array.isArray(data?.list) ? data.list : [];
      // With five categories, the first page gives places 0 to 4 and next 5; the second starts at
      // first = 5 and gives 5 to 9.
      return { items: list.map((_, place) => ({ place: first + place })), next: first + list.length };
    },
  });

const drawReview = () => <LotteryReviewItem />;

export function LotteryReviewListPage() {
  // The function itself is passed, so React calls it for the first drawing only and loaded rows
  // survive later ones.
  const [list] = useState(createList);
  return (
    <Scaffold title={<SampleTitle>中奖晒单</SampleTitle>} account scrolls={false}>
      <PagedListView list={list} row={drawReview} estimate={500} rowsClassName={styles.reviews} emptyText="暂无数据" />
    </Scaffold>
  );
}

/**
 * Places missing here, such as 0 and 3, fall back to 进行中.
 */
const states = { 1: '开奖中', 2: '未中奖' } as Record<number, string>;
const lookOf = { 1: styles.drawing, 2: styles.lost } as Record<number, string | undefined>;

/**
 * The button has no content of its own, so its aria-label names the product and the state.
 */
const drawRecord = ({ place }: Row) => (
  <article className={styles.record}>
    <button type="button" aria-label={`${sample.product}，${states[place] ?? '进行中'}`} onClick={open} />
    <div className={styles.product}>
      <span>
        <KxCachedImage path={sample.productPicture} radius={8} />
        <b className={lookOf[place]}>{states[place] ?? '进行中'}</b>
        {place === 1 && <b className={styles.drawing}>已参与</b>}
      </span>
      <div>
        <h2>{sample.product}</h2>
        <p>
          本次参与 <b className={styles.red}>8人次</b>
        </p>
      </div>
    </div>
    <Outcome place={place} />
  </article>
);

const open = () => void navigator.push('/lottery');

/**
 * Follows the same places as states: 1 is being drawn, 2 is lost and names the winner, the rest
 * show progress. Change both together, or the badge and the outcome disagree.
 */
function Outcome({ place }: Row) {
  if (place === 1)
    return (
      <div className={styles.outcome}>
        <span className={styles.clock}>00:00:54 87</span>
        开奖中
      </div>
    );
  if (place === 2)
    return (
      <div className={`${styles.outcome} ${styles.winner}`}>
        <p>
          获得者 <b>{sample.person}</b>
        </p>
        <p>
          幸运码 <b className={styles.red}>10007654</b>
        </p>
      </div>
    );
  return (
    <div className={styles.outcome}>
      <Progress percent={sample.reached} />
      共需8000人次
      <Button size="small" look="tint">
        追加
      </Button>
    </div>
  );
}

export function MyLotteryPage() {
  const [list] = useState(createList);
  return (
    <Scaffold title={<SampleTitle>购买记录</SampleTitle>} account scrolls={false}>
      <PagedListView list={list} row={drawRecord} estimate={173} emptyText="暂无数据" />
    </Scaffold>
  );
}
