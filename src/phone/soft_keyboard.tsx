import { ArrowUp, ChevronDown, CornerDownLeft, Delete } from 'lucide-react';
import { type CSSProperties, type PointerEvent, type ReactNode, useRef, useState } from 'react';
import { useValue } from '@/core/state/use_store';
import { Icon } from '@/kit/widgets/icon';
import type { SimulatedPhone } from '@/platform/page/phone';
import styles from './soft_keyboard.module.css';
import { textField } from './watch_fields';

const letters = ['qwertyuiop', 'asdfghjkl', 'zxcvbnm'];
const digits = ['123', '456', '789'];
const numeric = new Set(['numeric', 'decimal', 'tel']);

/** The phone's keyboard. Its keys type; for Chinese the computer's own input method is at hand. */
export function SoftKeyboard({ phone }: { phone: SimulatedPhone }) {
  const height = useValue(phone.keyboard);
  const last = useRef(0);
  const [upper, setUpper] = useState(false);
  if (height > 0) last.current = height;
  // Its many keys are drawn when they are first needed.
  if (last.current === 0) return null;

  const field = textField(document.activeElement);
  const pad = field && (numeric.has(field.inputMode) || ['tel', 'number'].includes((field as HTMLInputElement).type));
  const type = (text: string) => {
    document.execCommand('insertText', false, upper ? text.toUpperCase() : text);
    setUpper(false);
  };
  const key = (label: string, look = '') => (
    <Key key={label} label={label} className={look} press={() => type(label)}>
      <span data-text={upper ? label.toUpperCase() : label} />
    </Key>
  );
  const erase = (
    <Key label="删除" className={styles.tool} press={() => document.execCommand('delete')}>
      <Icon of={Delete} size={20} />
    </Key>
  );
  const enter = (
    <Key label="换行" className={styles.enter} press={pressEnter}>
      <Icon of={CornerDownLeft} size={20} />
    </Key>
  );

  return (
    <div
      className={styles.keyboard}
      data-testid="soft-keyboard"
      data-open={height > 0 || undefined}
      style={{ '--height': `${last.current}px` } as CSSProperties}
      aria-hidden
      // The field keeps the focus.
      onPointerDown={(event) => event.preventDefault()}
      onMouseDown={(event) => event.preventDefault()}
    >
      <div className={styles.head}>
        <span data-text="可直接用电脑键盘输入" />
        <Key label="收起键盘" className={styles.down} press={() => void phone.hideKeyboard()}>
          <Icon of={ChevronDown} size={20} />
        </Key>
      </div>
      {pad ? (
        <div className={styles.pad}>
          {digits.flatMap((row) => [...row].map((one) => key(one)))}
          {key('.', styles.tool)}
          {key('0')}
          {erase}
        </div>
      ) : (
        <>
          <div className={styles.row}>{[...letters[0]!].map((one) => key(one))}</div>
          <div className={styles.row}>{[...letters[1]!].map((one) => key(one))}</div>
          <div className={styles.row}>
            <Key label="大写" className={`${styles.tool} ${upper ? styles.on : ''}`} press={() => setUpper(!upper)}>
              <Icon of={ArrowUp} size={20} />
            </Key>
            {[...letters[2]!].map((one) => key(one))}
            {erase}
          </div>
          <div className={styles.row}>
            {key('，', styles.tool)}
            <Key label="空格" className={styles.space} press={() => type(' ')}>
              <span data-text="空格" />
            </Key>
            {key('。', styles.tool)}
            {enter}
          </div>
        </>
      )}
    </div>
  );
}

interface KeyProps {
  label: string;
  className?: string;
  press: () => void;
  children: ReactNode;
}

/** Not a button: nothing here may take the focus from the field. */
const Key = ({ label, className, press, children }: KeyProps) => (
  <div
    className={`${styles.key} ${className ?? ''}`}
    data-key={label}
    onPointerUp={(event: PointerEvent) => event.button === 0 && press()}
  >
    {children}
  </div>
);

function pressEnter(): void {
  const field = document.activeElement;
  const init = { key: 'Enter', code: 'Enter', keyCode: 13, bubbles: true, cancelable: true };
  if (!field?.dispatchEvent(new KeyboardEvent('keydown', init))) return;
  if (field instanceof HTMLInputElement) field.form?.requestSubmit();
  else document.execCommand('insertLineBreak');
}
