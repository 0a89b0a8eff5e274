/*
 * Asks the viewer to confirm the purchase of a chapter and answers with a boolean. Nothing is paid
 * here: the two buttons only close the dialog's entry with false or true, and the caller waits on
 * the entry's result until one of them, or something else, has closed it.
 */
import { BookOpen } from 'lucide-react';
import { navigator } from '@/core/router/navigator';
import type { NovelItem } from '@/domain/models/novel';
import { DialogBody } from '@/kit/dialogs/dialog_body';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import styles from './ask_to_buy.module.css';

/** Shows book, chapter and price once more before anything is paid. */
export const askToBuy = async ({ title, chapterTitle, displayPriceText }: NovelItem): Promise<boolean> => {
  const { result } = navigator.open<boolean>({
    kind: 'dialog',
    name: 'buy_novel',
    view: (entry) => (
      <section className={styles.card}>
        <DialogBody className={styles.body}>
          <span className={styles.badge}>
            <Icon of={BookOpen} size={25} />
          </span>
          <h2>确认购买</h2>
          <p>购买后立即解锁完整正文</p>
          <div className={styles.bill}>
            <p>{title}</p>
            <b>{chapterTitle}</b>
            <div>
              需支付
              <strong>
                {displayPriceText}
                <small> 金币</small>
              </strong>
            </div>
          </div>
        </DialogBody>
        <div className={styles.buttons}>
          <Button look="plain" onClick={() => entry.close(false)}>
            取消
          </Button>
          <Button className={styles.buy} onClick={() => entry.close(true)}>
            确认购买
          </Button>
        </div>
      </section>
    ),
  });
  // Anything but true is a refusal, also the undefined of a dialog that was closed without a
  // value.
  return (await result) === true;
};
