/*
 * Shows a sheet of payment choices and reports the one that was pressed. showPaymentDialog keeps
 * the caller's props in a view and hands it to the navigator, which supplies the entry that the
 * rows later close. The choices come from paymentChoices, each a label with its list of channels,
 * and become one row each. A press goes through closeThen, so the sheet is closed before the
 * caller's callback starts the payment.
 */
import {
  ChevronRight,
  CircleAlert,
  CircleQuestionMark,
  CreditCard,
  Headset,
  type LucideIcon,
  MessageCircle,
  ScanLine,
  Wallet,
  WalletMinimal,
  Zap,
} from 'lucide-react';
import { type Entry, navigator } from '@/core/router/navigator';
import { useStore } from '@/core/state/use_store';
import type { OrderPayment } from '@/domain/models/order';
import { Sheet } from '@/kit/dialogs/sheet';
import { CustomImageScrollView } from '@/kit/pictures/custom_image_scroll_view';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { IconBox } from '@/kit/widgets/icon_box';
import { Yuan } from '@/kit/widgets/own_icons';
import type { NxWallet } from './nx_wallet';
import { isNxWallet, type PaymentChoice, paymentChoices } from './payment_channels';
import styles from './payment_dialog.module.css';

interface PaymentDialogProps {
  payments: readonly OrderPayment[];
  wallet: NxWallet;
  /** Called with the chosen channels once the dialog has closed. */
  payCallBack: (channels: readonly OrderPayment[]) => void;
  /** Offers the wallet of this account too. */
  balancePayCallBack?: () => void;
}

/** Asks how to pay. Only its cross and the back gesture close it without an answer. */
export function showPaymentDialog(props: PaymentDialogProps): void {
  const view = (entry: Entry) => <PaymentDialog {...props} entry={entry} />;
  navigator.open({ kind: 'sheet', name: 'payment', closesBeside: false, view });
}

/** By a word of the channel's name. */
const faces: [word: string, icon: LucideIcon, hue: string][] = [
  ['优先', Zap, '#e8730c'],
  ['微信', MessageCircle, '#12a37f'],
  ['支付宝', ScanLine, '#2e86e6'],
  ['银联', CreditCard, '#9160e0'],
  ['USDT', Yuan, '#12a37f'],
  ['数字', Yuan, '#e0312f'],
  ['nxpay', Wallet, '#e0457b'],
  ['人工', Headset, 'var(--text-soft)'],
];

function PaymentDialog({
  payments,
  wallet,
  payCallBack,
  balancePayCallBack,
  entry,
}: PaymentDialogProps & { entry: Entry }) {
  // Read through the store hook, so the wallet's row is drawn again when its balance changes while
  // the sheet is open.
  const balance = useStore(wallet, (state) => state.balance);
  const closeThen = (action: () => void) => () => {
    // A second press on a row, or on another one while the sheet is going away, finds the entry
    // closed and does nothing. Without this, one dialog could start two payments.
    if (!entry.isOpen) return;
    entry.close();
    action();
  };
  const way = ({ label, channels }: PaymentChoice) => {
    // The first word in the order of the table wins: a label with both 优先 and 微信 gets the Zap
    // sign, not the message bubble. A label with none of the words gets the plain card.
    const [, icon, hue] = faces.find(([word]) => label.includes(word)) ?? ['', CreditCard, 'var(--text-soft)'];
    // The first channel speaks for the whole choice, so a choice must hold at least one channel;
    // an empty list would break here and in the key below.
    const isWallet = isNxWallet(channels[0]!);
    const name = isWallet ? `NX钱包${balance ? `（余额：${balance}元）` : ''}` : label;
    return (
      <li key={`${label} ${channels[0]!.id}`}>
        <Way icon={icon} hue={hue} name={name} onPress={closeThen(() => payCallBack(channels))} />
        {isWallet && (
          <IconButton label="NX钱包教程" className={styles.about} onClick={showTutorial}>
            <Icon of={CircleQuestionMark} size={18} />
          </IconButton>
        )}
      </li>
    );
  };
  return (
    <Sheet title="选择当前支付方式" cross>
      <p className={styles.care}>
        <Icon of={CircleAlert} size={15} />
        若支付页面金额与订单不符，请勿支付并联系客服
      </p>
      <ul className={styles.ways}>
        {paymentChoices(payments).map(way)}
        {balancePayCallBack && (
          <li>
            <Way icon={WalletMinimal} hue="var(--brand)" name="账户余额支付" onPress={closeThen(balancePayCallBack)} />
          </li>
        )}
      </ul>
    </Sheet>
  );
}

const Way = ({ icon, hue, name, onPress }: { icon: LucideIcon; hue: string; name: string; onPress: () => void }) => (
  <button type="button" className={styles.way} onClick={onPress}>
    <IconBox of={icon} hue={hue} size={38} />
    {name}
    <Icon of={ChevronRight} size={18} className={styles.on} />
  </button>
);

/**
 * Doesn't go through closeThen: the payment entry stays open, and no callback runs.
 */
const showTutorial = () =>
  void navigator.open({ kind: 'page', name: 'nx_wallet_tutorial', view: () => <CustomImageScrollView /> });
