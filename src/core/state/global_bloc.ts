/*
 * Holds two unread counts that change only through events: `add` queues one, `reduce` builds a new
 * state from it, and `equals` keeps a result that changes nothing from being told.
 */
import { Bloc } from './bloc';

/** What waits unread. */
class GlobalState {
  constructor(
    readonly unreadMsgCount = 0,
    /** Of the customer service's chats. */
    readonly unreadChatMsgCount = 0,
  ) {}

  equals(other: GlobalState): boolean {
    return this.unreadMsgCount === other.unreadMsgCount && this.unreadChatMsgCount === other.unreadChatMsgCount;
  }
}

export class UpdateUnReadMessageCount {
  constructor(readonly count: number) {}
}

export class UpdateUnReadChatMessageCount {
  constructor(readonly count: number) {}
}

export class ClearUnread {}

type GlobalEvent = UpdateUnReadMessageCount | UpdateUnReadChatMessageCount | ClearUnread;

export class GlobalBloc extends Bloc<GlobalState, GlobalEvent> {
  constructor() {
    super(new GlobalState());
  }

  protected override reduce(state: GlobalState, event: GlobalEvent): GlobalState {
    // The other count is carried over, so 3 messages followed by 2 chats gives 3 and 2.
    if (event instanceof UpdateUnReadMessageCount) return new GlobalState(event.count, state.unreadChatMsgCount);
    if (event instanceof UpdateUnReadChatMessageCount) return new GlobalState(state.unreadMsgCount, event.count);
    // An event kind added without its own branch would zero both counts here.
    return new GlobalState();
  }
}
