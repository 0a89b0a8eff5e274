import { useLayoutEffect, useRef } from 'react';
import styles from './field.module.css';
import { TextLines, type TextLinesProps } from './text_input';

interface TextAreaProps extends Omit<TextLinesProps, 'ref'> {
  label?: string;
  /** Grows from these lines with its text. */
  rows?: number;
}

/** A field for more than a line. */
export function TextArea({ label, value, rows = 4, className, ...rest }: TextAreaProps) {
  const area = useRef<HTMLTextAreaElement>(null);
  useLayoutEffect(() => {
    const { style } = area.current!;
    // An empty one that has never grown needs no layout to know its height.
    if (value === '' && style.height === '') return;
    style.height = 'auto';
    style.height = `${area.current!.scrollHeight}px`;
  }, [value]);
  return (
    <div className={className}>
      <div className={`${styles.field} ${styles.area}`}>
        <TextLines {...rest} ref={area} rows={rows} aria-label={label ?? rest.placeholder} value={value} />
      </div>
    </div>
  );
}
