/*
 * Lays out the client's basic controls on three pages, so that their looks can be seen side by
 * side. What can be changed is held in each page's own state and handed back to the control, while
 * actions that would lead elsewhere do nothing. The exception is the long picture, which really
 * opens as a page through the navigator.
 */
import { ArrowDownToLine, Check, Clock, RefreshCw, Trash2, Wallet } from 'lucide-react';
import { useState } from 'react';
import { coverPath } from '@/core/foundation/picture_source';
import { navigator } from '@/core/router/navigator';
import { AmountsGrid } from '@/features/wallet/amounts/amounts_grid';
import { Field } from '@/kit/forms/field';
import { SearchField, SearchLink } from '@/kit/forms/search_bar';
import { TextArea } from '@/kit/forms/text_area';
import { CustomImageScrollView } from '@/kit/pictures/custom_image_scroll_view';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { CustomPageView } from '@/kit/sliding/custom_page_view';
import { TabBar } from '@/kit/tabs/tab_bar';
import { TabPosition } from '@/kit/tabs/tab_position';
import { Button } from '@/kit/widgets/button';
import { AdMark, Count, HotMark, Mark, PaidMark, RankMark, StateChip, Tag } from '@/kit/widgets/marks';
import { Card, Row, Switch } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { EmptyView, ErrorView, LoadingView } from '@/kit/widgets/status_view';
import { banners } from '../samples';
import styles from './kit.module.css';

/**
 * Buttons, amounts, marks, states and setting rows. Only the amounts and the switch answer a touch
 * with a change, since the other controls here get fixed values.
 */
export function Controls() {
  // Starts on the second of the six amounts. Choosing 20000 calls setAmount, and the grid gets the
  // new value as chosen; 100000 is the one that isOff reports as off.
  const [amount, setAmount] = useState(10000);
  // The switch shows what it is given, so its onChange has to store the new value here for it to
  // move.
  const [on, setOn] = useState(true);
  return (
    <Scaffold title="控件">
      <div className={styles.sheet}>
        <h2>按钮 · 一屏只有一个红底按钮</h2>
        <div className={styles.grow}>
          <Button size="middle">立即开通</Button>
          <Button size="middle" look="line">
            重新加载
          </Button>
          <Button size="middle" look="plain">
            取消
          </Button>
        </div>
        <h2>处理中、不可用、行内</h2>
        <div className={styles.row}>
          <Button size="middle" busy>
            提交中
          </Button>
          <Button size="middle" disabled>
            提交
          </Button>
          <Button size="small" look="tint">
            去完成
          </Button>
        </div>
        <h2>金额</h2>
        <AmountsGrid
          amounts={[5000, 10000, 20000, 30000, 50000, 100000]}
          chosen={amount}
          onChoose={setAmount}
          isOff={(one) => one === 100000}
        />
        <h2>封面上的标记</h2>
        <div className={styles.row}>
          <PaidMark />
          <HotMark />
          <RankMark rank={1} />
          <RankMark rank={2} />
          <RankMark rank={3} />
          <Mark look="time">12:08</Mark>
          <AdMark />
        </div>
        <h2>状态</h2>
        <div className={styles.row}>
          <StateChip look="wait" icon={Clock}>
            待审核
          </StateChip>
          <StateChip look="calm" icon={Wallet}>
            待支付
          </StateChip>
          <StateChip look="play" icon={RefreshCw}>
            处理中
          </StateChip>
          <StateChip look="good" icon={Check}>
            已完成
          </StateChip>
        </div>
        <h2>未读数、分类</h2>
        <div className={styles.row}>
          <Count value={3} />
          <Count value={12} />
          <Count value={120} />
          <Tag>纪录片</Tag>
        </div>
        <h2>设置行</h2>
        <Card>
          <Row
            icon={ArrowDownToLine}
            title="仅在无线网络下载"
            value={<Switch on={on} label="仅在无线网络下载" onChange={setOn} />}
          />
          <Row icon={Trash2} title="清理缓存" value="128.4MB" onPress={() => {}} />
        </Card>
      </div>
    </Scaffold>
  );
}

/**
 * Each field has a state of its own, so typing in one leaves the others alone. The tab bars keep
 * their places in TabPosition objects instead, and the sliding pages report theirs as a number.
 */
export function Fields() {
  const [code, setCode] = useState('');
  // Seven digits to begin with, to go with the error about eleven. The error is a fixed text and
  // not worked out from the value, so it stays while typing.
  const [wrong, setWrong] = useState('1380000');
  // Belongs to the text area, which gets 200 as its longest and three rows.
  const [long, setLong] = useState('');
  // Filled from the start, so the search field is seen with a query in it; the link above it shows
  // only a hint.
  const [query, setQuery] = useState('雪山');
  // Starts at position 1, unlike the segments below, which take the default. Made inside useState,
  // the object stays the same at each drawing, and with it the place of the bar.
  const [tabs] = useState(() => new TabPosition(1));
  // A second object, because two bars sharing one would move together.
  const [segments] = useState(() => new TabPosition());
  // Counts from 0, and the heading adds 1: after a slide to the second picture the state is 1 and
  // the heading reads 第 2 页.
  const [page, setPage] = useState(0);
  return (
    <Scaffold title="输入与切换">
      <div className={styles.sheet}>
        <h2>输入框</h2>
        <div className={styles.stack}>
          <Field placeholder="请输入兑换码" value={code} onChange={setCode} />
          <Field placeholder="手机号" kind="phone" value={wrong} onChange={setWrong} error="请输入 11 位手机号" />
          <TextArea placeholder="哪里不好用？" longest={200} rows={3} value={long} onChange={setLong} />
        </div>
        <h2>搜索</h2>
        <div className={styles.stack}>
          <SearchLink hint="雪山 | 深夜食堂" hot="热搜" onPress={() => {}} />
          <SearchField placeholder="搜索视频" value={query} onChange={setQuery} onSubmit={() => {}} />
        </div>
        <h2>标签页、两段切换</h2>
        <TabBar at={tabs} tabs={[{ label: '关注' }, { label: '推荐' }, { label: '热门' }]} />
        <TabBar at={segments} look="segments" tabs={[{ label: '长视频' }, { label: 'AI短剧' }]} />
        <h2>横滑页 · 第 {page + 1} 页</h2>
        <CustomPageView viewportFraction={0.85} onPageChanged={setPage}>
          {banners.slice(0, 4).map((image) => (
            <KxCachedImage key={image} path={coverPath(image, 2)} height={130} radius={14} className={styles.inset} />
          ))}
        </CustomPageView>
        <h2>长图</h2>
        <Button
          look="plain"
          size="middle"
          onClick={() => navigator.open({ kind: 'page', name: 'nx_guide', view: () => <CustomImageScrollView /> })}
        >
          NX钱包教程
        </Button>
      </div>
    </Scaffold>
  );
}

/**
 * Loading, empty and failed one below the other, where a client page would show one at a time. The
 * action and the retry are given so that their buttons are drawn, but they do nothing.
 */
export const States = () => (
  <Scaffold title="状态">
    <LoadingView />
    <EmptyView text="暂无内容，去别的地方看看吧" action={{ text: '去看看', run: () => {} }} />
    <ErrorView text="加载失败：网络连接超时" retry={() => {}} />
  </Scaffold>
);
