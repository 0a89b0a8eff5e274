/*
 * Shows a sample lottery draw: the prize in a collapsing header, three tabs below it, and a dock
 * with a count and a pay button. The texts and pictures come from sample and the fixed words here,
 * and the pay button only shows a toast. The tab position lives in the page and is handed to
 * CollapsingTabs, which asks for a panel by its place.
 */
import { type ReactNode, useState } from 'react';
import { CollapsingTabs } from '@/kit/collapsing/collapsing_tabs';
import { taking } from '@/kit/forms/edit';
import { TextInput } from '@/kit/forms/text_input';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { Carousel } from '@/kit/sliding/carousel';
import { TabPosition } from '@/kit/tabs/tab_position';
import { ToastService } from '@/kit/toast/toast_service';
import { Button } from '@/kit/widgets/button';
import { Later } from '@/kit/widgets/later';
import { Scaffold } from '@/kit/widgets/scaffold';
import { Stepper } from '@/kit/widgets/stepper';
import { ServiceEntry } from '@/shared/money/pay_dock';
import styles from './lottery_detail_page.module.css';
import { LotteryReviewItem, Participant, Progress, SampleMark, SampleTitle, Text } from './parts';
import { sample } from './sample';

/**
 * The order must match panels below, since a tab's place is used as the index there.
 */
const tabs = [{ label: '参与记录' }, { label: '中奖晒单' }, { label: '活动说明' }];
/**
 * Only the number of slides and their keys come from here; each slide draws the same picture.
 */
const slides = [1, 2, 3];
/**
 * Fits the field's longest of 3: three digits cannot exceed 999.
 */
const most = 999;
/**
 * Drops whatever is not a digit, so "1a2" becomes "12".
 */
const digits = taking((put) => put.replace(/\D/g, ''));

const rows = (draw: (at: number) => ReactNode) => (
  <div className={styles.list}>{Array.from({ length: sample.rows }, (_, at) => draw(at))}</div>
);

/**
 * Functions, so that a panel's rows are built when the panel is asked for and not when the module
 * loads.
 */
const panels = [
  () => rows((at) => <Participant key={at} />),
  () => rows((at) => <LotteryReviewItem key={at} />),
  () => <Text>{sample.about}</Text>,
];

/** One draw, as a sample from end to end. */
export function LotteryDetailPage() {
  // Created once and kept, as a new position on a later drawing would lose the chosen tab.
  const [at] = useState(() => new TabPosition());
  return (
    <Scaffold title={<SampleTitle>{sample.period}</SampleTitle>} account scrolls={false}>
      <CollapsingTabs
        at={at}
        tabs={tabs}
        header={<Prize />}
        panel={(place) => panels[place]!()}
        className={styles.tabs}
      />
      <Later>
        <Dock />
      </Later>
    </Scaffold>
  );
}

const Prize = () => (
  <div className={styles.prize}>
    <Carousel items={slides} keyOf={(one) => one} className={styles.slides} dots="long">
      {() => <KxCachedImage path={sample.picture} />}
    </Carousel>
    <section>
      <h2>
        <span>进行中</span>
        {sample.prize}
      </h2>
      <div>
        <Progress percent={sample.reached} />
        还差200人开奖
      </div>
    </section>
  </div>
);

function Dock() {
  // Kept as text so the field can be emptied while typing. The stepper needs a number: "" and "0"
  // both count as 1, "007" as 7. What the stepper sets is turned back into text.
  const [count, setCount] = useState('1');
  return (
    <footer className={styles.dock}>
      <ServiceEntry label="联系客服" />
      <Stepper value={Math.min(most, Number(count) || 1)} most={most} onChange={(value) => setCount(String(value))}>
        <TextInput
          className={styles.count}
          aria-label="购买次数"
          placeholder="购买次数"
          inputMode="numeric"
          longest={3}
          take={digits}
          value={count}
          onChange={setCount}
        />
      </Stepper>
      <Button onClick={() => ToastService.show('这是示例页面，不会扣款')}>
        支付¥50元
        <SampleMark />
      </Button>
    </footer>
  );
}
