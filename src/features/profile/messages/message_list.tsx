/*
 * Lists the messages of one group and, in the group 'all', tells unread ones from read ones. The
 * controller supplies the list and the unread number; that number places a separator among the
 * rows, and the scroll position of the separator decides what the label above says. Pulling the
 * list syncs the unread number again.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { useStore } from '@/core/state/use_store';
import type { Message } from '@/domain/models/message';
import { PagedListView } from '@/kit/paged/paged_list_view';
import type { RefreshListHandle } from '@/kit/paged/refresh_list';
import { MessageCard } from './message_card';
import type { MessageGroup } from './message_kinds';
import styles from './message_list.module.css';
import type { MsgController } from './msg_controller';

/** Stands above the first message that was already read. */
const separator = 'read';
type Row = Message | typeof separator;

const draw = (row: Row) =>
  row === separator ? <p className={styles.read}>以下是已读消息</p> : <MessageCard message={row} />;
/**
 * The separator's key is a word, which can't equal a numeric message id.
 */
const keyOf = (row: Row) => (row === separator ? separator : row.id);

export function MessageList({ controller, group }: { controller: MsgController; group: MessageGroup }) {
  const list = controller.listOf(group);
  const count = useStore(list, ({ items }) => items.length);
  // Capped by the loaded rows: 5 unread with 3 loaded gives 3. Other groups get 0 and so never
  // show a separator.
  const unread = useStore(controller, (state) => (group === 'all' ? Math.min(state.unread, count) : 0));
  const view = useRef<RefreshListHandle>(null);
  const [isPast, setPast] = useState(false);

  useEffect(() => {
    const element = view.current?.element;
    // Without unread messages there is no line to pass, so the flag is reset and no listener is
    // added.
    if (!element || unread === 0) return setPast(false);
    const look = () => {
      const line = element.querySelector(`.${styles.read}`);
      setPast(line !== null && line.getBoundingClientRect().bottom < element.getBoundingClientRect().top);
    };
    // Measures once right away, since no scroll event need follow a change of the unread number.
    look();
    element.addEventListener('scroll', look, { passive: true });
    return () => element.removeEventListener('scroll', look);
  }, [unread]);

  // Takes the unread messages to be the first ones. With 2 unread of 5 the separator goes in at
  // index 2; with all 5 unread there is nothing below it, and the items pass unchanged.
  const arrange = useCallback(
    (items: readonly Message[]): readonly Row[] =>
      unread > 0 && unread < items.length ? [...items.slice(0, unread), separator, ...items.slice(unread)] : items,
    [unread],
  );
  const isUnread = unread > 0 && !isPast;
  return (
    <>
      <p className={`${styles.label} ${isUnread ? styles.unread : ''}`}>
        {count > 0 && <span>{isUnread ? '未读消息' : '已读消息'}</span>}
      </p>
      <PagedListView<Message, Row>
        ref={view}
        list={list}
        row={draw}
        arrange={arrange}
        keyOf={keyOf}
        estimate={130}
        rowsClassName={styles.rows}
        emptyText="暂无消息"
        onPull={() => void controller.syncUnread()}
      />
    </>
  );
}
