/*
 * Draws the search page from one controller, which is made here and handed to the parts below.
 * While found is undefined the page shows its beginning, with history, topics and guesses; a list
 * in found puts a grid in its place. The button, a word of the history and a topic all lead to the
 * controller's search. Topics and guesses each go through Part, so one can fail and be tried again
 * while the other is already there.
 */
import { History, Trash2 } from 'lucide-react';
import type { ReactNode } from 'react';
import { longestKeyword } from '@/core/services/api/api_ai_drama';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { putsKeyboardAway } from '@/kit/forms/put_keyboard_away';
import { SearchField } from '@/kit/forms/search_bar';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Later } from '@/kit/widgets/later';
import { Words } from '@/kit/widgets/rows';
import { Skeleton } from '@/kit/widgets/skeleton';
import { Spinner } from '@/kit/widgets/spinner';
import { DramaGrid } from '@/shared/dramas/ai_drama_paged_view';
import { DramaCard } from '@/shared/dramas/drama_card';
import { DramaCardSoon } from '@/shared/dramas/drama_skeleton';
import { SearchCard, searchCardAction, searchWord, searchWords } from '@/shared/searching/search_card';
import { ContourPage } from '../widgets/contours';
import { AiDramaSecondaryScaffold } from '../widgets/drama_scaffold';
import { AiDramaSearchController } from './ai_drama_search_controller';
import styles from './ai_drama_search_page.module.css';

/** Finds dramas by their names and topics. */
export function AiDramaSearchPage() {
  const controller = useOwned(() => new AiDramaSearchController());
  // Picks just what decides between the beginning and the results; the history, topics and guesses
  // are read by the parts that show them.
  const { text, found, searches } = useStore(controller, ({ text, found, searches }) => ({ text, found, searches }));
  // Passes the text on as typed; the controller trims it, ignores an empty one and refuses one
  // that is too long.
  const submit = () => {
    // The keyboard goes, so that the results are seen.
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
    controller.search(text);
  };
  // The field takes up to twice the longest keyword, so a text that is too long can still be typed
  // and then be answered with a message. With searches as its key the grid mounts anew for each
  // search, even for the same words, and keeps nothing of the one before.
  return (
    <ContourPage lines="search">
      <AiDramaSecondaryScaffold
        title="搜索"
        header={
          <SearchField
            value={text}
            longest={2 * longestKeyword}
            placeholder="搜索剧名或标签"
            className={styles.field}
            testId="ai_drama_search_input"
            submitTestId="ai_drama_search_submit"
            onChange={(typed) => controller.type(typed)}
            onSubmit={submit}
          />
        }
      >
        {found ? (
          <DramaGrid key={searches} list={found} empty={<NothingFound controller={controller} />} />
        ) : (
          <Beginning controller={controller} />
        )}
      </AiDramaSecondaryScaffold>
    </ContourPage>
  );
}

/**
 * No load starts here: the guesses were asked for when the controller was made, so they are shown
 * as they stand by now, be it loaded, failed or on their way.
 */
const NothingFound = ({ controller }: { controller: AiDramaSearchController }) => (
  <div className={styles.nothing}>
    <p>没有找到相关短剧</p>
    <Guess controller={controller} />
  </div>
);

function Beginning({ controller }: { controller: AiDramaSearchController }) {
  const { history, topics } = useStore(controller);
  const clear = (
    <button type="button" aria-label="清空搜索历史" className={searchCardAction} onClick={controller.clearHistory}>
      <Icon of={Trash2} size={16} />
    </button>
  );
  // The history card is left out while there are no words, which is also so until the saved ones
  // are read. The words serve as keys, which works because the stored history holds no word twice.
  // A word of the history is searched without an id, a topic with its own.
  return (
    <div className={styles.beginning} {...putsKeyboardAway}>
      {history.length > 0 && (
        <SearchCard title="搜索历史" action={clear}>
          <ul className={searchWords}>
            {history.map((word) => (
              <li key={word}>
                <button
                  type="button"
                  className={searchWord}
                  data-testid={`ai_drama_search_history_${word}`}
                  onClick={() => controller.search(word)}
                >
                  <Icon of={History} size={14} />
                  <span>{word}</span>
                </button>
              </li>
            ))}
          </ul>
        </SearchCard>
      )}
      <SearchCard title="大家都在搜" action={null}>
        <Part
          of={topics}
          failure="题材加载失败，点击重试"
          none="暂无可搜索题材"
          testId="ai_drama_search_retry_topics"
          retry={controller.loadTopics}
        >
          {(tags) => (
            <div className={searchWords}>
              {tags.map(({ id, name }) => (
                <button
                  key={id}
                  type="button"
                  className={searchWord}
                  data-testid={`ai_drama_search_topic_${id}`}
                  onClick={() => controller.search(name, id)}
                >
                  <Words>{name}</Words>
                </button>
              ))}
            </div>
          )}
        </Part>
      </SearchCard>
      <Guess controller={controller} />
    </div>
  );
}

/**
 * Four cards that stand for the guesses. Part shows them while the guesses load, and Later gets
 * the same ones, so the look does not change between the two.
 */
const guessSoon = (
  <Skeleton className={styles.pairs}>
    {[0, 1, 2, 3].map((at) => (
      <DramaCardSoon key={at} />
    ))}
  </Skeleton>
);

function Guess({ controller }: { controller: AiDramaSearchController }) {
  // The selector wraps the guesses in an object, and .of takes them out again.
  const guess = useStore(controller, (state) => ({ of: state.guess })).of;
  return (
    <section className={styles.guess} aria-label="猜你喜欢">
      <h2>猜你喜欢</h2>
      <Part
        of={guess}
        failure="猜你喜欢加载失败，点击重试"
        none="暂无猜你喜欢"
        testId="ai_drama_search_retry_recommended"
        retry={controller.loadGuess}
        soon={guessSoon}
      >
        {(dramas) => (
          <Later soon={guessSoon}>
            <div className={styles.pairs}>
              {dramas.map((drama) => (
                <DramaCard key={drama.id} drama={drama} showOverlay={false} />
              ))}
            </div>
          </Later>
        )}
      </Part>
    </section>
  );
}

interface PartProps<T> {
  /**
   * The three states of a load: undefined while it runs, 'failed', or the items, of which there
   * may be none.
   */
  of: readonly T[] | 'failed' | undefined;
  failure: string;
  none: string;
  testId: string;
  /**
   * Both loads given here first set their part back to undefined, so a press on the button brings
   * the waiting sign back by itself.
   */
  retry: () => Promise<void>;
  /** Stands for the items until they are there; a sign that they are coming unless given. */
  soon?: ReactNode;
  /**
   * Called only with at least one item; for an empty list the text in none is shown.
   */
  children: (items: readonly T[]) => ReactNode;
}

/** One part of the page fails and loads by itself. */
function Part<T>({ of, failure, none, testId, retry, soon, children }: PartProps<T>) {
  if (of === undefined)
    return (
      soon ?? (
        <div className={styles.wait} role="status" aria-label="加载中">
          <Spinner brand size={22} />
        </div>
      )
    );
  // Has to come before the length is asked: 'failed' is a string of length 6 and would pass for a
  // list with items.
  if (of === 'failed')
    return (
      <div className={styles.wait}>
        <Button look="tint" size="small" data-testid={testId} onClick={() => void retry()}>
          {failure}
        </Button>
      </div>
    );
  return of.length > 0 ? children(of) : <p className={styles.wait}>{none}</p>;
}
