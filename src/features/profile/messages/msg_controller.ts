/*
 * Keeps the message page's state: which group is shown, how many messages were unread, and one
 * paged list for each group that has been asked for. Opening first asks the service for the unread
 * count and then marks the messages read, while picking a group decides whether its list is
 * loaded, renewed or merely shown. The unread count lives both here and in the global bloc, so the
 * methods that change it write to the two together.
 */
import { MessageAPI } from '@/core/services/api/api_message';
import { BlocObj } from '@/core/state/bloc_obj';
import { UpdateUnReadMessageCount } from '@/core/state/global_bloc';
import { Store } from '@/core/state/notifier';
import { Thread } from '@/domain/models/community';
import { Message } from '@/domain/models/message';
import { isObject, looseInt } from '@/domain/parse';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';
import { ToastService } from '@/kit/toast/toast_service';
import { phone } from '@/platform/phone';
import { type MessageGroup, typesIn } from './message_kinds';

interface MsgState {
  group: MessageGroup;
  /** How many of the newest were unread when the page asked. */
  unread: number;
}

/**
 * In milliseconds. With a last load at 100,000, a look at 144,999 still counts as fresh and one at
 * 145,000 renews the list.
 */
const freshFor = 45_000;

/** A message with the pictures of the post that it is about. */
export function parseMessage(json: unknown): Message {
  // The post is taken from the raw JSON, not from the parsed message, and laid over a copy of it.
  // A message without a post object comes back as parsed.
  const message = Message.fromJson(json);
  const post = isObject(json) && isObject(json.ext_info) ? json.ext_info.post : undefined;
  return isObject(post) ? { ...message, ext_info: { ...message.ext_info, post: Thread.fromApiPost(post) } } : message;
}

export class MsgController extends Store<MsgState> {
  private readonly lists = new Map<MessageGroup, PagedList<Message>>();
  /**
   * Holds a group only after an answer with code 1, so a missing entry means that nothing has been
   * loaded successfully yet.
   */
  private readonly loadedAt = new Map<MessageGroup, number>();
  private syncing: Promise<void> | undefined;

  constructor() {
    super({ group: 'all', unread: 0 });
  }

  /**
   * Lists are made on first demand and then kept, so callers get the same object each time and may
   * subscribe to it while drawing.
   */
  listOf(group: MessageGroup): PagedList<Message> {
    let list = this.lists.get(group);
    if (!list) {
      list = new PagedList<Message>({
        load: async (cursor = 0) => {
          const answer = await MessageAPI.getList(cursor, typesIn(group));
          // Stamped for a good answer at whatever cursor; a refused one leaves the earlier time,
          // or none, in place.
          if (answer.code === 1) this.loadedAt.set(group, phone.now());
          return answerPage(answer, 'list', parseMessage, '消息加载失败');
        },
        key: ({ id }) => id,
        shows: ['messages'],
      });
      this.lists.set(group, list);
    }
    return list;
  }

  /** Messages count as read once the page knows how many of them were not. */
  open(): void {
    void this.syncUnread().then(async () => {
      const { code } = await MessageAPI.setReadAll();
      if (code === 1) BlocObj.global.add(new UpdateUnReadMessageCount(0));
    });
  }

  /** One question at a time; later ones share its answer. */
  syncUnread = (): Promise<void> => {
    // The promise is dropped once it settles, whether it succeeded or failed, so the next call
    // asks the service afresh.
    this.syncing ??= this.askUnread().finally(() => {
      this.syncing = undefined;
    });
    return this.syncing;
  };

  private async askUnread(): Promise<void> {
    const tell = BlocObj.global.ask(UpdateUnReadMessageCount);
    const { code, data } = await MessageAPI.getUnreadCount();
    // Without a usable answer the page falls back on the count the app already holds, and the
    // global count stays untouched.
    if (code !== 1) return this.set({ unread: BlocObj.global.state.unreadMsgCount });
    // A count that is absent or unreadable is taken as 0.
    const unread = looseInt(data?.count) ?? 0;
    tell(new UpdateUnReadMessageCount(unread));
    this.set({ unread });
  }

  /** What was loaded a moment ago shows at once; older rows stay while they are renewed. */
  select(group: MessageGroup): void {
    this.set({ group });
    const list = this.listOf(group);
    const loadedAt = this.loadedAt.get(group);
    // A list that failed before it ever loaded starts over. One that loaded at least 45 seconds
    // ago is refreshed, and the rest, including a list never asked before, get lookAgain.
    if (loadedAt === undefined && list.state.failure !== undefined) void list.restart();
    else if (loadedAt !== undefined && phone.now() - loadedAt >= freshFor) void list.refresh();
    else list.lookAgain();
  }

  async clearAll(): Promise<void> {
    const { code, error } = await runWithLoading('正在清空所有消息...', () => MessageAPI.clearAll());
    // On a refusal the lists and both counts stay as they were.
    if (code !== 1) return ToastService.error(error ? `清空失败，${error}` : '清空失败');
    // Also whatever is still on its way.
    for (const list of this.lists.values()) list.clear();
    this.set({ unread: 0 });
    BlocObj.global.add(new UpdateUnReadMessageCount(0));
  }

  override dispose(): void {
    // The lists belong to this controller and nothing else here ends them, so they go before the
    // store itself.
    for (const list of this.lists.values()) list.dispose();
    super.dispose();
  }
}
