/*
 * Shows the talk about one ticket and passes what the person does on to the
 * `TicketChatController`, which holds the messages, the draft and the sending state. The
 * components here read it through `useStore` and call its methods. A spinner stands in for the
 * list while the first page loads; after that the messages follow the original question and, if a
 * load failed, a band to try again. The ticket's status decides the foot: a notice with any unsent
 * words when it is closed, otherwise the reply bar.
 */
import { Headset, Image as ImageIcon, Lock, UserRound } from 'lucide-react';
import { useCallback } from 'react';
import { useStore } from '@/core/state/use_store';
import { identityOf } from '@/domain/identity';
import { storedAttachment, type TicketMessage, TicketMessageType } from '@/domain/models/ticket';
import { EmojiText } from '@/kit/emoji/emoji_text';
import { ErrorBand } from '@/kit/talk/error_band';
import { MessageList } from '@/kit/talk/message_list';
import { TalkBar } from '@/kit/talk/talk_bar';
import { Button, IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Scaffold } from '@/kit/widgets/scaffold';
import { Spinner } from '@/kit/widgets/spinner';
import { AttachmentView } from '../attachment_view';
import { OriginalFeedback } from './original_feedback';
import styles from './ticket_chat.module.css';
import type { TicketChatController } from './ticket_chat_controller';

/** The talk about one ticket, under what was asked first. */
export function TicketChat({ chat, onLeave }: { chat: TicketChatController; onLeave: () => void }) {
  // While `error` is set the list is told that there is nothing older, so scrolling does not ask
  // for the failing page again. The band's `retry` clears the error, and paging can go on.
  const { ticket, messages, loading, error, hasOlder, rests, isLive } = useStore(chat);
  // `Said` needs nothing but its message, so the dependency list is empty and `row` stays the same
  // function while the reply or other state changes.
  const row = useCallback((message: TicketMessage) => <Said message={message} />, []);
  return (
    <Scaffold title="官方客服" scrolls={false} onBack={onLeave}>
      {loading ? (
        <div className={styles.waiting}>
          <Spinner size={28} brand />
        </div>
      ) : (
        <MessageList
          label="与官方客服的对话"
          messages={messages}
          keyOf={(message) => identityOf(message, message.id)}
          isOwn={({ fromAgent }) => !fromAgent}
          row={row}
          hasOlder={hasOlder && !error}
          rests={rests}
          onOlder={() => void chat.loadOlder()}
          before={
            <>
              <OriginalFeedback ticket={ticket} />
              {error && <ErrorBand text={error} retry={chat.retry} />}
            </>
          }
        />
      )}
      {!isLive && ticket.status !== 'closed' && (
        <div className={styles.silent}>
          <ErrorBand text="连接已断开，暂时收不到新消息" action="重新连接" retry={() => void chat.follow()} />
        </div>
      )}
      {ticket.status === 'closed' ? (
        <footer className={styles.over}>
          <Unsent chat={chat} />
          <p>
            <Icon of={Lock} size={16} />
            该问题已处理完成，会话已关闭
          </p>
        </footer>
      ) : (
        <Reply chat={chat} />
      )}
    </Scaffold>
  );
}

/** Somebody was still writing when the ticket was closed. */
function Unsent({ chat }: { chat: TicketChatController }) {
  // A draft of blanks is trimmed to nothing and leaves the block out. `takeReplyAlong` empties the
  // draft only after copying has worked, so the words stay here when it fails.
  const reply = useStore(chat, (state) => state.reply.trim());
  if (reply === '') return null;
  return (
    <div className={styles.unsent}>
      <p>未发送：{reply}</p>
      <Button look="line" size="small" onClick={() => void chat.takeReplyAlong()}>
        复制内容
      </Button>
    </div>
  );
}

/**
 * The draft lives in the controller and not in the input, so `Unsent` can still show it once the
 * ticket is closed and this bar is gone. Either kind of sending locks both the bar and the picture
 * button, because the controller ignores a second send meanwhile.
 */
function Reply({ chat }: { chat: TicketChatController }) {
  const { reply, sending } = useStore(chat, ({ reply, sending }) => ({ reply, sending }));
  return (
    <TalkBar
      text={reply}
      onChange={(text) => chat.set({ reply: text })}
      placeholder="输入消息内容"
      onSend={() => void chat.sendReply()}
      disabled={sending !== undefined}
      busy={sending !== undefined}
      before={
        <IconButton
          label="图片"
          className={styles.picture}
          disabled={sending !== undefined}
          onClick={() => void chat.sendImages()}
        >
          <Icon of={ImageIcon} size={22} />
        </IconButton>
      }
    />
  );
}

/**
 * `fromAgent` alone decides side, face and name, the same flag from which the list above derives
 * `isOwn`.
 */
const Said = ({ message }: { message: TicketMessage }) => (
  <div className={`${styles.said} ${message.fromAgent ? '' : styles.mine}`}>
    <span className={styles.face}>
      <Icon of={message.fromAgent ? Headset : UserRound} size={20} />
    </span>
    <div>
      {message.fromAgent && <small>官方客服</small>}
      <Content message={message} />
    </div>
  </div>
);

/**
 * Every type other than image and video is shown as text, also one this code does not know, so no
 * message disappears. Blank content gets a placeholder instead of an empty bubble.
 */
function Content({ message: { messageType, content } }: { message: TicketMessage }) {
  if (messageType !== TicketMessageType.image && messageType !== TicketMessageType.video)
    return (
      <p>
        <EmojiText size={20}>{content.trim() || '（没有文字）'}</EmojiText>
      </p>
    );
  // Only image and video get this far, so the two-way choices below need no third case. `content`
  // is then the stored file and not words.
  return (
    <div className={messageType === TicketMessageType.image ? styles.shot : styles.film}>
      <AttachmentView
        attachment={storedAttachment(messageType === TicketMessageType.image ? 'image' : 'video', content)}
      />
    </div>
  );
}
