/*
 * Offers two bars of the same look: a button that only leads on, and a real field with buttons to
 * clear and to search. Neither holds any text. The field shows the owner's `value`, hands each
 * edit to `onChange`, and tells of Enter or a press on the search button through the same
 * `onSubmit`.
 */
import { Flame, Search, X } from 'lucide-react';
import { type Ref, useId } from 'react';
import { IconButton } from '../widgets/button';
import { Icon } from '../widgets/icon';
import styles from './search_bar.module.css';

interface SearchLinkProps {
  /** What to look for, as a suggestion. */
  hint: string;
  /** A word at the end, such as "热搜". */
  hot?: string;
  onPress: () => void;
  className?: string;
  testId?: string;
}

/** Looks like a search field and leads to the page that has one. */
export const SearchLink = ({ hint, hot, onPress, className = '', testId }: SearchLinkProps) => (
  <button
    type="button"
    aria-label="搜索"
    className={`${styles.bar} ${className}`}
    data-testid={testId}
    onClick={onPress}
  >
    <Icon of={Search} size={18} className={styles.glass} />
    <span className={styles.hint}>{hint}</span>
    {hot && (
      <span className={styles.hot}>
        <Icon of={Flame} size={13} />
        {hot}
      </span>
    )}
  </button>
);

interface SearchFieldProps {
  /**
   * Reaches the input itself, so that the owner can focus it.
   */
  ref?: Ref<HTMLInputElement>;
  value: string;
  onChange: (text: string) => void;
  /**
   * Gets no text; the owner searches for the `value` it already holds.
   */
  onSubmit: () => void;
  placeholder: string;
  maxLength?: number;
  autoFocus?: boolean;
  className?: string;
  testId?: string;
}

/** The field of a search page. */
export function SearchField({
  ref,
  value,
  onChange,
  onSubmit,
  placeholder,
  maxLength,
  autoFocus,
  className = '',
  testId,
}: SearchFieldProps) {
  // Ties the magnifying glass to its own input, so a tap on it focuses the field even with several
  // on a page.
  const field = useId();
  return (
    <search className={`${styles.bar} ${className}`}>
      <label htmlFor={field} aria-label="搜索">
        <Icon of={Search} size={18} className={styles.glass} />
      </label>
      <input
        ref={ref}
        id={field}
        type="text"
        inputMode="search"
        enterKeyHint="search"
        autoComplete="off"
        // biome-ignore lint/a11y/noAutofocus: whoever opens a search page is about to type.
        autoFocus={autoFocus}
        placeholder={placeholder}
        maxLength={maxLength}
        value={value}
        data-testid={testId}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={(event) => {
          // There is no form to submit, so Enter is handled here. While an input method composes,
          // Enter confirms its suggestion and must not start a search with half a word.
          if (event.key === 'Enter' && !event.nativeEvent.isComposing) onSubmit();
        }}
      />
      {value !== '' && (
        <IconButton label="清空" className={styles.clear} onClick={() => onChange('')}>
          <Icon of={X} size={16} />
        </IconButton>
      )}
      <button type="button" className={styles.go} onClick={onSubmit}>
        搜索
      </button>
    </search>
  );
}
