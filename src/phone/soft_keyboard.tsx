import { ArrowBigUp, ArrowBigUpDash, ChevronDown, CornerDownLeft, Delete } from 'lucide-react';
import { type CSSProperties, type PointerEvent, type ReactNode, useRef, useState } from 'react';
import { Glass } from '@/core/router/glass';
import { useValue } from '@/core/state/use_store';
import { Icon } from '@/kit/widgets/icon';
import type { SimulatedPhone, TypedField } from '@/platform/page/phone';
import styles from './soft_keyboard.module.css';

/** Each face has three rows; beside the last one stand the key named here and the one that erases. */
const faces = {
  letters: { rows: ['qwertyuiop', 'asdfghjkl', 'zxcvbnm'], beside: '大写', below: '123' },
  digits: { rows: ['1234567890', '-/:;()¥&@"', ".,?!'_~"], beside: '#+=', below: 'ABC' },
  signs: { rows: ['[]{}#%^*+=', '\\|<>$`、？！：', ".,?!'_~"], beside: '123', below: 'ABC' },
} as const;
type Face = keyof typeof faces;
const faceOf: Record<string, Face> = { ABC: 'letters', 123: 'digits', '#+=': 'signs' };
const pad = [...'123456789'];

/** A second touch on the capitals within this time makes them stay. */
const quick = 400;
/** Held, the key that erases goes on after the first time, then ever again after the second. */
const [firstRepeat, nextRepeat] = [450, 70];

interface Hold {
  of?: TypedField;
  face: Face;
  capitals: 'off' | 'once' | 'on';
  /** When they were asked for. */
  since?: number;
}

/** The phone's keyboard. Its keys type; for Chinese the computer's own input method is at hand. */
export function SoftKeyboard({ phone }: { phone: SimulatedPhone }) {
  const height = useValue(phone.keyboard);
  const field = useValue(phone.field);
  const last = useRef(0);
  const [held, setHeld] = useState<Hold>();
  if (height > 0) last.current = height;
  // Its many keys are drawn when they are first needed.
  if (last.current === 0) return null;

  // Every field begins with its letters.
  const first: Hold = { face: 'letters', capitals: field?.keys === 'capitals' ? 'on' : 'off' };
  const { face, capitals, since = 0 } = held && held.of === field ? held : first;
  const hold = (change: Partial<Hold>) => setHeld({ of: field, face, capitals, ...change });
  const isUpper = face === 'letters' && capitals !== 'off';
  const write = (text: string) => {
    field?.press(isUpper ? text.toUpperCase() : text);
    if (capitals === 'once') hold({ capitals: 'off' });
  };
  const shift = ({ timeStamp }: PointerEvent) => {
    const next = capitals === 'off' ? 'once' : capitals === 'once' && timeStamp - since < quick ? 'on' : 'off';
    hold({ capitals: next, since: timeStamp });
  };
  const key = (label: string, look = '') => (
    <Key key={label} label={label} className={look} press={() => write(label)}>
      <span data-text={isUpper ? label.toUpperCase() : label} />
    </Key>
  );
  const turn = (label: string) => (
    <Key label={label} className={styles.tool} press={() => hold({ face: faceOf[label]!, capitals: first.capitals })}>
      <span data-text={label} />
    </Key>
  );
  const erase = (
    <Key label="删除" className={styles.tool} press={(event) => repeat(event, () => field?.press('Backspace'))}>
      <Icon of={Delete} size={20} />
    </Key>
  );
  const { rows, beside, below } = faces[face];

  return (
    <>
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
          <Key label="收起键盘" className={styles.down} release={() => void phone.hideKeyboard()}>
            <Icon of={ChevronDown} size={20} />
          </Key>
        </div>
        {field?.keys === 'digits' || field?.keys === 'decimal' ? (
          <div className={styles.pad}>
            {pad.map((one) => key(one))}
            {field.keys === 'decimal' ? key('.', styles.tool) : <i />}
            {key('0')}
            {erase}
          </div>
        ) : (
          <>
            <div className={styles.row}>{[...rows[0]].map((one) => key(one))}</div>
            <div className={styles.row}>{[...rows[1]].map((one) => key(one))}</div>
            <div className={styles.row}>
              {face === 'letters' ? (
                <Key label={beside} className={`${styles.tool} ${isUpper ? styles.on : ''}`} press={shift}>
                  <Icon of={capitals === 'on' ? ArrowBigUpDash : ArrowBigUp} size={20} filled={isUpper} />
                </Key>
              ) : (
                turn(beside)
              )}
              {[...rows[2]].map((one) => key(one))}
              {erase}
            </div>
            <div className={styles.row}>
              {turn(below)}
              {key('，', styles.tool)}
              <Key label="空格" className={styles.space} press={() => write(' ')}>
                <span data-text="空格" />
              </Key>
              {key('。', styles.tool)}
              <Key label="换行" className={styles.enter} release={() => field?.press('Enter')}>
                <Icon of={CornerDownLeft} size={20} />
              </Key>
            </div>
          </>
        )}
      </div>
      <Glass over={height > 0} height={last.current} />
    </>
  );
}

/** As long as the finger stays on the key. */
function repeat({ currentTarget, pointerId }: PointerEvent<HTMLElement>, work: () => void): void {
  work();
  currentTarget.setPointerCapture(pointerId);
  let timer = setTimeout(function again() {
    work();
    timer = setTimeout(again, nextRepeat);
  }, firstRepeat);
  currentTarget.addEventListener('lostpointercapture', () => clearTimeout(timer), { once: true });
}

interface KeyProps {
  label: string;
  className?: string;
  /** At once: of two thumbs the first may leave last. */
  press?: (event: PointerEvent<HTMLElement>) => void;
  /** For what takes the keyboard away. */
  release?: () => void;
  children: ReactNode;
}

/** Not a button: nothing here may take the focus from the field. */
const Key = ({ label, className, press, release, children }: KeyProps) => (
  <div
    className={`${styles.key} ${className ?? ''}`}
    data-key={label}
    onPointerDown={(event) => event.button === 0 && press?.(event)}
    onPointerUp={(event) => event.button === 0 && release?.()}
  >
    {children}
  </div>
);
