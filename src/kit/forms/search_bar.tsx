import { Flame, Search, X } from 'lucide-react';
import { type RefObject, useId, useRef } from 'react';
import { BackButton } from '../widgets/back_button';
import { IconButton } from '../widgets/button';
import { Icon } from '../widgets/icon';
import styles from './search_bar.module.css';
import { TextInput } from './text_input';
import { useFirstFocus } from './use_first_focus';

interface SearchLinkProps {
  /** What to look for, as a suggestion. */
  hint: string;
  /** A word at the end, such as "热搜". */
  hot?: string;
  /** What a tap does, in red at the end. */
  action?: string;
  onPress: () => void;
  className?: string;
  testId?: string;
}

/** Looks like a search field and leads to the page that has one. */
export const SearchLink = ({ hint, hot, action, onPress, className = '', testId }: SearchLinkProps) => (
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
    {action && <b className={styles.action}>{action}</b>}
  </button>
);

interface SearchFieldProps {
  ref?: RefObject<HTMLInputElement | null>;
  value: string;
  onChange: (text: string) => void;
  onSubmit: () => void;
  placeholder: string;
  longest?: number;
  /** Whoever opens a search page is about to type. */
  autoFocus?: boolean;
  onFocus?: () => void;
  className?: string;
  testId?: string;
  submitTestId?: string;
}

/** The field of a search page, with the button that searches beside it. */
export function SearchField({
  ref,
  value,
  onChange,
  onSubmit,
  placeholder,
  longest,
  autoFocus = false,
  onFocus,
  className = '',
  testId,
  submitTestId,
}: SearchFieldProps) {
  const id = useId();
  const own = useRef<HTMLInputElement>(null);
  const field = ref ?? own;
  useFirstFocus(field, autoFocus);
  /** Whoever does so is about to type something else, also when the keyboard had gone with the last search. */
  const clear = () => {
    onChange('');
    field.current!.focus();
  };
  return (
    <search className={`${styles.field} ${className}`}>
      <div className={styles.bar}>
        <label htmlFor={id}>
          <Icon of={Search} size={18} className={styles.glass} />
        </label>
        <TextInput
          ref={field}
          id={id}
          type="text"
          aria-label="搜索"
          inputMode="search"
          enterKeyHint="search"
          placeholder={placeholder}
          longest={longest}
          value={value}
          data-testid={testId}
          onFocus={onFocus}
          onChange={onChange}
          onKeyDown={(event) => {
            if (event.key === 'Enter' && !event.nativeEvent.isComposing) onSubmit();
          }}
        />
        {value !== '' && (
          <IconButton label="清空" className={styles.clear} keepsFocus onClick={clear}>
            <span>
              <Icon of={X} size={12} />
            </span>
          </IconButton>
        )}
      </div>
      <button type="button" className={styles.go} data-testid={submitTestId} onClick={onSubmit}>
        搜索
      </button>
    </search>
  );
}

/** The bar of a search page: the way back and the field. */
export const SearchHeader = (field: SearchFieldProps) => (
  <header className={styles.header}>
    {/* The name of the page, for the window and for who hears it. */}
    <h1 hidden>搜索</h1>
    <BackButton />
    <SearchField {...field} />
  </header>
);
