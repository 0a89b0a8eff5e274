/*
 * Draws the form for the withdrawal account and leaves its state and its saving to the controller.
 * What is typed passes through a cleaning function before it reaches the state, the bank is picked
 * from a list instead of typed, and the save button stays disabled until the controller finds the
 * account complete. The fee in the tips comes from the same rules module as the rest of the
 * withdrawal terms.
 */
import { ChevronDown, CreditCard, Info, Percent, ShieldCheck } from 'lucide-react';
import { useState } from 'react';
import { useEntry } from '@/core/router/page';
import { useStore } from '@/core/state/use_store';
import { taking } from '@/kit/forms/edit';
import { Field } from '@/kit/forms/field';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { IconBox } from '@/kit/widgets/icon_box';
import { Card } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { cardNumber, withoutMark } from './bank_account';
import { CashAddrController } from './cash_addr_controller';
import styles from './cash_addr_page.module.css';
import { bankRules, feeShare } from './withdrawal_rules';

/** The form of the bank account to which withdrawals go. */
export function CashAddrPage() {
  // The controller gets this entry so that it can close the page after a successful save.
  const entry = useEntry();
  // Made once: a new controller on each draw would start again from the saved account and lose the
  // typing.
  const [form] = useState(() => new CashAddrController(entry));
  // Following the store redraws the page on each change, and canSubmit below is read anew with it.
  // The bank's code isn't shown, but canSubmit depends on it.
  const { card, bank, holder } = useStore(form);
  // The cleaning functions keep the separator out of the parts, as an account with a fifth part
  // couldn't be read back. cardNumber also drops spaces and hyphens: '12-34 5|6' becomes '123456'.
  return (
    <Scaffold title="提现地址设置" account>
      <div className={styles.cards}>
        <Card className={styles.tips}>
          <p>
            <IconBox of={Info} hue="var(--calm)" size={32} />
            目前仅支持银行卡提现，请仔细检查银行卡信息是否正确
          </p>
          <p>
            <IconBox of={Percent} hue="var(--wait)" size={32} />
            提现需要收取{feeShare(bankRules)}手续费
          </p>
        </Card>
        <Card className={styles.account}>
          <h2>
            <Icon of={CreditCard} />
            银行卡信息
          </h2>
          <h3>银行卡号</h3>
          <Field
            label="银行卡号"
            placeholder="请输入银行卡号"
            kind="digits"
            value={card}
            take={taking(cardNumber)}
            onChange={(card) => form.set({ card })}
          />
          <h3>银行名称</h3>
          <button
            type="button"
            aria-label={`银行名称 ${bank || '请选择银行'}`}
            className={styles.bank}
            onClick={() => void form.chooseBank()}
          >
            {bank || <span>请选择银行</span>}
            <Icon of={ChevronDown} size={18} />
          </button>
          <h3>持卡人姓名</h3>
          <Field
            label="持卡人姓名"
            placeholder="请输入持卡人姓名"
            value={holder}
            take={taking(withoutMark)}
            onChange={(holder) => form.set({ holder })}
          />
        </Card>
        <Button wide disabled={!form.canSubmit} onClick={() => void form.submit()}>
          保存
        </Button>
        <p className={styles.use}>
          <Icon of={ShieldCheck} size={14} />
          仅用于提现
        </p>
      </div>
    </Scaffold>
  );
}
