import type { Message } from '@/domain/models/message';
import { filled, type Page, positive, post, postRemoval, usText } from './api_request';

export const MessageAPI = {
  getUnreadCount: () => post<{ count: number; chat_not_read: number }>('/message/not_read', { t: usText() }),
  getList: (lastId: number, types: number[]) =>
    post<Page<Message>>('/message/list', { last_id: positive(lastId), types: filled(types) }),
  setReadAll: () => post('/message/read_all', { t: usText() }),
  clearAll: () => postRemoval('/message/clear_all', { t: usText() }),
};
