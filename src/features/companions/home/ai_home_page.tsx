/*
 * Holds three tabs above one bar and keeps each page mounted once it has been opened. The number
 * at says which tab is in front, seen remembers those opened so far, and go changes both. A tab
 * that was not visited is an empty hidden box, so its page loads nothing yet; one that was left is
 * hidden, not unmounted, and so keeps its state.
 */
import { Heart, type LucideIcon, MessageCircle, UserRound } from 'lucide-react';
import { type ReactNode, useEffect, useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { VisibleWhen } from '@/core/router/page';
import { Icon } from '@/kit/widgets/icon';
import { aiAccess } from '../access/ai_access';
import { CompanionGround } from '../companion_ground';
import styles from './ai_home_page.module.css';
import { AIMinePage } from './ai_mine';
import { AIChatListPage } from './chat_list';
import { AIRoleListPage } from './role_plaza';

/**
 * These elements are only descriptions; a page mounts when its tab is first rendered below.
 */
const tabs: readonly { label: string; icon: LucideIcon; page: ReactNode }[] = [
  { label: '发现', icon: Heart, page: <AIRoleListPage /> },
  { label: '聊天', icon: MessageCircle, page: <AIChatListPage /> },
  { label: '我的', icon: UserRound, page: <AIMinePage /> },
];

const next = ['/ai/role_detail', '/ai/role_create', '/ai/session_list', '/ai/chat'] as const;

/** The companions: who there is, what was said, and what belongs to the person. Each tab keeps its place. */
export function AIHomePage() {
  const [at, setAt] = useState(0);
  const [seen, setSeen] = useState<ReadonlySet<number>>(new Set([0]));
  // Neither call is awaited: the page is drawn at once, and the access cards in the tabs fill in
  // when the store has its answer.
  useEffect(() => {
    void aiAccess.refresh();
    // A page that is on its way would stand in the client's own colours.
    for (const name of next) void navigator.routes.prefetch(name);
  }, []);
  const go = (index: number) => {
    setAt(index);
    // A new set is needed because React compares by identity. From {0}, go(2) gives {0, 2}, and
    // tab 1 stays unmounted.
    setSeen(new Set([...seen, index]));
  };
  return (
    <CompanionGround>
      <div className={styles.home}>
        {tabs.map(({ label, page }, index) => (
          <div key={label} className={styles.page} hidden={index !== at}>
            {seen.has(index) && <VisibleWhen when={index === at}>{page}</VisibleWhen>}
          </div>
        ))}
        <nav className={styles.bar} aria-label="AI伴聊">
          {tabs.map(({ label, icon }, index) => (
            <button
              key={label}
              type="button"
              aria-current={index === at ? 'page' : undefined}
              onClick={() => go(index)}
            >
              <Icon of={icon} size={24} filled={index === at} />
              {label}
            </button>
          ))}
        </nav>
      </div>
    </CompanionGround>
  );
}
