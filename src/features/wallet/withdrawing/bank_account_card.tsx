/*
 * Shows the saved account for bank withdrawals as one large button, or an invitation to set one.
 * It reads the user's payment text from the shared store, so a newly saved account appears without
 * being passed in.
 */
import { ChevronRight, Landmark } from 'lucide-react';
import { navigator } from '@/core/router/navigator';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import { Icon } from '@/kit/widgets/icon';
import { IconBox } from '@/kit/widgets/icon_box';
import { Card } from '@/kit/widgets/rows';
import { readBankAccount } from './bank_account';
import styles from './withdrawal_form.module.css';

interface BankAccountCardProps {
  /** Stands there while no account is set. */
  invitation: string;
  /**
   * The page that uses the card decides how the number is written, for example with part of it
   * hidden.
   */
  cardText: (card: string) => string;
}

/** The account for bank withdrawals; a tap leads to its form. */
export function BankAccountCard({ invitation, cardText }: BankAccountCardProps) {
  const payment = useStore(BlocObj.user, ({ user }) => user?.payment ?? '');
  // Only a text of exactly four parts is an account: 'a|b|c' has three, so the invitation and the
  // hint are shown.
  const account = readBankAccount(payment);
  return (
    <Card>
      <button type="button" className={styles.to} onClick={() => void navigator.push('/my/setting/cash_addr')}>
        <IconBox of={Landmark} hue="var(--calm)" size={44} />
        <div>
          <b>{account?.bank ?? invitation}</b>
          {account ? (
            <>
              <p>{cardText(account.card)}</p>
              <p>持卡人: {account.holder}</p>
            </>
          ) : (
            <p className={styles.missing}>请先设置银行卡收款信息</p>
          )}
        </div>
        <Icon of={ChevronRight} size={18} />
      </button>
    </Card>
  );
}
