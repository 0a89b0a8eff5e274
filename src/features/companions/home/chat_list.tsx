/*
 * Lists the roles the person has talked with, each with its sessions beneath. One PagedList, made
 * once for the page, gets the talks in a single load, and rowOf turns each into a RoleTalks with a
 * head and a button for every session. Tapping the head folds the sessions, holding it opens the
 * role's session list, and tapping a session opens that very talk.
 */
import { ChevronDown, ChevronRight, MessageCircle } from 'lucide-react';
import { useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { CompanionRepository } from '@/data/repositories/companion_repository';
import type { AIRoleTalks, AISession } from '@/domain/models/companion';
import { EmojiText } from '@/kit/emoji/emoji_text';
import { useHold } from '@/kit/fingers/use_hold';
import { PagedList } from '@/kit/paged/paged_list';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { Icon } from '@/kit/widgets/icon';
import { Scaffold } from '@/kit/widgets/scaffold';
import { Skeleton, SkeletonLoader } from '@/kit/widgets/skeleton';
import { EmptyView } from '@/kit/widgets/status_view';
import { RoleAvatar } from '../role_avatar';
import styles from './chat_list.module.css';
import { talkTime } from './talk_time';

/**
 * Depends on no props or state, so one element made at module level serves every render.
 */
const loading = (
  <Skeleton className={styles.loading}>
    {[1, 2, 3, 4, 5].map((place) => (
      <SkeletonLoader key={place} height={76} radius={16} />
    ))}
  </Skeleton>
);

/** Everybody whom the person has talked with. */
export function AIChatListPage() {
  // The initializer runs once per mount; a list built in the body would be a new, empty one at
  // each render.
  const [talks] = useState(
    () =>
      new PagedList<AIRoleTalks>({
        // Takes no cursor, as the talks come in one piece; next is undefined, so no further page
        // is asked for.
        async load() {
          const result = await CompanionRepository.talks();
          if (!result.isSuccess) return { failure: result.error || '网络异常，请稍后重试' };
          return { items: result.data, next: undefined };
        },
        // The role's id is the key, so a role may appear in just one entry, with its sessions
        // gathered there.
        key: ({ role }) => role.id,
        shows: ['talks'],
      }),
  );
  return (
    <Scaffold title={<span className={styles.title}>聊天</span>} scrolls={false} leave="none">
      <PagedListView
        list={talks}
        row={rowOf}
        estimate={130}
        rowsClassName={styles.rows}
        loading={loading}
        footerOptions={{ noMoreText: '' }}
        empty={<EmptyView text="暂无聊天" note="去发现页和 AI 女友聊天吧" />}
      />
    </Scaffold>
  );
}

const rowOf = (talks: AIRoleTalks) => <RoleTalks talks={talks} />;

/**
 * The head shows the time of the first session, so each role must come with at least one; their
 * order is taken as the service gives it.
 */
function RoleTalks({ talks: { role, sessions } }: { talks: AIRoleTalks }) {
  // Folding belongs to the single row and starts open, so closing one role leaves the others
  // alone.
  const [isOpen, setOpen] = useState(true);
  // The hold handlers are spread after onClick on the head, so a handler of the same name among
  // them would replace the folding.
  const hold = useHold(() => void navigator.push('/ai/session_list', role));
  return (
    <section className={styles.group}>
      <button type="button" className={styles.head} aria-expanded={isOpen} onClick={() => setOpen(!isOpen)} {...hold}>
        <RoleAvatar role={role} size={48} ring />
        <span className={styles.who}>
          <span>
            <b>{role.nickname}</b>
            <time>{talkTime(sessions[0]!.create_time)}</time>
          </span>
          <small>{sessions.length} 个对话</small>
        </span>
        <Icon of={ChevronDown} size={18} className={styles.turn} />
      </button>
      {isOpen &&
        sessions.map((session) => (
          <button
            key={session.session_id}
            type="button"
            className={styles.session}
            onClick={() => void navigator.push('/ai/chat', { role, session_id: session.session_id })}
          >
            <Icon of={MessageCircle} size={14} />
            <span className={styles.preview}>
              <span>
                <EmojiText size={16} writing="signs">
                  {previewOf(session, role.nickname)}
                </EmojiText>
              </span>
              <time>{talkTime(session.create_time)}</time>
            </span>
            <Icon of={ChevronRight} size={16} />
          </button>
        ))}
    </section>
  );
}

/**
 * An empty content stands for a session without words and names no speaker. Otherwise the
 * assistant's words go under the nickname and any other role under 你: 早 from 阿宁 reads '阿宁: 早',
 * from the person '你: 早'.
 */
function previewOf({ content, role }: AISession, nickname: string): string {
  if (content === '') return '新对话';
  return `${role === 'assistant' ? nickname : '你'}: ${content}`;
}
