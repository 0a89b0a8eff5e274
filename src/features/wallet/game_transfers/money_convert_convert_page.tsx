/*
 * The form for one transfer into a game or out of it. The route's arguments make one controller,
 * and the page subscribes to it and to its wallets, since the text and the platform's money change
 * in separate stores. The field, the quick sums and the button for the whole sum all write the
 * same text, from which `page.amount` is worked out in fen. That amount is held against
 * `available`, which depends on the direction.
 */
import { ArrowRight, Gamepad2, History, type LucideIcon, ReceiptText, Wallet } from 'lucide-react';
import { type ReactNode, useEffect, useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { type RouteProps, useEntry } from '@/core/router/page';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { IconBox } from '@/kit/widgets/icon_box';
import { Card, Heading } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { Spinner } from '@/kit/widgets/spinner';
import { knownYuan, yuan } from '@/shared/money/money';
import { AmountCard } from '../amounts/amount_card';
import { AmountsGrid } from '../amounts/amounts_grid';
import { ConvertController } from './convert_controller';
import styles from './game_transfers.module.css';
import type { GameWallets } from './game_wallets';
import { PlatformSelector } from './platform_selector';

/**
 * In fen, as the grid expects: 10 yuan becomes 1000 and 1000 yuan becomes 100000.
 */
const quick = [10, 50, 100, 200, 500, 1000].map((sum) => sum * 100);

/** Moves one amount between the wallet and a game platform. */
export function MoneyConvertConvertPage({ args }: RouteProps<'/my/moneyconvert_convert'>) {
  const entry = useEntry();
  // The arguments are read once, on the first render; later changes of platform happen in the
  // wallets store. Without arguments it is a transfer into a game with an empty platform code,
  // until loading selects the first platform.
  const [page] = useState(() => {
    const { rollin = true, platform_code = '', platform_name = '' } = args ?? {};
    return new ConvertController(entry, rollin, { platform_code, name: platform_name });
  });
  const { wallets, rollin } = page;
  // The results are dropped: these two calls are here for the re-render, as the markup below reads
  // `page` and `wallets` directly.
  useStore(page);
  useStore(wallets);
  // `void` makes the effect return undefined; React would take a returned promise for a cleanup
  // function.
  useEffect(() => void wallets.load(), [wallets]);
  const balance = useStore(BlocObj.user, ({ user }) => user?.balance);
  // In fen, and 0 while the balance is unknown, which turns off the quick sums and the buttons
  // that move money. With 12050 the sums up to 100 yuan (10000) can be chosen, and 200 yuan
  // (20000) cannot.
  const available = rollin ? (balance ?? 0) : wallets.transferable;
  const word = rollin ? '转入' : '转出';

  const own = <Account key="own" icon={Wallet} hue="var(--calm)" label="钱包余额" sum={`¥${knownYuan(balance)}`} />;
  const game = (
    <Account key="game" icon={Gamepad2} hue="var(--play)" label="游戏余额" sum={<GameSum wallets={wallets} />} />
  );
  return (
    <Scaffold title={rollin ? '转入游戏' : '转出到钱包'} account>
      <div className={styles.cards}>
        <Card className={styles.card}>
          <Heading>游戏平台</Heading>
          <PlatformSelector wallets={wallets} />
        </Card>
        <Card className={`${styles.card} ${styles.way}`}>
          {rollin ? own : game}
          <span className={styles.to}>
            <Icon of={ArrowRight} size={16} />
          </span>
          {rollin ? game : own}
        </Card>
        <AmountCard
          title={`${word}金额`}
          value={page.state.text}
          onChange={(text) => page.set({ text })}
          available={`可用: ¥${available < 1 ? '--' : yuan(available)}`}
          all={{ text: '全部转换', disabled: available < 1, run: () => page.choose(available) }}
        >
          <AmountsGrid
            amounts={quick}
            chosen={page.amount}
            onChoose={(sum) => page.choose(sum)}
            isOff={(sum) => sum > available}
          />
        </AmountCard>
        <Button
          wide
          disabled={page.amount < 1 || page.amount > available || wallets.state.selected.platform_code === ''}
          onClick={() => void page.submit()}
        >
          确认{word}
        </Button>
        <p className={styles.links}>
          <button type="button" onClick={() => void navigator.push('/my/income')}>
            <Icon of={ReceiptText} size={16} />
            资金明细
          </button>
          <button type="button" onClick={() => void navigator.push('/my/convert_order')}>
            <Icon of={History} size={16} />
            转换记录
          </button>
        </p>
      </div>
    </Scaffold>
  );
}

interface AccountProps {
  icon: LucideIcon;
  label: string;
  sum: ReactNode;
  hue: string;
}

const Account = ({ icon, label, sum, hue }: AccountProps) => (
  <div className={styles.side}>
    <IconBox of={icon} hue={hue} />
    {label}
    <b>{sum}</b>
  </div>
);

/**
 * Reads the state without subscribing, so it is redrawn only because the page above subscribes to
 * the same wallets.
 */
function GameSum({ wallets }: { wallets: GameWallets }) {
  const { money } = wallets.state;
  if (money === 'asking') return <Spinner size={14} brand />;
  if (money === 'failed')
    return (
      <button type="button" onClick={() => void wallets.askAgain()}>
        点击重试
      </button>
    );
  // Both strings have been dealt with, so `money` is an object here. Less than one fen shows as
  // dashes.
  return `¥${money.transferable < 1 ? '--' : yuan(money.transferable)}`;
}
