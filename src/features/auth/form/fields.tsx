import { CircleAlert } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { Field } from '@/kit/forms/field';
import { TextInput } from '@/kit/forms/text_input';
import { useFirstFocus } from '@/kit/forms/use_first_focus';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Spinner } from '@/kit/widgets/spinner';
import { PhoneCodes } from '../phone_codes';
import styles from './fields.module.css';
import { digitsOf, editCode, editPhone, spacedPhone } from './phone_number';

interface EntryProps {
  value: string;
  error?: string;
  onChange: (value: string) => void;
}

/** A mainland number, grouped as people read it. */
export const PhoneField = ({ value, error, onChange }: EntryProps) => (
  <Field
    className={`${styles.field} ${styles.phone}`}
    kind="phone"
    name="phone"
    autoComplete="tel-national"
    placeholder="请输入手机号"
    label="手机号"
    value={spacedPhone(value)}
    error={error}
    before={<span className={styles.country}>+86</span>}
    take={editPhone}
    onChange={(text) => onChange(digitsOf(text))}
  />
);

interface PasswordFieldProps extends EntryProps {
  placeholder: string;
  /** A password that is being chosen, not one that is known. */
  isNew?: boolean;
}

export const PasswordField = ({ isNew, ...rest }: PasswordFieldProps) => (
  <Field
    {...rest}
    className={styles.field}
    kind="password"
    longest={20}
    autoComplete={isNew ? 'new-password' : 'current-password'}
  />
);

/** Seconds until the number may have another code. */
function useSecondsLeft(phone: string): number {
  const [seconds, setSeconds] = useState(() => PhoneCodes.secondsLeft(phone));
  useEffect(() => {
    const look = () => setSeconds(PhoneCodes.secondsLeft(phone));
    look();
    const timer = setInterval(look, 250);
    return () => clearInterval(timer);
  }, [phone]);
  return seconds;
}

interface SendAgainProps {
  phone: string;
  busy?: boolean;
  onSend: () => void;
}

/** A code field with its own way to get the code, for forms with several fields. */
export function CodeField({ phone, busy, onSend, ...rest }: EntryProps & SendAgainProps) {
  const seconds = useSecondsLeft(phone);
  const send = (
    <Button look="tint" size="small" className={styles.send} busy={busy} disabled={seconds > 0} onClick={onSend}>
      {seconds > 0 ? `${seconds} 秒` : '获取验证码'}
    </Button>
  );
  return (
    <Field
      {...rest}
      className={styles.field}
      kind="digits"
      autoComplete="one-time-code"
      placeholder="请输入验证码"
      longest={4}
      take={editCode}
      after={send}
    />
  );
}

/** Four boxes over one field, so that a code can be typed, pasted or filled in by the phone. */
export function CodeBoxes({ value, error, busy, onChange }: EntryProps & { busy?: boolean }) {
  const [focused, setFocused] = useState(false);
  const input = useRef<HTMLInputElement>(null);
  useFirstFocus(input);
  return (
    <div className={`${styles.code} ${error ? styles.wrong : ''}`}>
      {[0, 1, 2, 3].map((place) => (
        <span key={place} className={focused && !busy && place === value.length ? styles.now : ''}>
          {value[place]}
        </span>
      ))}
      <TextInput
        ref={input}
        inputMode="numeric"
        autoComplete="one-time-code"
        aria-label="验证码"
        aria-invalid={error !== undefined}
        readOnly={busy}
        value={value}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        longest={4}
        take={editCode}
        onChange={onChange}
      />
    </div>
  );
}

interface UnderCodeProps extends SendAgainProps {
  error?: string;
  /** Said while busy. */
  doing: string;
}

/** Under the boxes: what goes on, what went wrong, and when the next code can be had. */
export function SendAgain({ phone, busy, error, doing, onSend }: UnderCodeProps) {
  const seconds = useSecondsLeft(phone);
  if (busy)
    return (
      <div className={styles.again}>
        <span role="status">
          <Spinner brand />
          {doing}
        </span>
      </div>
    );
  return (
    <div className={styles.again}>
      {error && (
        <p role="alert">
          <Icon of={CircleAlert} size={13} />
          {error}
        </p>
      )}
      {seconds > 0 ? (
        <span>{seconds} 秒后可重新获取</span>
      ) : (
        <button type="button" onClick={onSend}>
          重新获取验证码
        </button>
      )}
    </div>
  );
}
