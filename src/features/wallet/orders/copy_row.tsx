/*
 * Draws one labelled value with a button that copies it through the phone. The outcome goes to a
 * toast, and a success also turns the button's caption to its copied form until a timer sets it
 * back.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { reasonOf } from '@/core/errors/reason_of';
import { ToastService } from '@/kit/toast/toast_service';
import { Button } from '@/kit/widgets/button';
import { phone } from '@/platform/phone';
import styles from './pay_card_page.module.css';

interface CopyRowProps {
  label: string;
  /** What is copied, and shown unless there are children. */
  text: string;
  /** Names it in the toasts. */
  what: string;
  children?: ReactNode;
}

const shown = 3000;

export function CopyRow({ label, text, what, children = text }: CopyRowProps) {
  const [copied, setCopied] = useState(false);
  useEffect(() => {
    // A second copy within the three seconds sets the same value, so this effect doesn't run again
    // and the caption still falls back three seconds after the first. The cleanup stops the timer
    // when the row goes away.
    if (!copied) return;
    const timer = setTimeout(() => setCopied(false), shown);
    return () => clearTimeout(timer);
  }, [copied]);
  const copy = async () => {
    try {
      await phone.copy(text);
      ToastService.success(`成功复制${what}`);
      setCopied(true);
    } catch (error) {
      ToastService.error(`${what}复制失败：${reasonOf(error)}，请手动对照填写`);
    }
  };
  return (
    <div className={styles.row}>
      <span>{label}：</span>
      <p>{children}</p>
      <Button look="tint" size="small" aria-label={`复制${what}`} onClick={copy}>
        {copied ? '复制成功' : '复制'}
      </Button>
    </div>
  );
}
