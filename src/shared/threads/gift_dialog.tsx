/*
 * Opens a dialog in which a signed-in person rewards the author of a post, and carries the payment
 * through. `GiftDialog.show` turns away guests and the post's own author before the navigator
 * opens a card. The card keeps the chosen gift, the amount as text, the message and a busy flag.
 * The text becomes fen only when it is drawn on the button or sent. Once `payOnce` answers `done`,
 * the card closes, the message goes out as a comment, and the caller's `onSuccess` runs last.
 */
import { Heart, X } from 'lucide-react';
import { useState } from 'react';
import { type Entry, navigator } from '@/core/router/navigator';
import { HapticService } from '@/core/services/device/haptic_service';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import type { Thread } from '@/domain/models/community';
import { DialogBody } from '@/kit/dialogs/dialog_body';
import { Field } from '@/kit/forms/field';
import { selectAll } from '@/kit/forms/select_all';
import { TextArea } from '@/kit/forms/text_area';
import { ToastService } from '@/kit/toast/toast_service';
import { Button, IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { placesOf } from '../comments/comment_writer';
import { yuan } from '../money/money';
import { payOnce } from '../paying/pay_once';
import styles from './gift_dialog.module.css';
import { longestMessage, rewardFen, sayWithReward } from './reward';

interface GiftDialogProps {
  post: Thread;
  onSuccess?: () => void;
}

/** Rewards the author of a post. */
export const GiftDialog = {
  show(post: GiftDialogProps['post'], onSuccess?: () => void): void {
    // The callback calls `show` again with the same post and `onSuccess`, so the request need not
    // be made anew after a login. Until `checkLogin` answers true, nothing below runs.
    if (!UserSessionService.checkLogin(() => GiftDialog.show(post, onSuccess))) return;
    // An `ext_info.user_id` of 0 or one that is missing gives way to `post.user_id`, hence `||`
    // and not `??`.
    if ((post.ext_info.user_id || post.user_id) === BlocObj.user.userId) {
      ToastService.show('不能打赏自己的帖子');
      return;
    }
    navigator.open({
      kind: 'dialog',
      name: 'gift',
      closesBeside: true,
      view: (entry) => <GiftCard entry={entry} post={post} onSuccess={onSuccess} />,
    });
  },
};

/** The number is that of the emoji over the amount. */
const gifts = [
  { amount: '1.00', label: '¥1', emoji: 106 },
  { amount: '6.66', label: '¥6.66', emoji: 99 },
  { amount: '10.00', label: '¥10', emoji: 107 },
  { amount: '52.00', label: '¥52', emoji: 67 },
  { amount: '88.00', label: '¥88', emoji: 113 },
  { amount: undefined, label: '自定义', emoji: 80 },
] as const;
/**
 * Index 5, the gift without a fixed amount. It has to stay last in `gifts`: the amount field is
 * drawn only while `chosen` equals this index.
 */
const custom = gifts.length - 1;

/**
 * The empty `alt` keeps the picture silent for screen readers, since the words beside it already
 * say what it stands for.
 */
const Emoji = ({ number }: { number: number }) => <img src={`/images/emoji/${number}.png`} alt="" draggable={false} />;

/**
 * `busy` spans the whole payment: it makes the body inert and is passed to the button. After a
 * success it stays set, because the card closes, and after a failure it is cleared with the choice
 * and the words still in place.
 */
function GiftCard({ entry, post, onSuccess }: GiftDialogProps & { entry: Entry }) {
  // This index and the one in the next line belong together: the card starts with ¥6.66 marked and
  // "6.66" as its amount. Changing one alone would mark one gift and pay for another.
  const [chosen, setChosen] = useState(1);
  const [amount, setAmount] = useState<string>(gifts[1].amount);
  const [message, setMessage] = useState('');
  const [busy, setBusy] = useState(false);

  const choose = (index: number) => {
    HapticService.lightImpact();
    setChosen(index);
    // The custom gift has no amount of its own, so the last one stays: going from ¥10 to it opens
    // the field with "10.00", ready to be typed over.
    setAmount(gifts[index]!.amount ?? amount);
  };

  const send = async () => {
    // "6.66" becomes 666. Text that holds no amount becomes 0, as "0.004" does, while "0.005"
    // counts as 1 and passes the check below.
    const fen = rewardFen(amount);
    if (fen < 1) return ToastService.show('请输入有效的打赏金额');
    // Shared by a payment that is done at once and by `onPaidLater`. It holds the `fen` and
    // `message` of the moment the button was pressed, so a late call speaks of the sum that was
    // really paid.
    const finish = async () => {
      // Closing comes first because `sayWithReward` may ask several times whether to send refused
      // words again. `onSuccess` waits for that to end, but does not depend on whether the comment
      // was posted.
      entry.close();
      if (message.trim() !== '') await sayWithReward(post, fen, message.trim());
      onSuccess?.();
    };
    setBusy(true);
    const payment = await payOnce(
      { kind: 'reward', post: post.id, sum: fen },
      { loading: false, onPaidLater: () => void finish() },
    );
    // Covers an `undefined` answer as well as each state other than `done`. Without an answer
    // there is no reason to show, so the card is only unlocked.
    if (payment?.state !== 'done') {
      setBusy(false);
      if (payment) ToastService.error(payment.reason);
      return;
    }
    HapticService.mediumImpact();
    // The service's own words are used only if they are a string. Whatever else stands there, or
    // nothing at all, gives the fixed thanks.
    const thanks = payment.answer?.data?.message;
    ToastService.success(typeof thanks === 'string' ? thanks : '打赏成功！感谢您的支持~');
    await finish();
  };

  return (
    <section className={styles.card} aria-label="打赏">
      <IconButton label="关闭" className={styles.close} onClick={() => entry.close()}>
        <Icon of={X} />
      </IconButton>
      <DialogBody className={styles.content} inert={busy}>
        <header>
          <Emoji number={107} />
          <h3>感谢您的支持</h3>
          <p>您的打赏是对作者最大的鼓励</p>
        </header>
        <div className={styles.gifts} role="radiogroup" aria-label="打赏金额">
          {gifts.map(({ label, emoji }, index) => (
            // biome-ignore lint/a11y/useSemanticElements: a radio of the engine's cannot look like this.
            <button
              key={label}
              type="button"
              role="radio"
              aria-checked={index === chosen}
              onClick={() => choose(index)}
            >
              <Emoji number={emoji} />
              {label}
            </button>
          ))}
        </div>
        <div className={styles.fields}>
          {chosen === custom && (
            <Field
              autoFocus
              kind="decimal"
              before="¥"
              placeholder="输入金额"
              value={amount}
              onFocus={selectAll}
              onChange={setAmount}
            />
          )}
          <TextArea
            rows={1}
            placeholder="留言会显示在评论区~ (选填)"
            longest={longestMessage}
            sizeOf={placesOf}
            value={message}
            onChange={setMessage}
          />
        </div>
      </DialogBody>
      <Button wide busy={busy} onClick={() => void send()}>
        {busy ? (
          '打赏中...'
        ) : (
          <>
            <Icon of={Heart} size={18} />
            打赏 ¥{yuan(rewardFen(amount))}
          </>
        )}
      </Button>
    </section>
  );
}
