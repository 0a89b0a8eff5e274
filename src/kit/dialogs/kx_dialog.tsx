import { Fragment, type ReactNode } from 'react';
import { type Entry, navigator } from '@/core/router/navigator';
import { DialogBody } from './dialog_body';
import styles from './kx_dialog.module.css';

interface DialogTexts {
  title?: string;
  yes?: string;
  /** False for what has to be read: neither the back gesture nor a change of pages takes it away. */
  dismissible?: boolean;
}

interface ConfirmOptions extends DialogTexts {
  text?: string;
  /** Takes the place of `text`. */
  textWidget?: ReactNode;
  cancel?: string;
  cancelCallBack?: () => void;
}

interface AlertOptions extends DialogTexts {
  /** What it says is so until then. */
  until?: Promise<unknown>;
  yesCallBack?: () => void;
}

/** The red card: one question or one notice. It closes before it does what its button says. */
export const KxDialog = {
  /** Resolves when the card has closed, whichever way. */
  async showCustomDialog(
    onConfirm: () => void,
    { title, text, textWidget, yes = '确定', cancel = '取消', cancelCallBack, dismissible }: ConfirmOptions = {},
  ): Promise<void> {
    const view = (entry: Entry) => (
      <RedCard title={title} message={textWidget ?? text}>
        <button type="button" className={styles.no} onClick={() => closeThen(entry, cancelCallBack)}>
          {cancel}
        </button>
        <button type="button" className={styles.yes} onClick={() => closeThen(entry, onConfirm)}>
          {yes}
        </button>
      </RedCard>
    );
    await navigator.open({ kind: 'dialog', name: 'confirm', dismissible, view }).result;
  },

  /** Whether the person said yes. */
  async ask(question: Omit<ConfirmOptions, 'cancelCallBack'>): Promise<boolean> {
    let isSure = false;
    const sure = () => {
      isSure = true;
    };
    await KxDialog.showCustomDialog(sure, question);
    return isSure;
  },

  alert(message: string, { title, yes = '确定', yesCallBack, dismissible, until }: AlertOptions = {}): void {
    const view = (entry: Entry) => (
      <RedCard title={title} message={message}>
        <button type="button" className={`${styles.yes} ${styles.only}`} onClick={() => closeThen(entry, yesCallBack)}>
          {yes}
        </button>
      </RedCard>
    );
    const alert = navigator.open({ kind: 'dialog', name: 'alert', dismissible, view });
    void until?.then(() => alert.close());
  },
};

/** A second tap while the card leaves does nothing. */
function closeThen(entry: Entry, action: (() => void) | undefined): void {
  if (!entry.isOpen) return;
  entry.close();
  action?.();
}

interface RedCardProps {
  title?: string;
  message: ReactNode;
  /** Its buttons. */
  children: ReactNode;
}

/** So many characters fit on one of its lines. */
const line = 17;
const words = new Intl.Segmenter('zh', { granularity: 'word' });

/** Lines break after a clause; only within one that is longer than a line also between its words. */
function Message({ text }: { text: string }) {
  if (text.split(/[\s，。？！；：、]/).every(({ length }) => length <= line)) return text;
  return [...words.segment(text)].map(({ segment, index, isWordLike }) => (
    <Fragment key={index}>
      {isWordLike && !/[“《（]/.test(text.charAt(index - 1)) && <wbr />}
      {segment}
    </Fragment>
  ));
}

const RedCard = ({ title, message, children }: RedCardProps) => (
  <div className={styles.card}>
    {title && <h3>{title}</h3>}
    <DialogBody className={styles.message}>
      {typeof message === 'string' ? <Message text={message} /> : message}
    </DialogBody>
    <div className={styles.buttons}>{children}</div>
  </div>
);
