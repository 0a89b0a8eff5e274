/*
 * A sheet in which a person picks tags from the hot ones or writes their own. The choice is a
 * draft in TagSheet: confirming closes the entry with it, cancelling closes it with nothing, so
 * chooseTags then resolves to undefined. Written and hot tags both go through add, which keeps the
 * limit and refuses duplicates.
 */
import { Flame, X } from 'lucide-react';
import { useState } from 'react';
import { CatalogCache } from '@/core/globals/catalog_cache';
import type { Entry } from '@/core/router/navigator';
import { useWatched } from '@/core/state/watched';
import { Sheet, showSheet } from '@/kit/dialogs/sheet';
import { Field } from '@/kit/forms/field';
import { ToastService } from '@/kit/toast/toast_service';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import styles from './tag_sheet.module.css';

const most = 6;
/**
 * Handed to the input field; hot tags are not measured against it.
 */
const longest = 20;

type Tags = readonly string[];

/** Lets the person choose or write a few tags; undefined when they left it as it was. */
export const chooseTags = (chosen: Tags): Promise<Tags | undefined> =>
  showSheet<Tags>('tags', (entry) => <TagSheet entry={entry} before={chosen} />).result;

function TagSheet({ entry, before }: { entry: Entry<Tags>; before: Tags }) {
  // The earlier choice is just the starting value. Adding and removing build new arrays, so the
  // caller's own stays unchanged.
  const [chosen, setChosen] = useState(before);
  const [own, setOwn] = useState('');
  // Hot tags are loaded after the start and may arrive while the sheet is open, so they are
  // watched instead of read once.
  const hot = useWatched(CatalogCache, ({ hotTags }) => hotTags);

  const remove = (tag: string) => setChosen(chosen.filter((one) => one !== tag));
  const add = (tag: string) => {
    // The limit is tested before the duplicate: with six tags chosen, writing one of them again
    // brings the message about the limit.
    if (chosen.length >= most) ToastService.show(`最多可以添加${most}个标签`);
    else if (chosen.includes(tag)) ToastService.show('不能添加重复标签');
    else setChosen([...chosen, tag]);
  };
  // Reached by Enter and by the button. Blanks around the text are cut, and a text of blanks is
  // ignored without a message.
  const addOwn = () => {
    const tag = own.trim();
    if (tag === '') return;
    add(tag);
    // chosen is still the array of this render, even after add, so this repeats the conditions of
    // add. With five chosen, a new tag is taken and the field emptied; with six, the text stays to
    // be used later.
    if (chosen.length < most && !chosen.includes(tag)) setOwn('');
  };
  return (
    <Sheet title={`标签 ${chosen.length}/${most}`}>
      <div className={styles.body}>
        <ul className={styles.tags} aria-label="已选标签">
          {chosen.map((tag) => (
            <li key={tag}>
              <button type="button" aria-label={`移除${tag}`} aria-pressed onClick={() => remove(tag)}>
                <span>{tag}</span>
                <Icon of={X} size={12} />
              </button>
            </li>
          ))}
        </ul>
        <Field
          placeholder={`输入自定义标签，最多${longest}个字符`}
          value={own}
          longest={longest}
          onChange={setOwn}
          onKeyDown={({ key, nativeEvent }) => key === 'Enter' && !nativeEvent.isComposing && addOwn()}
          after={
            own.trim() !== '' && (
              // The keyboard stays for the next one.
              <button
                type="button"
                className={styles.add}
                onMouseDown={(event) => event.preventDefault()}
                onClick={addOwn}
              >
                添加
              </button>
            )
          }
        />
        {hot.length > 0 && (
          <h4>
            <Icon of={Flame} size={15} />
            推荐标签
          </h4>
        )}
        <ul className={styles.tags}>
          {hot.map(({ tag }) => (
            <li key={tag}>
              <button
                type="button"
                aria-pressed={chosen.includes(tag)}
                onClick={() => (chosen.includes(tag) ? remove(tag) : add(tag))}
              >
                <span>{tag}</span>
              </button>
            </li>
          ))}
        </ul>
      </div>
      <footer>
        <Button look="plain" size="middle" onClick={() => entry.close()}>
          取消
        </Button>
        <Button size="middle" onClick={() => entry.close(chosen)}>
          确定
        </Button>
      </footer>
    </Sheet>
  );
}
