/*
 * Wraps a textarea whose text belongs to the owner and whose height follows that text. After each
 * change of `value` the height is measured anew before the browser paints. An error colours the
 * frame and appears as a note below, tied to the field for screen readers.
 */
import { type TextareaHTMLAttributes, useId, useLayoutEffect, useRef } from 'react';
import { FieldNote } from './field';
import styles from './field.module.css';

interface TextAreaProps extends Omit<TextareaHTMLAttributes<HTMLTextAreaElement>, 'value' | 'onChange'> {
  /**
   * Not drawn: it names the field for a screen reader, and the placeholder does so where it is
   * missing.
   */
  label?: string;
  value: string;
  onChange: (text: string) => void;
  /** Grows from these lines with its text. */
  rows?: number;
  /** Shows how much of `maxLength` is used. */
  counts?: boolean;
  error?: string;
}

/** A field for more than a line. */
export function TextArea({
  label,
  value,
  onChange,
  rows = 4,
  counts,
  error,
  className,
  maxLength,
  ...rest
}: TextAreaProps) {
  const area = useRef<HTMLTextAreaElement>(null);
  const note = useId();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the height follows the text.
  useLayoutEffect(() => {
    const { style } = area.current!;
    // `scrollHeight` is never less than the present height, so without this step the field would
    // grow but not shrink when text is deleted.
    style.height = 'auto';
    style.height = `${area.current!.scrollHeight}px`;
  }, [value]);
  return (
    <div className={className}>
      <div className={`${styles.field} ${styles.area} ${error ? styles.wrong : ''}`}>
        <textarea
          {...rest}
          ref={area}
          rows={rows}
          maxLength={maxLength}
          aria-label={label ?? rest.placeholder}
          aria-invalid={error !== undefined}
          aria-describedby={error ? note : undefined}
          value={value}
          onChange={(event) => onChange(event.target.value)}
        />
        {counts && maxLength && (
          <span className={styles.counter} aria-hidden>
            {value.length}/{maxLength}
          </span>
        )}
      </div>
      {error && <FieldNote id={note} text={error} />}
    </div>
  );
}
