/*
 * Opens a dialog that begins the free trial or sells the month card, and answers with a boolean.
 * The main button runs take, which goes straight to enter for a trial and through buyMonthCard for
 * a card. There payOnce does the paying, settle brings the new rights into the shared store, and
 * closing the entry with the answer resolves the promise of showAIAccessDialog. A failed try
 * leaves the dialog open for another.
 */
import { CalendarHeart, Sparkles, Wallet, X } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { type Entry, navigator } from '@/core/router/navigator';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import { accessOf, offeredPlan } from '@/domain/models/companion';
import { isObject } from '@/domain/parse';
import { DialogBody } from '@/kit/dialogs/dialog_body';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { Button, IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { knownYuan, newPrice } from '@/shared/money/money';
import type { Thing } from '@/shared/once/things';
import { payOnce } from '@/shared/paying/pay_once';
import { dialogTexts } from './access_texts';
import { aiAccess } from './ai_access';
import styles from './ai_access_dialog.module.css';

/** Offers the trial, or the month card to whoever has used it. Resolves to whether the person may talk now. */
export async function showAIAccessDialog(message: string): Promise<boolean> {
  const dialog = navigator.open<boolean>({
    kind: 'dialog',
    name: 'ai_access',
    closesBeside: true,
    shade: 0.72,
    // Trimmed here so that a message of blanks counts as none, and the dialog falls back to its
    // own words.
    view: (entry) => <AccessDialog message={message.trim()} entry={entry as Entry<boolean>} />,
  });
  // The cross and the way to the wallet close without a value; that becomes false, so callers get
  // a plain boolean.
  return (await dialog.result) ?? false;
}

/** The service says how things stand now; without its word it is asked. */
async function settle(access: unknown, done: string): Promise<boolean> {
  // Rights that came with the payment are put in by granted, which also outdates any refresh still
  // under way, so an older answer cannot overwrite them.
  if (isObject(access)) aiAccess.granted(accessOf(access));
  else await aiAccess.refresh();
  ToastService.success(done);
  // Read after the store has been brought up to date: the answer is what the store says of access,
  // not merely that a payment went through.
  return aiAccess.state.access.has_access;
}

async function enter(entry: Entry<boolean>, way: Thing, done: string): Promise<void> {
  // Three endings are told apart: done closes the dialog with the new standing, another outcome
  // shows its reason, and no outcome at all leaves the dialog as it is without a word.
  const ended = await payOnce(way, { loading: '处理中...', onPaidLater: () => void aiAccess.refresh() });
  if (ended?.state === 'done') entry.close(await settle(ended.answer?.data?.access, done));
  else if (ended) ToastService.error(ended.reason);
}

/**
 * The plan on screen is noted before the refresh and compared with the one offered after it. Seen
 * at 30 and now offered at 35, it is not paid: the person is told of the new price, and a second
 * press compares 35 with 35 and goes on to enter. With no plan seen before, the first press just
 * loads one to look at.
 */
async function buyMonthCard(entry: Entry<boolean>): Promise<void> {
  const seen = offeredPlan(aiAccess.state.plans);
  await runWithLoading(seen ? '处理中...' : '正在加载月卡方案', () => aiAccess.refresh());
  const plan = offeredPlan(aiAccess.state.plans);
  if (!plan) return ToastService.show('暂未获取到月卡方案');
  // Its price is seen before it is paid.
  if (!seen) return;
  // The id is compared too, since another plan at the same price is not what the person agreed to.
  if (plan.id !== seen.id || plan.price !== seen.price) return ToastService.show(newPrice);
  await enter(entry, { kind: 'month card', id: plan.id, sum: plan.price }, 'AI 女友月卡购买成功');
}

function AccessDialog({ message, entry }: { message: string; entry: Entry<boolean> }) {
  const { access, plans } = useStore(aiAccess);
  const balance = useStore(BlocObj.user, ({ user }) => user?.balance);
  // Asks by itself when the store holds no plans yet; otherwise it shows at once what the cards
  // have already loaded.
  useEffect(() => {
    if (aiAccess.state.plans.length === 0) void aiAccess.refresh();
  }, []);
  const [isEntering, setEntering] = useState(false);
  const texts = dialogTexts(access, plans);
  // What was taken stands there until the card has gone, whatever the service offers next.
  const shown = useRef(texts);
  // While nothing is being taken the ref follows the store. The store changes before the entry
  // closes, so without this halt a trial just begun would swap the words under the person's eyes.
  if (!isEntering) shown.current = texts;
  const take = async () => {
    setEntering(true);
    if (access.can_start_trial) await enter(entry, { kind: 'trial' }, '免费试用已开启');
    else await buyMonthCard(entry);
    // After success the entry is closed and the flag stays set, which keeps the old words to the
    // end. After a failure it is dropped, and a changed price becomes visible.
    if (entry.isOpen) setEntering(false);
  };
  // Closes first, so whoever awaits the dialog gets false; the purchase is not taken up again
  // after topping up.
  const topUp = () => {
    entry.close();
    void navigator.push('/my/recharge');
  };
  const words = shown.current;
  return (
    <div className={styles.whole} data-theme="dark" data-section="companion">
      <section className={styles.card} aria-label={words.title}>
        <DialogBody>
          <header>
            <div>
              <h2>{words.title}</h2>
              <small className={styles.line}>{words.line}</small>
            </div>
            <em>{words.corner}</em>
            <Icon of={Sparkles} size={64} className={styles.light} />
          </header>
          <div className={styles.body}>
            <span className={styles.badge}>{words.badge}</span>
            <strong>{words.price}</strong>
            <p>{words.under}</p>
            <div className={styles.facts}>
              <div>
                <small>
                  <Icon of={CalendarHeart} size={13} />
                  开通内容
                </small>
                <b>{words.content}</b>
              </div>
              <div>
                <small>
                  <Icon of={Wallet} size={13} />
                  支付方式
                </small>
                <b>{words.payment}</b>
              </div>
              <p>
                钱包余额 ¥{knownYuan(balance)}
                <i>{words.tag}</i>
              </p>
            </div>
            <p className={styles.message}>{message || words.message}</p>
          </div>
        </DialogBody>
        <div className={styles.buttons}>
          <Button look="plain" size="middle" onClick={topUp}>
            <Icon of={Wallet} size={16} />
            前往充值
          </Button>
          <Button size="middle" onClick={() => void take()}>
            {words.button}
          </Button>
        </div>
      </section>
      <IconButton label="关闭" className={styles.close} onClick={() => entry.close()}>
        <Icon of={X} size={20} />
      </IconButton>
    </div>
  );
}
