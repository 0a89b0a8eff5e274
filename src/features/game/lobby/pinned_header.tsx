/*
 * Draws the strip that stays above the lobby's list: the balance with a button to mask it,
 * shortcuts to the money pages, and the running news. The balance is read from the shared user
 * store, so it changes without a reload of the lobby, while the news comes from the page as plain
 * strings. A shortcut pushes its page just when checkLogin returns true.
 */
import { ArrowLeftRight, CreditCard, Eye, EyeOff, Volume2, WalletMinimal } from 'lucide-react';
import { type CSSProperties, useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import { MarqueeText } from '@/kit/sliding/marquee_text';
import { Icon } from '@/kit/widgets/icon';
import { knownYuan } from '@/shared/money/money';
import styles from './game_page.module.css';
import { rollSpans } from './game_page_controller';

/**
 * The const assertion keeps each page as a literal type, so the router gets an exact route and not
 * just a string. Labels also serve as keys and must differ from each other.
 */
const shortcuts = [
  { label: '充值', icon: CreditCard, page: '/my/recharge', fill: 'linear-gradient(135deg, #FF86AE, #E5467F)' },
  { label: '提现', icon: WalletMinimal, page: '/my/newcashpage', fill: 'linear-gradient(135deg, #3CC997, #14926A)' },
  {
    label: '游戏转换',
    icon: ArrowLeftRight,
    page: '/my/moneyconvert',
    fill: 'linear-gradient(135deg, #FFB14D, #E97C16)',
  },
] as const;

const usualMessage = '充值尊享贴心服务，热门好局火热进行中';

/** Balance, shortcuts and news: they lie on the picture and take ground once it has gone. */
export function PinnedHeader({ messages }: { messages: readonly string[] }) {
  // Without a user this is undefined, and it goes to knownYuan as it is.
  const balance = useStore(BlocObj.user, ({ user }) => user?.balance);
  // Kept in this component alone, so the balance is readable again whenever the header is mounted
  // anew.
  const [isMasked, setMasked] = useState(false);
  // Messages are joined before the marks are read: "a" and "<r>b</r>" become one text, which gives
  // a plain "a" with its gap and then a highlighted "b". An empty list shows the usual line, so
  // the strip is not blank while the lobby loads.
  const news = messages.length > 0 ? messages.join('    ') : usualMessage;
  return (
    <header className={styles.pinned}>
      <div className={styles.wallet}>
        <div className={styles.balance}>
          <i aria-hidden>¥</i>
          <span data-testid="game_balance">{isMasked ? '******' : knownYuan(balance)}</span>
          <button type="button" aria-label={isMasked ? '显示余额' : '隐藏余额'} onClick={() => setMasked(!isMasked)}>
            <Icon of={isMasked ? EyeOff : Eye} size={17} />
          </button>
        </div>
        {shortcuts.map(({ label, icon, page, fill }) => (
          <button
            key={label}
            type="button"
            aria-label={label}
            style={{ '--fill': fill } as CSSProperties}
            onClick={() => UserSessionService.checkLogin() && void navigator.push(page)}
          >
            <Icon of={icon} />
          </button>
        ))}
      </div>
      <div className={styles.roll}>
        <Icon of={Volume2} size={14} />
        <MarqueeText speed={30} className={styles.news}>
          {rollSpans(news).map(({ text, highlighted }, place) =>
            // biome-ignore lint/suspicious/noArrayIndexKey: parts of one text are known by their place.
            highlighted ? <b key={place}>{text}</b> : <span key={place}>{text}</span>,
          )}
        </MarqueeText>
      </div>
    </header>
  );
}
