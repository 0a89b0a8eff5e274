import { ArrowDown } from 'lucide-react';
import { memo, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { putsKeyboardAway } from '../forms/put_keyboard_away';
import { moreText } from '../paged/kx_refresh_footer';
import { Icon } from '../widgets/icon';
import { Spinner } from '../widgets/spinner';
import styles from './message_list.module.css';
import { ReadingPlace } from './reading_place';

interface MessageListProps<Message> {
  /** The oldest first. */
  messages: readonly Message[];
  keyOf: (message: Message) => string | number;
  /** The person's own words bring the end into sight. */
  isOwn: (message: Message) => boolean;
  /** Stands for words that are yet to come: no news so far. */
  isAwaited?: (message: Message) => boolean;
  /** Draws one message. Keep the function the same between two drawings, or every message is drawn again. */
  row: (message: Message) => ReactNode;
  /** Scrolls with the messages, above the oldest. */
  before?: ReactNode;
  /** The same, below the newest. */
  after?: ReactNode;
  hasOlder: boolean;
  /** They are asked for by a tap only. */
  rests: boolean;
  /** Asked for while the oldest comes into sight. */
  onOlder: () => void;
  label: string;
}

/** A conversation: it opens at its end, grows upwards while it is read, and pulls nobody down who reads above. */
export function MessageList<Message>({
  messages,
  keyOf,
  isOwn,
  isAwaited,
  row,
  before,
  after,
  hasOlder,
  rests,
  onOlder,
  label,
}: MessageListProps<Message>) {
  const view = useRef<HTMLDivElement>(null);
  const rows = useRef<HTMLDivElement>(null);
  const place = useRef<ReadingPlace>(undefined);
  const [hasNews, setNews] = useState(false);
  const latest = useRef({ asks: hasOlder && !rests, onOlder });
  const ends = useRef<{ count?: number; last?: string | number }>({});
  useLayoutEffect(() => {
    latest.current = { asks: hasOlder && !rests, onOlder };
  });

  const lookForOlder = () => {
    const { scrollTop, clientHeight } = view.current!;
    if (latest.current.asks && rows.current!.offsetTop > scrollTop - clientHeight / 2) latest.current.onOlder();
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: it looks at the list whenever somebody moves it.
  useLayoutEffect(() => {
    const reading = new ReadingPlace(view.current!, rows.current!, () => {
      if (reading.follows) setNews(false);
      lookForOlder();
    });
    place.current = reading;
    reading.toEnd(false);
    return () => reading.dispose();
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: only a change of the messages moves anything.
  useLayoutEffect(() => {
    const reading = place.current!;
    const said = isAwaited ? messages.filter((message) => !isAwaited(message)) : messages;
    const newest = said.at(-1);
    const last = newest && keyOf(newest);
    const before = ends.current;
    ends.current = { count: said.length, last };
    reading.keep();
    if (last !== before.last && newest !== undefined) {
      const known = said.findLastIndex((message) => keyOf(message) === before.last);
      const added = known < 0 ? [newest] : said.slice(known + 1);
      if (reading.follows || added.some(isOwn)) reading.toEnd(before.last !== undefined);
      else setNews(true);
    }
    // Those that came may not have filled the screen.
    if (said.length !== before.count) lookForOlder();
  }, [messages]);

  return (
    <div className={styles.frame}>
      <div ref={view} className={styles.view} role="log" aria-label={label} {...putsKeyboardAway}>
        {before}
        <div ref={rows} className={styles.rows}>
          {hasOlder && !rests && (
            <div className={styles.older} role="status" aria-label="正在加载更早的消息">
              <Spinner size={18} brand />
            </div>
          )}
          {hasOlder && rests && (
            <button type="button" className={styles.older} onClick={onOlder}>
              {moreText}
            </button>
          )}
          {messages.map((message) => (
            <MessageRow key={keyOf(message)} message={message} row={row as (message: unknown) => ReactNode} />
          ))}
        </div>
        {after}
      </div>
      {hasNews && (
        <button type="button" className={styles.news} onClick={() => place.current!.toEnd(true)}>
          <Icon of={ArrowDown} size={14} />
          新消息
        </button>
      )}
    </div>
  );
}

const MessageRow = memo(({ message, row }: { message: unknown; row: (message: unknown) => ReactNode }) => (
  <div className={styles.row} data-message>
    {row(message)}
  </div>
));
