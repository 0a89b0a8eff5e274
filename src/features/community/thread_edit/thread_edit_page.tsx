/*
 * Draws the form in which a post is written, around one ThreadEditController that the page creates
 * and hands to its sections. Those read what they show from that store and write back with
 * form.set, so the page keeps no copy of the text. Publishing runs through a ThreadPublisher built
 * on the same form, and while isPublishing is set the form is inert and the button busy. One ref
 * to the text input links the emoji keyboard and its panel to the field that Words draws.
 */
import { ChevronRight, LayoutGrid } from 'lucide-react';
import { type RefObject, useEffect, useRef } from 'react';
import { CatalogCache } from '@/core/globals/catalog_cache';
import { useEntry } from '@/core/router/page';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { useWatched } from '@/core/state/watched';
import { isNovelBoard } from '@/data/repositories/novel_repository';
import { EmojiInput, type EmojiInputHandle } from '@/kit/emoji/emoji_input';
import { EmojiPanel, useEmojiKeyboard } from '@/kit/emoji/emoji_keyboard';
import { putsKeyboardAway } from '@/kit/forms/put_keyboard_away';
import { TextInput } from '@/kit/forms/text_input';
import { ToastService } from '@/kit/toast/toast_service';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Card } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { chooseBoard } from './board_sheet';
import { DraftPictures } from './draft_pictures';
import { DraftTags } from './draft_tags';
import { EditTools } from './edit_tools';
import { ThreadPublisher } from './publish_thread';
import { longestTitle, ThreadEditController } from './thread_edit_controller';
import styles from './thread_edit_page.module.css';
import { ThreadEditVideoPreview } from './video_preview';

/** Where a post is written. */
export function ThreadEditPage() {
  const entry = useEntry();
  const form = useOwned(() => new ThreadEditController());
  const publisher = useOwned(() => new ThreadPublisher(form));
  const words = useRef<EmojiInputHandle>(null);
  const keyboard = useEmojiKeyboard(words);
  const isPublishing = useStore(form, (state) => state.isPublishing);
  useEffect(() => {
    // The guard sits on the page's router entry and hands on whatever mayLeave answers, so the
    // decision about leaving stays with the form.
    entry.backGuard = () => form.mayLeave();
  }, [entry, form]);

  // Two things have to go: blur takes the focus from a text field, and close puts the emoji
  // keyboard away. With nothing focused the query gives null and only the second step counts.
  const hideKeyboard = () => {
    // A button keeps the focus, for when what it opens has closed.
    document.querySelector<HTMLElement>(':focus:not(button)')?.blur();
    keyboard.close();
  };
  /** A touch that no control takes. */
  const touchBeside = ({ target }: { target: EventTarget }) => {
    // closest climbs from the touched element, so an icon inside a button counts as the button.
    // The textbox role covers editable elements that are no input; without it, touching such a
    // field would blur it.
    if (!(target as Element).closest('button, input, [role="textbox"]')) hideKeyboard();
  };
  const publish = () => {
    hideKeyboard();
    void publisher.publish(entry);
  };
  return (
    <Scaffold
      title="发布动态"
      leave="cross"
      scrolls={false}
      actions={
        <Button size="small" busy={isPublishing} className={styles.publish} onClick={publish}>
          发布
        </Button>
      }
    >
      <div className={styles.form} inert={isPublishing} onPointerDown={touchBeside} {...putsKeyboardAway}>
        <Board form={form} />
        <Title form={form} />
        <Words form={form} input={words} />
        <DraftTags form={form} />
      </div>
      <footer data-writing>
        <EditTools form={form} keyboard={keyboard} hideKeyboard={hideKeyboard} />
        <EmojiPanel keyboard={keyboard} className={styles.emoji} onPick={(code) => words.current!.insert(code)} />
      </footer>
    </Scaffold>
  );
}

interface PartProps {
  form: ThreadEditController;
}

function Board({ form }: PartProps) {
  const category = useStore(form, (state) => state.category);
  // Boards with an id below 1 cannot be posted to: of the ids 0, 1 and 2, the last two are
  // offered.
  const boards = useWatched(CatalogCache, ({ communityCategorys }) => communityCategorys).filter(({ id }) => id >= 1);
  const board = boards.find(({ id }) => id === category);
  const change = async () => {
    // An empty catalogue gives a message in place of a sheet with nothing to choose from.
    if (boards.length === 0) return ToastService.error('暂时没有可选的板块，请稍后重试');
    const chosen = await chooseBoard(boards, category);
    // Undefined means that nothing was chosen, and the earlier board then stays.
    if (chosen !== undefined) form.set({ category: chosen });
  };
  return (
    <button type="button" className={`${styles.board} ${board ? styles.chosen : ''}`} onClick={() => void change()}>
      <span>
        <Icon of={LayoutGrid} size={22} filled={board !== undefined} />
      </span>
      <p>
        发布板块
        <b>{board?.name ?? '选择要发布的板块'}</b>
      </p>
      <Icon of={ChevronRight} size={18} />
    </button>
  );
}

function Title({ form }: PartProps) {
  const { title, category } = useStore(form);
  // The chosen board decides between the novel and the post wording. Changing the board swaps
  // heading, hint and star, while a title already typed is kept.
  const isNovel = isNovelBoard(category);
  const hint = isNovel ? '请输入小说标题' : '请输入帖子标题';
  return (
    <Card className={styles.title}>
      <h2>
        {isNovel ? '小说标题' : '帖子标题（选填）'}
        {isNovel && <b>*</b>}
      </h2>
      <TextInput
        value={title}
        placeholder={hint}
        aria-label={hint}
        enterKeyHint="next"
        longest={longestTitle}
        onChange={(title) => form.set({ title })}
      />
    </Card>
  );
}

function Words({ form, input }: PartProps & { input: RefObject<EmojiInputHandle | null> }) {
  // A post shows either a video or pictures: a video path takes the place of DraftPictures. The
  // path is also the key of the preview, so another video mounts a new preview with its own player
  // and does not reuse the old one.
  const { content, video } = useStore(form);
  return (
    <Card className={styles.words}>
      <EmojiInput
        ref={input}
        autoFocus
        value={content}
        maxLines={9999}
        placeholder="分享你的想法..."
        className={styles.text}
        onChange={(text) => form.set({ content: text })}
      />
      {video ? <ThreadEditVideoPreview key={video} form={form} path={video} /> : <DraftPictures form={form} />}
    </Card>
  );
}
