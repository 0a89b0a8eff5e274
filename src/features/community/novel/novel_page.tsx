/*
 * Draws the novel hall as a routed page: a header with the search field, then the shelves and the
 * rows. All of them share one controller, made here from the route's arguments. The field writes
 * what is typed into it and starts a search on Enter or on clearing, while the shelves and rows
 * are handed the same object.
 */
import { Search, X } from 'lucide-react';
import { useLayoutEffect, useRef } from 'react';
import { type RouteProps, useEntry } from '@/core/router/page';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { TextInput } from '@/kit/forms/text_input';
import { BackButton } from '@/kit/widgets/back_button';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Later } from '@/kit/widgets/later';
import { NovelShelves, Novels } from './novel_hall';
import { NovelHallController } from './novel_hall_controller';
import styles from './novel_page.module.css';

/** The hall as a page, with a field that looks for words in its chapters. */
export function NovelPage({ args }: RouteProps<'/novel'>) {
  const entry = useEntry();
  // A category of 0 becomes undefined, so that the controller looks the board up; 0 would pass its
  // ??= as known and end in the failure for a missing board.
  const controller = useOwned(() => new NovelHallController(args?.category_id || undefined, args?.keyword ?? ''));
  useLayoutEffect(() => {
    entry.barIcons.value = 'light';
  }, [entry]);
  return (
    <div className={styles.page}>
      <header className={styles.top}>
        <div className={styles.name}>
          <BackButton />
          <div>
            <h1>小说专区</h1>
            <p>高热度长文 · 付费解锁 · 评论打赏闭环</p>
          </div>
          <span>HOT</span>
        </div>
        <Field controller={controller} />
      </header>
      <div className={styles.sheet}>
        <NovelShelves controller={controller} />
        <Later>
          <Novels controller={controller} />
        </Later>
      </div>
    </div>
  );
}

function Field({ controller }: { controller: NovelHallController }) {
  const text = useStore(controller, (state) => state.text);
  const field = useRef<HTMLInputElement>(null);
  // Takes the word as an argument, so that the clear button can search for "" at once. The field
  // then gives up its focus.
  const search = (wanted: string) => {
    controller.search(wanted);
    field.current?.blur();
  };
  return (
    <search className={styles.field}>
      <Icon of={Search} size={18} />
      <TextInput
        ref={field}
        type="text"
        aria-label="搜索小说"
        inputMode="search"
        enterKeyHint="search"
        placeholder="搜索小说标题、正文、社区内容"
        value={text}
        onChange={controller.type}
        onKeyDown={(event) => {
          // While an input method is composing, Enter accepts the suggested characters; without
          // this check it would also search for a half-written word.
          if (event.key === 'Enter' && !event.nativeEvent.isComposing) search(text);
        }}
      />
      {text !== '' && (
        <IconButton label="清空" onClick={() => search('')}>
          <Icon of={X} size={16} />
        </IconButton>
      )}
    </search>
  );
}
