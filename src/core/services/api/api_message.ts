/*
 * Reads messages and their unread count, and marks or clears them all at once.
 */
import type { Message } from '@/domain/models/message';
import { filled, type Page, positive, read, usText, write, writeRemoval } from './api_request';

export const MessageAPI = {
  getUnreadCount: () => read<{ count: number; chat_not_read: number }>('/message/not_read', { t: usText() }),
  // A cursor below 1 and an empty `types` are both left out.
  getList: (lastId: number, types: number[]) =>
    read<Page<Message>>('/message/list', { last_id: positive(lastId), types: filled(types) }),
  setReadAll: () => write('/message/read_all', { t: usText() }),
  clearAll: () => writeRemoval('/message/clear_all', { t: usText() }),
};
