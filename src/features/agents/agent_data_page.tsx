/*
 * Shows an agent's level, income and referrals. The page owns one controller, starts its load
 * after mounting and draws one of three states: the failure with a retry, placeholder cards while
 * there are no figures, or the real cards. Placeholders and real content use the same card
 * components, so a change to a card shows in both. Level names and rates come from the catalogue,
 * not from the agent's figures.
 */
import {
  BadgePercent,
  Crown,
  HandCoins,
  ListTree,
  type LucideIcon,
  ReceiptText,
  Rocket,
  Share2,
  Sparkles,
  Star,
  TrendingUp,
  UsersRound,
  Wallet,
} from 'lucide-react';
import { type CSSProperties, type ReactNode, useEffect } from 'react';
import { CatalogCache } from '@/core/globals/catalog_cache';
import { go } from '@/core/router/go';
import { BlocObj } from '@/core/state/bloc_obj';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { Recommend } from '@/domain/models/agent';
import { Arrival } from '@/kit/widgets/arrival';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { IconBox } from '@/kit/widgets/icon_box';
import { Later } from '@/kit/widgets/later';
import { Card, Heading } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { Soon } from '@/kit/widgets/skeleton';
import { ErrorView } from '@/kit/widgets/status_view';
import { FiguresCard } from '@/shared/cards/info_cards';
import { LedgerAction } from '@/shared/money/ledger_action';
import { yuan } from '@/shared/money/money';
import { OwnAvatar } from '@/shared/people/own_avatar';
import { AgentDataController } from './agent_data_controller';
import styles from './agent_data_page.module.css';

/**
 * Searches by the `level` field rather than by position, so the order of the catalogue doesn't
 * matter. An unknown level or an empty catalogue gives undefined, which callers must handle.
 */
const levelRow = (wanted: number) => CatalogCache.recommendLevelList.find(({ level }) => level === wanted);

/** The agent's level, earnings and referrals. */
export function AgentDataPage() {
  // The controller has to outlive single renders: a new one each time would lose the figures and,
  // through the effect below, load again.
  const controller = useOwned(() => new AgentDataController());
  const { figures, failure } = useStore(controller);
  useEffect(() => {
    void controller.load();
  }, [controller]);
  // Failure is tested first, because a failed load also leaves `figures` undefined and would
  // otherwise look like endless loading. A retry clears the failure at once, which brings the
  // placeholders back until the answer comes. The `!` on `figures` relies on `Arrival` calling its
  // child after `isComing` has turned false.
  return (
    <Scaffold account title="我的收益" actions={<LedgerAction />}>
      {failure !== '' ? (
        <ErrorView text={failure} retry={() => void controller.load()} />
      ) : (
        <Arrival
          isComing={!figures}
          soon={
            <Soon className={styles.cards}>
              <LevelCard level={0} />
              <IncomeCard figures={Recommend.empty} />
              <ReferralCard figures={Recommend.empty} />
            </Soon>
          }
        >
          {() => <Figures figures={figures!} />}
        </Arrival>
      )}
    </Scaffold>
  );
}

/**
 * The order of the cards matches the placeholders, so the content doesn't jump when it arrives.
 * The advantages have no placeholder, as they stand last and push nothing down.
 */
const Figures = ({ figures }: { figures: Recommend }) => (
  <div className={styles.cards}>
    <LevelCard level={figures.recommend_level} />
    <IncomeCard figures={figures} />
    <Later>
      <ReferralCard figures={figures} />
      <AdvantageCard />
    </Later>
  </div>
);

/**
 * Takes the bare level instead of the figures, so the placeholder can show it with level 0 before
 * anything is loaded.
 */
function LevelCard({ level }: { level: number }) {
  const user = useStore(BlocObj.user, (state) => state.user);
  const present = levelRow(level);
  // The next level is one number up. With rows for 0 to 5, an agent at 4 is offered 5, while one
  // at 5 looks for 6, finds none and gets no upgrade button.
  const next = levelRow(level + 1);
  return (
    <section className={styles.level}>
      <OwnAvatar user={user} className={styles.avatar} />
      <div>
        <span className={styles.badge}>
          <Icon of={Crown} size={14} />
          {present?.name ?? '普通代理'}
        </span>
        {present && <p>当前返利 {present.rebate}</p>}
      </div>
      {next && (
        <button type="button" className={styles.next} onClick={go('/my/agent')}>
          升级到 {next.name}
          <span>返利 {next.rebate}</span>
        </button>
      )}
    </section>
  );
}

/**
 * `hue` is any CSS colour, a `var(…)` included, since it is passed on as a custom property.
 */
interface PartProps {
  title: string;
  icon: LucideIcon;
  hue: string;
  children: ReactNode;
}

/**
 * The hue is set on the header alone, so the card's children don't inherit it. The cast is needed
 * because `CSSProperties` doesn't know custom properties such as `--hue`.
 */
const Part = ({ title, icon, hue, children }: PartProps) => (
  <Card className={styles.part}>
    <header style={{ '--hue': hue } as CSSProperties}>
      <Heading>{title}</Heading>
      <Icon of={icon} size={18} />
    </header>
    {children}
  </Card>
);

/**
 * `yuan` turns each sum into text and the sign is put in front here, so amounts should reach this
 * card unformatted.
 */
const IncomeCard = ({ figures }: { figures: Recommend }) => (
  <Part title="推广收益" icon={TrendingUp} hue="var(--good)">
    <FiguresCard
      figures={[
        { label: '昨日收益', value: `¥${yuan(figures.yesterday_total)}` },
        { label: '今日收益', value: `¥${yuan(figures.today_total)}` },
        { label: '总收益', value: `¥${yuan(figures.all_total)}` },
      ]}
    />
    <Button wide onClick={go('/my/newcashpage')}>
      <Icon of={Wallet} size={18} />
      立即提现
    </Button>
  </Part>
);

const ReferralCard = ({ figures }: { figures: Recommend }) => {
  // Runs from the highest level to the lowest: `recommend_5_total` belongs to the first name,
  // `recommend_0_total` to the last. These names are fixed here and don't follow the catalogue, so
  // a level renamed there must be renamed here too. Each name doubles as the React key and has to
  // stay unique.
  const levels = [
    { name: '钻石', count: figures.recommend_5_total, hue: '#9c27b0' },
    { name: '铂金', count: figures.recommend_4_total, hue: '#607d8b' },
    { name: '黄金', count: figures.recommend_3_total, hue: '#ffb300' },
    { name: '白银', count: figures.recommend_2_total, hue: '#78909c' },
    { name: '青铜', count: figures.recommend_1_total, hue: '#ff7043' },
    { name: '普通', count: figures.recommend_0_total, hue: '#90a4ae' },
  ];
  return (
    <Part title="推广数据" icon={UsersRound} hue="var(--calm)">
      <FiguresCard
        figures={[
          { label: '直推人数', value: figures.recommend_total },
          { label: '直推付费会员', value: figures.recommend_vip_total },
        ]}
      />
      <h3>代理分布</h3>
      <ul className={styles.levels}>
        {levels.map(({ name, count, hue }) => (
          <li key={name} style={{ '--hue': hue } as CSSProperties}>
            <b>{count}</b>
            {name}
          </li>
        ))}
      </ul>
      <Button wide look="line" onClick={go('/my/agent/list')}>
        <Icon of={ListTree} size={18} />
        查看推广记录
      </Button>
    </Part>
  );
};

/**
 * Fixed texts that don't depend on the agent. The label serves as the key, so no two may be alike.
 */
const advantages: readonly { icon: LucideIcon; label: string; hue: string }[] = [
  { icon: Sparkles, label: '免费加盟', hue: 'var(--brand-text)' },
  { icon: Share2, label: '一键分享', hue: 'var(--calm)' },
  { icon: BadgePercent, label: '逐级返利', hue: 'var(--wait)' },
  { icon: HandCoins, label: '收益可提现', hue: 'var(--good)' },
  { icon: ReceiptText, label: '财务透明', hue: 'var(--play)' },
  { icon: UsersRound, label: '级差收益', hue: '#d2640a' },
];

const AdvantageCard = () => (
  <Part title="代理优势" icon={Star} hue="var(--wait)">
    <ul className={styles.advantages}>
      {advantages.map(({ icon, label, hue }) => (
        <li key={label}>
          <IconBox of={icon} hue={hue} />
          {label}
        </li>
      ))}
    </ul>
    <Button wide look="tint" onClick={go('/my/publicity')}>
      <Icon of={Rocket} size={18} />
      立即推广
    </Button>
  </Part>
);
