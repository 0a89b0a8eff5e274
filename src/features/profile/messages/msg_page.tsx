/*
 * Draws the message page: a bar whose title opens a menu of groups, a button that clears
 * everything, and the list of the chosen group. The page owns one MsgController for its lifetime
 * and calls its open once on mounting. A tap in the menu goes to the controller's select, and the
 * new group comes back through the store, changing the title, the tick and the list. Whether the
 * menu is open is the page's own state and also decides what the back action does.
 */
import { Bell, Check, ChevronDown, Heart, Inbox, type LucideIcon, MessageCircle, UserPlus } from 'lucide-react';
import { type CSSProperties, useEffect, useLayoutEffect, useState } from 'react';
import { useEntry } from '@/core/router/page';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { InPlace } from '@/kit/paged/in_place';
import { BackButton } from '@/kit/widgets/back_button';
import { Icon } from '@/kit/widgets/icon';
import { IconBox } from '@/kit/widgets/icon_box';
import type { MessageGroup } from './message_kinds';
import { MessageList } from './message_list';
import { MsgController } from './msg_controller';
import styles from './msg_page.module.css';

/**
 * The menu follows this order. Each group that the controller can hold needs an entry, because the
 * page looks up the title's name, icon and hue here without a fallback.
 */
const groups: readonly { group: MessageGroup; name: string; icon: LucideIcon; hue: string }[] = [
  { group: 'all', name: '全部消息', icon: Inbox, hue: '#2e86e6' },
  { group: 'comments', name: '评论和回复', icon: MessageCircle, hue: '#12a37f' },
  { group: 'likes', name: '点赞', icon: Heart, hue: '#f04142' },
  { group: 'follows', name: '关注', icon: UserPlus, hue: '#9160e0' },
  { group: 'notices', name: '系统通知', icon: Bell, hue: '#e8730c' },
];

/** Who liked, commented and followed, and what the service has to say. */
export function MsgPage() {
  const entry = useEntry();
  const controller = useOwned(() => new MsgController());
  // The group lives in the controller rather than in the page, so the heading and the list cannot
  // disagree about it.
  const { group } = useStore(controller);
  const [isChoosing, setChoosing] = useState(false);
  useEffect(() => {
    controller.open();
  }, [controller]);
  // The guard is put in place before the browser paints, so the menu is not on screen without it.
  // Once the menu is shut it is set back to undefined.
  useLayoutEffect(() => {
    entry.backGuard = isChoosing
      ? () => {
          // Going back while the menu is open shuts the menu and answers false.
          setChoosing(false);
          return false;
        }
      : undefined;
  }, [entry, isChoosing]);

  // Clearing concerns every group, so the button looks at the list of all messages even when
  // another group is shown.
  const all = useStore(controller.listOf('all'));
  // An empty list that has not ended may still be loading, so the button stays usable until the
  // end is known.
  const isEmpty = all.ended && all.items.length === 0;
  const { name, icon, hue } = groups.find((one) => one.group === group)!;
  const clear = () =>
    void KxDialog.showCustomDialog(() => void controller.clearAll(), { text: '确定清空所有消息吗？', yes: '清空' });

  return (
    <div className={styles.page}>
      <header className={styles.bar}>
        <BackButton />
        <button
          type="button"
          className={styles.kind}
          aria-expanded={isChoosing}
          style={{ '--hue': hue } as CSSProperties}
          onClick={() => setChoosing(!isChoosing)}
        >
          <Icon of={icon} />
          <h1>{name}</h1>
          <Icon of={ChevronDown} size={18} className={styles.arrow} />
        </button>
        <button type="button" className={styles.clear} disabled={isEmpty} onClick={clear}>
          清空
        </button>
      </header>
      {isChoosing && (
        <>
          <button type="button" className={styles.beside} aria-label="收起" onClick={() => setChoosing(false)} />
          <ul className={styles.kinds}>
            {groups.map((one) => (
              <li key={one.group}>
                <button
                  type="button"
                  aria-current={one.group === group}
                  onClick={() => {
                    // The menu shuts even when the present group is tapped again; select then
                    // still runs and may renew an old list.
                    setChoosing(false);
                    controller.select(one.group);
                  }}
                >
                  <IconBox of={one.icon} hue={one.hue} size={32} />
                  {one.name}
                  {one.group === group && <Icon of={Check} className={styles.check} />}
                </button>
              </li>
            ))}
          </ul>
        </>
      )}
      <InPlace of={group}>
        <MessageList controller={controller} group={group} />
      </InPlace>
    </div>
  );
}
