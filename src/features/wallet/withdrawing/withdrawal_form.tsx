/*
 * Draws the form that the withdrawal pages share: the destination, the amount, the fee or an
 * objection, the button and the tips. The amount lives in the controller, and the form works out
 * fee, objection and button state from it at each render. Pressing the button passes the available
 * balance to submit, which checks the amount again before sending.
 */
import { ArrowRight, History } from 'lucide-react';
import type { ReactNode } from 'react';
import { navigator } from '@/core/router/navigator';
import { useStore } from '@/core/state/use_store';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Later } from '@/kit/widgets/later';
import { TipsCard } from '@/shared/cards/info_cards';
import { knownYuan, yuan } from '@/shared/money/money';
import { AmountCard } from '../amounts/amount_card';
import { AmountsGrid } from '../amounts/amounts_grid';
import type { WithdrawalController } from './withdrawal_controller';
import styles from './withdrawal_form.module.css';
import { canWithdraw, feeOf } from './withdrawal_rules';

interface WithdrawalFormProps {
  withdrawal: WithdrawalController;
  /** In fen; undefined while the account has not been reached. */
  available: number | undefined;
  /** Where the money goes. */
  to: ReactNode;
  /** Takes the largest amount; none without. */
  all?: string;
  /**
   * A further condition from the page, such as a readable bank account; it can only lock the
   * button, not free it.
   */
  canSend?: boolean;
  tipsTitle?: string;
  tips: readonly ReactNode[];
}

/** An amount, what of it arrives, and the rules by which it goes out. */
export function WithdrawalForm({
  withdrawal,
  available: known,
  to,
  all,
  canSend = true,
  tipsTitle = '提现须知',
  tips,
}: WithdrawalFormProps) {
  // This subscription redraws the form when the amount changes; textFor and amountFor read the
  // controller's state without subscribing.
  const { typed } = useStore(withdrawal);
  const { rules } = withdrawal;
  // An unknown balance counts as 0, so the field suggests 0 and the button stays locked. The text
  // beside the field still gets the unknown value itself.
  const available = known ?? 0;
  const amount = withdrawal.amountFor(available);
  // 100000 fen under bankRules cost 5000, so 95000 are shown as arriving.
  const fee = feeOf(rules, amount);
  // An amount of 0 raises no objection, so an empty field isn't scolded. An objection to the
  // suggested amount, before anything is typed, gets the milder style.
  const trouble = amount > 0 && withdrawal.whyNot(amount, available);
  return (
    <div className={styles.form}>
      {to}
      <AmountCard
        title="提现金额"
        value={withdrawal.textFor(available)}
        onChange={withdrawal.type}
        available={all && `可提现: ¥${knownYuan(known)}`}
        all={all ? { text: all, run: () => withdrawal.takeAll(available) } : undefined}
      >
        {rules.quick.length > 0 && (
          <AmountsGrid
            amounts={rules.quick}
            chosen={amount}
            onChoose={withdrawal.choose}
            isOff={(one) => one > available}
          />
        )}
      </AmountCard>
      {trouble ? (
        <p className={typed === undefined ? styles.rule : styles.trouble}>{trouble}</p>
      ) : (
        <p className={styles.net}>
          <span>手续费 ¥{yuan(fee)}</span>
          <span>
            预计到账 <b>¥{yuan(amount - fee)}</b>
          </span>
        </p>
      )}
      <Button
        wide
        disabled={!canSend || !canWithdraw(rules, amount, available)}
        onClick={() => void withdrawal.submit(available)}
      >
        确认提现
      </Button>
      <Later>
        <TipsCard title={tipsTitle} tips={tips} />
        <button type="button" className={styles.past} onClick={() => void navigator.push(rules.history)}>
          <Icon of={History} size={16} />
          查看提现记录
          <Icon of={ArrowRight} size={16} />
        </button>
      </Later>
    </div>
  );
}
