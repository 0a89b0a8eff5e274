/*
 * Lists the conversations with one companion and leads into each of them or into a new one. The
 * page owns one list, filled by a single request, and hands it to the rows as well, so that a
 * confirmed deletion can take its row out without loading again. A new talk must pass the access
 * check first, whereas an existing one opens straight away. While that check runs, the button in
 * the bar is disabled and the one in the head shows as busy.
 */
import { ChevronRight, Plus, Trash2 } from 'lucide-react';
import { useCallback, useState } from 'react';
import { useErrand } from '@/core/router/errand';
import { navigator } from '@/core/router/navigator';
import type { RouteProps } from '@/core/router/page';
import { AIAPI } from '@/core/services/api/api_ai';
import { CompanionRepository } from '@/data/repositories/companion_repository';
import type { AIRole, AISession } from '@/domain/models/companion';
import { SlideInWidget } from '@/kit/animation/entrance';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { EmojiText } from '@/kit/emoji/emoji_text';
import { PagedList } from '@/kit/paged/paged_list';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { ToastService } from '@/kit/toast/toast_service';
import { Button, IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Words } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { Spinner } from '@/kit/widgets/spinner';
import { EmptyView } from '@/kit/widgets/status_view';
import { ensureAIAccess } from '../access/ensure_ai_access';
import { CompanionGround } from '../companion_ground';
import { beginOfTalk } from '../home/talk_time';
import { RoleAvatar } from '../role_avatar';
import { pronoun } from '../role_texts';
import styles from './session_list_page.module.css';
import { SwipeRow } from './swipe_row';

type Sessions = PagedList<AISession>;

/** All conversations with one companion. */
export function AISessionListPage({ args: role }: RouteProps<'/ai/session_list'>) {
  const errand = useErrand();
  // Made in a state initialiser, so that one list stays for the life of the page; its load keeps
  // the role of the first render.
  const [sessions] = useState<Sessions>(
    () =>
      new PagedList<AISession>({
        async load() {
          const result = await CompanionRepository.sessions(role.id);
          // There is no further page to name, so next is undefined. A failure is returned as text
          // and not thrown, with a general wording when the service gives none.
          return result.isSuccess
            ? { items: result.data, next: undefined }
            : { failure: result.error || '网络异常，请稍后重试' };
        },
        // The same id by which a deleted session is found in the list again.
        key: ({ session_id }) => session_id,
        shows: ['talks'],
      }),
  );
  const begin = async () => {
    // Nothing opens unless the check answers true. The push names no session_id; the chat page
    // then takes '' and begins a new conversation.
    const isFree = await ensureAIAccess(errand, `开通 AI 女友权益后即可继续和 ${role.nickname} 发起新聊天`);
    if (isFree) void navigator.push('/ai/chat', { role });
  };
  // The list never changes, so this function is a new one only when the role is.
  const row = useCallback(
    (session: AISession) => <SessionRow role={role} session={session} sessions={sessions} />,
    [role, sessions],
  );
  return (
    <CompanionGround>
      <Scaffold
        title={role.nickname}
        scrolls={false}
        actions={
          <IconButton label="新对话" disabled={errand.value} onClick={() => void begin()}>
            {errand.value ? <Spinner size={20} /> : <Icon of={Plus} size={24} />}
          </IconButton>
        }
      >
        <PagedListView
          list={sessions}
          row={row}
          estimate={78}
          rowsClassName={styles.rows}
          footerOptions={{ noMoreText: '' }}
          header={<RoleHead role={role} busy={errand.value} onBegin={() => void begin()} />}
          empty={
            <EmptyView
              floats
              text="还没有对话"
              note={`开始和${pronoun(role)}聊天吧`}
              action={{ text: '新建对话', run: () => void begin() }}
            />
          }
        />
      </Scaffold>
    </CompanionGround>
  );
}

/**
 * At most the first three options are named, in the order the role holds them, which keeps the
 * head low for a role with many.
 */
const RoleHead = ({ role, busy, onBegin }: { role: AIRole; busy: boolean; onBegin: () => void }) => (
  <SlideInWidget.fromTop className={styles.head}>
    <RoleAvatar role={role} size={50} ring />
    <div>
      <b>
        <Words lines={2}>{role.nickname}</Words>
      </b>
      <p>
        {role.options.slice(0, 3).map(({ id, name }) => (
          <small key={id}>{name}</small>
        ))}
      </p>
    </div>
    <Button size="small" busy={busy} onClick={onBegin}>
      <Icon of={Plus} size={14} />
      新聊天
    </Button>
  </SlideInWidget.fromTop>
);

/**
 * The service deletes first, and the row goes only on code 1. A refusal leaves the list as it was
 * and shows the reason in a toast.
 */
async function remove(role: AIRole, { session_id }: AISession, sessions: Sessions): Promise<void> {
  const { code, error } = await AIAPI.sessionDelete(role.id, session_id);
  if (code === 1) sessions.remove((one) => one.session_id === session_id);
  else ToastService.error(error || '删除失败，请稍后重试');
}

function SessionRow({ role, session, sessions }: { role: AIRole; session: AISession; sessions: Sessions }) {
  // Reached by a pull to the left or by the Delete key. It only asks: the deletion is the callback
  // given to the dialog.
  const ask = () =>
    void KxDialog.showCustomDialog(() => void remove(role, session, sessions), {
      title: '删除会话',
      text: '确定删除该会话吗？聊天记录将被清除。',
      yes: '删除',
    });
  // A tap passes the id of the session, so the chat page loads its earlier messages. A session
  // without content is shown as '新对话'.
  return (
    <SwipeRow icon={Trash2} label="删除会话" onAway={ask}>
      <button
        type="button"
        className={styles.session}
        onClick={() => void navigator.push('/ai/chat', { role, session_id: session.session_id })}
      >
        <RoleAvatar role={role} size={42} />
        <span>
          <span className={styles.words}>
            <EmojiText size={16} writing="signs">
              {session.content || '新对话'}
            </EmojiText>
          </span>
          <time>{beginOfTalk(session.create_time)}</time>
        </span>
        <Icon of={ChevronRight} size={18} />
      </button>
    </SwipeRow>
  );
}
