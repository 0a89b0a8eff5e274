/*
 * Lays out the conversation with one companion: a header, the messages and the field for a reply.
 * The page makes one controller and hands it to the two lower parts, which each select the fields
 * they draw. What is said goes to the controller, by sendText from the bar or by offer from the
 * ready-made words; the answer changes its state and reaches the bubbles from there. If the
 * service denies access, the controller calls back and the page offers it.
 */
import { EllipsisVertical, Heart, Mic, Phone, UserRound } from 'lucide-react';
import { useCallback, useEffect } from 'react';
import { useErrand } from '@/core/router/errand';
import type { PageProps } from '@/core/router/page';
import type { Routes } from '@/core/router/routes';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import type { AIRole } from '@/domain/models/companion';
import { FadeInWidget, ScaleInWidget } from '@/kit/animation/entrance';
import { emojiNamed } from '@/kit/emoji/emoji_codes';
import { EmojiText } from '@/kit/emoji/emoji_text';
import { useAskBeforeLeaving } from '@/kit/forms/ask_before_leaving';
import { ErrorBand } from '@/kit/talk/error_band';
import { MessageList } from '@/kit/talk/message_list';
import { TalkBar } from '@/kit/talk/talk_bar';
import { ToastService } from '@/kit/toast/toast_service';
import { BackButton } from '@/kit/widgets/back_button';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Spinner } from '@/kit/widgets/spinner';
import { ensureAIAccess } from '../access/ensure_ai_access';
import { CompanionGround } from '../companion_ground';
import { RoleAvatar } from '../role_avatar';
import { AIChatController, type Said } from './ai_chat_controller';
import styles from './ai_chat_page.module.css';

/**
 * Stands outside the component so that the list gets the same function at every render.
 */
const keyOf = ({ key }: Said) => key;
/** An answer is new when its first words come. */
const isAwaited = ({ isStreaming, content }: Said) => isStreaming && content === '';

/**
 * The words are also the keys of their buttons, so no two may be alike.
 */
const beginnings = [`你好呀 ${emojiNamed('再见').sign}`, '介绍一下自己', '今天过得怎么样？'];

/** Talks with one companion; the answer grows as it comes. */
export function AIChatPage({ args: { role, session_id = '' } }: PageProps<Routes['/ai/chat']>) {
  const errand = useErrand();
  // With an empty session_id the controller starts with loading and hasOlder false, so a new
  // conversation opens on the welcome at once. An old one opens on the spinner.
  const chat = useOwned(() => new AIChatController(role, session_id, (reason) => void ensureAIAccess(errand, reason)));
  // Only unsent words count, and blanks do not. hasWords is an arrow property of the controller,
  // so it keeps its `this` when passed bare.
  useAskBeforeLeaving(chat.hasWords);
  // Loads the newest page of an old conversation. For a new one loadOlder returns at once, and it
  // does the same while another load is running.
  useEffect(() => {
    void chat.loadOlder();
  }, [chat]);
  return (
    <CompanionGround>
      <div className={styles.page}>
        <header className={styles.bar}>
          <BackButton />
          <RoleAvatar role={role} size={32} ring />
          <div>
            <h1>{role.nickname}</h1>
            <p>正在想你...</p>
          </div>
          <IconButton label="通话" onClick={() => ToastService.show('语音通话暂未开放')}>
            <Icon of={Phone} size={21} />
          </IconButton>
          <IconButton label="更多" onClick={() => ToastService.show('更多功能暂未开放')}>
            <Icon of={EllipsisVertical} size={21} />
          </IconButton>
        </header>
        <Conversation chat={chat} role={role} />
        <Reply chat={chat} role={role} />
      </div>
    </CompanionGround>
  );
}

interface ChatProps {
  chat: AIChatController;
  role: AIRole;
}

function Conversation({ chat, role }: ChatProps) {
  const { messages, loading, failure, hasOlder, rests } = useStore(
    chat,
    ({ messages, loading, failure, hasOlder, rests }) => ({ messages, loading, failure, hasOlder, rests }),
  );
  const row = useCallback((said: Said) => <Bubble said={said} role={role} />, [role]);
  // Only a first load without any messages takes the whole room. Something said meanwhile makes
  // the list show, with the earlier page still on its way.
  if (loading && messages.length === 0)
    return (
      <div className={styles.middle}>
        <Spinner size={28} brand />
      </div>
    );
  // Without a failure this is '', which draws nothing and lets the welcome through below. A retry
  // asks for the same page again, since the controller raises its page number only after a
  // success.
  const trouble = failure && <ErrorBand text={failure} retry={() => void chat.loadOlder()} />;
  if (messages.length === 0)
    return (
      <div className={styles.middle}>{trouble || <Welcome role={role} onSay={(words) => chat.offer(words)} />}</div>
    );
  // While a failure stands, hasOlder is withheld, so that the list has no ground to ask again by
  // itself; the next attempt waits for the retry in the band.
  return (
    <MessageList
      label={`与${role.nickname}的对话`}
      messages={messages}
      keyOf={keyOf}
      isOwn={({ isOwn }) => isOwn}
      isAwaited={isAwaited}
      row={row}
      hasOlder={hasOlder && !failure}
      rests={rests}
      onOlder={() => void chat.loadOlder()}
      before={trouble}
      after={<div className={styles.room} />}
    />
  );
}

/**
 * While an answer arrives, its text is split at freshFrom. The newest piece sits in a span keyed
 * by that number, so each piece mounts a new element and an entrance style can start anew: after
 * 'Hello', the chunk ' you' sets freshFrom to 5 and only ' you' is fresh. A finished text is drawn
 * whole and trimmed, with a note in its stead if nothing is left.
 */
const Bubble = ({ said, said: { isOwn, content, freshFrom, isStreaming }, role }: { said: Said; role: AIRole }) => (
  <div className={`${styles.said} ${isOwn ? styles.mine : ''}`}>
    {isOwn ? (
      <span className={styles.face}>
        <Icon of={UserRound} size={18} />
      </span>
    ) : (
      <RoleAvatar role={role} size={32} />
    )}
    {isAwaited(said) ? (
      <p className={styles.dots} role="status" aria-label="正在输入">
        <i />
        <i />
        <i />
      </p>
    ) : (
      <p>
        <EmojiText size={20} writing="signs">
          {isStreaming ? content.slice(0, freshFrom) : content.trim() || '（没有文字）'}
        </EmojiText>
        {isStreaming && (
          <span key={freshFrom} className={styles.fresh}>
            <EmojiText size={20} writing="signs">
              {content.slice(freshFrom)}
            </EmojiText>
          </span>
        )}
      </p>
    )}
  </div>
);

/**
 * Stands only while there are no messages: once a beginning is said, the question and its awaited
 * answer fill the list, and Conversation shows that instead.
 */
const Welcome = ({ role, onSay }: { role: AIRole; onSay: (words: string) => void }) => (
  <div className={styles.welcome}>
    <ScaleInWidget delay={100}>
      <RoleAvatar role={role} size={76} ring />
    </ScaleInWidget>
    <FadeInWidget delay={200}>
      <h2>你好，我是{role.nickname}</h2>
    </FadeInWidget>
    <FadeInWidget delay={300}>
      <p>有什么想和我聊的吗？</p>
    </FadeInWidget>
    <FadeInWidget delay={400} className={styles.beginnings}>
      {beginnings.map((words) => (
        <button key={words} type="button" onClick={() => onSay(words)}>
          <EmojiText size={16} writing="signs">
            {words}
          </EmojiText>
        </button>
      ))}
    </FadeInWidget>
  </div>
);

/**
 * Keeps no text of its own, because the controller also writes to the field: it puts the last
 * words back after a failed answer if the field is empty, and after a denial sets them before what
 * was written since. During an answer the bar is disabled but the quick words are not; offer then
 * appends them, unless the text already ends with them.
 */
function Reply({ chat, role }: ChatProps) {
  const { text, sending } = useStore(chat, ({ text, sending }) => ({ text, sending }));
  return (
    <div className={styles.reply}>
      <div className={styles.quick}>
        <button type="button" onClick={() => chat.offer('拥抱')}>
          <Icon of={Heart} size={16} filled />
          拥抱
        </button>
        <button type="button" onClick={() => chat.offer('亲吻')}>
          <img src={`/${emojiNamed('红唇').file}`} alt="" />
          亲吻
        </button>
      </div>
      <TalkBar
        text={text}
        writing="signs"
        onChange={(next) => chat.set({ text: next })}
        placeholder={`给${role.nickname}发消息...`}
        onSend={() => chat.sendText()}
        sendsOnEnter
        longest={2000}
        disabled={sending}
        before={
          <IconButton label="语音" className={styles.mic} onClick={() => ToastService.show('语音输入暂未开放')}>
            <Icon of={Mic} size={22} />
          </IconButton>
        }
        note="回复由 AI 生成"
      />
    </div>
  );
}
