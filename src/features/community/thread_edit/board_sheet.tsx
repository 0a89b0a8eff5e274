/*
 * Lists the boards in a sheet and hands the id of the pressed one back to whoever opened it. A
 * press closes the sheet's entry with that id, and this becomes the result of `chooseBoard`.
 */
import { CircleCheck, Folder } from 'lucide-react';
import { useRef } from 'react';
import type { Entry } from '@/core/router/navigator';
import { useChosen } from '@/core/router/page';
import type { CommunityCategory } from '@/domain/models/community';
import { useChosenInSight } from '@/kit/choosing/chosen_in_sight';
import { Sheet, showSheet } from '@/kit/dialogs/sheet';
import { Icon } from '@/kit/widgets/icon';
import styles from './board_sheet.module.css';

/** Asks where a post goes; undefined when the person left it as it was. */
export const chooseBoard = (boards: readonly CommunityCategory[], before?: number): Promise<number | undefined> =>
  showSheet<number>('board', (entry) => <Boards {...{ boards, before, entry }} />).result;

interface BoardsProps {
  boards: readonly CommunityCategory[];
  before: number | undefined;
  /**
   * Typed by what it is closed with: a board's id, the same type that `chooseBoard` promises.
   */
  entry: Entry<number>;
}

function Boards({ boards, before, entry }: BoardsProps) {
  // The rows are marked by what this hook returns, not by `before` directly.
  const chosen = useChosen(entry, before);
  // Shared with the hook below, so it has to stay on the element that holds the rows.
  const list = useRef<HTMLUListElement>(null);
  useChosenInSight(list);
  return (
    <Sheet title="选择板块" cross>
      <ul ref={list} className={styles.boards}>
        {boards.map(({ id, name }) => (
          <li key={id}>
            <button type="button" aria-pressed={id === chosen} onClick={() => entry.close(id)}>
              <span>
                <Icon of={Folder} size={18} />
              </span>
              {name}
              {id === chosen && <Icon of={CircleCheck} />}
            </button>
          </li>
        ))}
      </ul>
    </Sheet>
  );
}
