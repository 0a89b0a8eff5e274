/*
 * Fetches unread counts and tells them to the global bloc, on demand or from an endless loop. A
 * round asks for message and chat counts, then for the ticket count, which goes out under the same
 * chat event and so comes last.
 */
import { looseInt } from '@/domain/parse';
import { BlocObj } from '../state/bloc_obj';
import { UpdateUnReadChatMessageCount, UpdateUnReadMessageCount } from '../state/global_bloc';
import { wait } from '../utils/wait';
import { MessageAPI } from './api/api_message';
import { OtherAPI } from './api/api_other';

const pollEvery = 60_000;

/** The numbers beside messages and customer service. */
export const UnreadCountService = {
  async updateUnReadMessageCount(): Promise<void> {
    const tell = BlocObj.global.ask(UpdateUnReadMessageCount);
    const tellChat = BlocObj.global.ask(UpdateUnReadChatMessageCount);
    const { code, data } = await MessageAPI.getUnreadCount();
    // Sign-in is checked after the reply, as the user may have left while it was under way.
    if (code === 1 && BlocObj.user.isLogin) {
      tell(new UpdateUnReadMessageCount(looseInt(data?.count) ?? 0));
      tellChat(new UpdateUnReadChatMessageCount(looseInt(data?.chat_not_read) ?? 0));
    }
    await this.updateTicketCount();
  },

  async updateTicketCount(): Promise<void> {
    const tell = BlocObj.global.ask(UpdateUnReadChatMessageCount);
    const { code, data } = await OtherAPI.ticketUnreadCount();
    const count = looseInt(data?.unread_count);
    // An unreadable count is not told as 0 here, so the chat number told before it stands.
    if (code === 1 && count !== null && BlocObj.user.isLogin) tell(new UpdateUnReadChatMessageCount(count));
  },

  /** Begins after a sign-in, which asks by itself; never returns. */
  async startUpdateUnReadMessageCount(): Promise<void> {
    for (;;) {
      await wait(pollEvery);
      // A failed round is swallowed, or it would end the loop.
      if (BlocObj.user.isLogin) await this.updateUnReadMessageCount().catch(() => {});
    }
  },
};
