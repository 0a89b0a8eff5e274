import { Application } from '@/core/foundation/event_bus';
import { CancelAIChatEvent } from '@/core/foundation/events';
import { ChatStreamService } from '@/core/services/chat_stream_service';
import { Store } from '@/core/state/notifier';
import { CompanionRepository } from '@/data/repositories/companion_repository';
import type { AIMessage, AIRole } from '@/domain/models/companion';
import { anyText, type JsonObject } from '@/domain/parse';
import { seekNews } from '@/kit/paged/seek_news';

export interface Said {
  /** The service's number, or one of this visit's own. */
  key: number | string;
  isOwn: boolean;
  content: string;
  /** Where the newest piece of an answer begins. */
  freshFrom: number;
  /** The answer is still arriving. */
  isStreaming: boolean;
}

interface AIChatState {
  messages: readonly Said[];
  /** The first page of an earlier conversation is on its way. */
  loading: boolean;
  failure: string;
  hasOlder: boolean;
  /** The older pages brought nothing new: further ones are asked for when somebody wants them. */
  rests: boolean;
  text: string;
  /** An answer is arriving: nothing new is sent. */
  sending: boolean;
}

const failed = '网络异常，请重试';

const saidOf = ({ id, role, content }: AIMessage): Said => ({
  key: id,
  isOwn: role === 'user',
  content,
  freshFrom: content.length,
  isStreaming: false,
});

const isStored = ({ key }: Said): boolean => typeof key === 'number';

/** Puts a page of the service among what is known: by its numbers, and before what this visit has added. */
function mergeSaid(known: readonly Said[], page: readonly Said[], isNewest: boolean): readonly Said[] {
  const keys = new Set(known.map(({ key }) => key));
  const own = known.filter((one) => !isStored(one));
  // Much talk moves the pages: what is newer than the first one was said in this visit and stands here already.
  const last = isNewest ? Number.POSITIVE_INFINITY : Math.max(...known.filter(isStored).map(({ key }) => Number(key)));
  const fresh = page.filter(({ key }) => !keys.has(key) && Number(key) < last);
  // The newest page also holds what was said here in the meantime; on an older one the same words are other words.
  if (isNewest) for (const { content } of [...own].reverse()) if (fresh.at(-1)?.content === content) fresh.pop();
  const stored = [...known.filter(isStored), ...fresh].sort((a, b) => Number(a.key) - Number(b.key));
  return [...stored, ...own];
}

/** A conversation with one companion, old or new. */
export class AIChatController extends Store<AIChatState> {
  private page = 1;
  private loadingOlder = false;
  private count = 0;
  private lastWords = '';

  constructor(
    private readonly role: AIRole,
    private sessionId: string,
    /** Offers access to whoever may not talk; gets the service's reason. */
    private readonly onDenied: (reason: string) => void,
  ) {
    const isOld = sessionId !== '';
    super({ messages: [], loading: isOld, failure: '', hasOlder: isOld, rests: false, text: '', sending: false });
  }

  /** Loads the newest page first, then those before it. */
  async loadOlder(): Promise<void> {
    if (this.loadingOlder || !this.state.hasOlder) return;
    this.loadingOlder = true;
    this.set({ failure: '', rests: false });
    const { page, rests } = await seekNews(
      async () => {
        const result = await CompanionRepository.messages(this.role.id, this.sessionId, this.page);
        if (!result.isSuccess) return result;
        const messages = mergeSaid(this.state.messages, result.data.map(saidOf), this.page++ === 1);
        return { isSuccess: true as const, messages, hasOlder: result.data.length > 0 };
      },
      (page) =>
        page.isSuccess && page.hasOlder && page.messages.length === this.state.messages.length && !this.disposed,
    );
    this.loadingOlder = false;
    if (!page.isSuccess) return this.set({ loading: false, failure: page.error || '聊天记录加载失败' });
    const { messages, hasOlder } = page;
    this.set({ loading: false, messages, hasOlder, rests });
  }

  /** True while something stands in the field. */
  readonly hasWords = (): boolean => this.state.text.trim() !== '';

  /** Sends what stands in the field. */
  sendText(): void {
    if (this.say(this.state.text)) this.set({ text: '' });
  }

  /** Says it at once, or leaves it in the field while the other side is speaking. */
  offer(words: string): void {
    const { text } = this.state;
    if (!this.say(words) && !text.endsWith(words)) this.set({ text: text + words });
  }

  /** False when there is nothing to say, or when it is not the person's turn. */
  say(words: string): boolean {
    const text = words.trim();
    if (text === '' || this.state.sending || this.disposed) return false;
    this.lastWords = text;
    const [question, answer] = [`own ${++this.count}`, `own ${++this.count}`];
    const made = { content: '', freshFrom: 0 };
    this.set({
      sending: true,
      messages: [
        ...this.state.messages,
        { ...made, key: question, isOwn: true, content: text, isStreaming: false },
        { ...made, key: answer, isOwn: false, isStreaming: true },
      ],
    });
    void ChatStreamService.joinAIChat(
      { roleId: this.role.id, sessionId: this.sessionId, message: text },
      {
        onFrame: (frame) => this.hear(answer, frame),
        onDone: () => this.finish(answer),
        onError: () => this.finish(answer, failed),
        onAccessDenied: ({ error }) => {
          const messages = this.state.messages.filter(({ key }) => key !== question && key !== answer);
          // What was written since stands behind it.
          this.set({ messages, sending: false, text: [text, this.state.text].filter(Boolean).join(' ') });
          if (!this.disposed) this.onDenied(anyText(error) || '请先开通 AI 女友权益');
        },
      },
    );
    return true;
  }

  override dispose(): void {
    if (this.disposed) return;
    super.dispose();
    Application.eventBus.fire(new CancelAIChatEvent());
  }

  private hear(answer: string, { type, session_id, content, message }: JsonObject): void {
    if (type === 'init') this.sessionId = anyText(session_id) || this.sessionId;
    else if (type === 'chunk')
      this.change(answer, (said) => ({
        content: said.content + anyText(content),
        freshFrom: said.content.length,
      }));
    else if (type === 'done') this.finish(answer);
    else if (type === 'error') this.finish(answer, anyText(message) || '请求失败');
  }

  /** Once: what the connection does afterwards no longer concerns the answer. */
  private finish(answer: string, instead?: string): void {
    if (!this.state.messages.some(({ key, isStreaming }) => key === answer && isStreaming)) return;
    this.change(answer, (said) => ({ content: instead ?? said.content, isStreaming: false }));
    // Whoever tries again need not write it anew.
    const retry = instead !== undefined && this.state.text === '' && { text: this.lastWords };
    this.set({ sending: false, ...retry });
  }

  private change(key: string, of: (said: Said) => Partial<Said>): void {
    this.set({ messages: this.state.messages.map((said) => (said.key === key ? { ...said, ...of(said) } : said)) });
  }
}
