/*
 * Wraps the plain text input in a styled row with its tools and, when there is an error, a note
 * beneath. The text belongs to the parent: typing and the clear button both leave through
 * `onChange`, and the field changes when `value` comes back. The only state kept here is whether a
 * password is shown.
 */
import { CircleAlert, Eye, EyeOff, X } from 'lucide-react';
import { type ReactNode, useId, useState } from 'react';
import { IconButton } from '../widgets/button';
import { Icon } from '../widgets/icon';
import styles from './field.module.css';
import { TextInput, type TextInputProps } from './text_input';

interface FieldProps extends Omit<TextInputProps, 'type'> {
  /** What a screen reader says; the placeholder unless given. */
  label?: string;
  /** Chooses the keyboard; a password can be shown. */
  kind?: 'text' | 'phone' | 'digits' | 'decimal' | 'password' | 'search';
  /**
   * An empty string draws no note and no error style.
   */
  error?: string;
  before?: ReactNode;
  after?: ReactNode;
}

/** Under a field: what is wrong with it. */
const FieldNote = ({ id, text }: { id: string; text: string }) => (
  <p id={id} className={styles.note} role="alert">
    <Icon of={CircleAlert} size={13} />
    {text}
  </p>
);

/**
 * These values only suggest a keyboard through `inputMode`. The `type` stays `text` or `password`,
 * so `digits` by itself keeps no letters out.
 */
const keyboards = {
  text: 'text',
  phone: 'tel',
  digits: 'numeric',
  decimal: 'decimal',
  password: 'text',
  search: 'search',
} as const;

/**
 * `rest` is spread first, so what is set here wins over it. `className` goes to the outer box, not
 * to the input.
 */
export function Field({
  label,
  value,
  onChange,
  kind = 'text',
  error,
  before,
  after,
  placeholder,
  className,
  ...rest
}: FieldProps) {
  const [shown, setShown] = useState(false);
  // Ties the input to its note by `aria-describedby`, and only while the note is drawn.
  const note = useId();
  return (
    <div className={className}>
      <div className={`${styles.field} ${error ? styles.wrong : ''}`}>
        {before}
        <TextInput
          {...rest}
          type={kind === 'password' && !shown ? 'password' : 'text'}
          inputMode={keyboards[kind]}
          enterKeyHint={kind === 'search' ? 'search' : rest.enterKeyHint}
          aria-label={label ?? placeholder}
          aria-invalid={error !== undefined}
          aria-describedby={error ? note : undefined}
          placeholder={placeholder}
          value={value}
          onChange={onChange}
        />
        {value !== '' && !rest.disabled && (
          <IconButton label="清空" className={styles.tool} tabIndex={-1} keepsFocus onClick={() => onChange('')}>
            <Icon of={X} size={18} />
          </IconButton>
        )}
        {kind === 'password' && (
          <IconButton
            label={shown ? '隐藏密码' : '显示密码'}
            className={styles.tool}
            keepsFocus
            onClick={() => setShown(!shown)}
          >
            <Icon of={shown ? Eye : EyeOff} size={18} />
          </IconButton>
        )}
        {after}
      </div>
      {error && <FieldNote id={note} text={error} />}
    </div>
  );
}
