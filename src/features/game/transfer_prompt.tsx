/*
 * Opens a dialog through the navigator and hands its answer back as the result of the opened
 * entry. The dialog keeps the typed text and the tick as its own state and works out the sum anew
 * at each render; the caller learns of either only when a button closes the entry. Nothing is
 * transferred here.
 */
import { ArrowRight, Gamepad2, WalletMinimal, X } from 'lucide-react';
import { useState } from 'react';
import { type Entry, navigator } from '@/core/router/navigator';
import { DialogBody } from '@/kit/dialogs/dialog_body';
import { Button, IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { fenOf, yuan } from '@/shared/money/money';
import { SumInput } from '@/shared/money/sum_input';
import styles from './transfer_prompt.module.css';

interface GameTransferPromptResult {
  /** Fen; 0 starts the game without a transfer. */
  amount: number;
  /**
   * Comes along with a sum of 0 too, so a tick counts whether or not money is moved.
   */
  skipToday: boolean;
}

/** Asks how much of the wallet goes into the game; undefined when the person went back. */
export const showGameTransferPrompt = (
  provider: string,
  balance: number,
): Promise<GameTransferPromptResult | undefined> =>
  navigator.open<GameTransferPromptResult>({
    kind: 'dialog',
    name: 'game_transfer',
    // The cast gives the entry the result type named above, so the compiler checks what the
    // buttons pass to close.
    view: (entry) => (
      <GameTransferPromptDialog
        entry={entry as Entry as Entry<GameTransferPromptResult>}
        provider={provider}
        balance={balance}
      />
    ),
  }).result;

interface PromptProps {
  entry: Entry<GameTransferPromptResult>;
  provider: string;
  /**
   * In fen, like the amount it is compared with.
   */
  balance: number;
}

function GameTransferPromptDialog({ entry, provider, balance }: PromptProps) {
  const [text, setText] = useState('');
  const [skipToday, setSkipToday] = useState(false);
  // Text that yields no sum counts as 0, so the checks below have a number to compare and the
  // confirm button stays disabled.
  const amount = fenOf(text) ?? 0;
  // Both ends are included: with a balance of 500 fen, 1 and 500 can be confirmed, while 0 and 501
  // can't.
  const isValid = amount >= 1 && amount <= balance;
  // Not the opposite of isValid: 0 is neither, so an empty field shows the plain note instead of
  // the alert.
  const isOver = amount > balance;
  // Shared by the cross and the 稍后再说 button, so both pass on the tick and a sum of 0, unlike going
  // back.
  const later = () => entry.close({ amount: 0, skipToday });
  return (
    <section className={styles.prompt} aria-label={`${provider} 转入`}>
      <DialogBody>
        <header>
          <div className={styles.to}>
            <span className={styles.box}>
              <Icon of={WalletMinimal} />
            </span>
            <div>
              <h2>{provider} 转入</h2>
              <p>开局前先把余额带入游戏账户</p>
            </div>
          </div>
          <IconButton label="关闭" className={styles.close} onClick={later}>
            <span>
              <Icon of={X} size={15} />
            </span>
          </IconButton>
          <span className={styles.have}>当前余额 ¥{yuan(balance)}</span>
        </header>
        <div className={styles.how}>
          <h3>转入金额</h3>
          <div className={`${styles.field} ${isValid ? styles.valid : ''}`}>
            ¥
            <SumInput aria-label="转入金额" value={text} onChange={setText} />
            <Button size="small" look="tint" onClick={() => setText(yuan(balance))}>
              全部
            </Button>
          </div>
          <p className={`${styles.note} ${isOver ? styles.over : ''}`} role={isOver ? 'alert' : undefined}>
            {isOver ? '输入金额不能超过当前余额' : `资金将从钱包余额转入 ${provider}`}
          </p>
          <div className={styles.way} aria-hidden>
            <span className={styles.coins}>
              <img src="/images/common/coins.png" alt="" />
              <img src="/images/common/coins.png" alt="" />
            </span>
            <Icon of={ArrowRight} size={18} />
            <span className={styles.there}>
              <Icon of={Gamepad2} size={16} />
              <span>{provider}</span>
            </span>
          </div>
        </div>
      </DialogBody>
      <div className={styles.choice}>
        <Button look="plain" onClick={later}>
          稍后再说
        </Button>
        <Button disabled={!isValid} onClick={() => entry.close({ amount, skipToday })}>
          确认转入
        </Button>
      </div>
      <label className={styles.today}>
        <input type="checkbox" checked={skipToday} onChange={({ target }) => setSkipToday(target.checked)} />
        今日不再提醒
      </label>
    </section>
  );
}
