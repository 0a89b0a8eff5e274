import type { Post } from '../works/posts';
import type { Video } from '../works/video';
import type { Account } from './account';

export const MessageType = {
  videoLiked: 1,
  postLiked: 2,
  followed: 3,
  videoCommented: 4,
  postCommented: 5,
  system: 6,
} as const;
export type MessageType = (typeof MessageType)[keyof typeof MessageType];

export interface Message {
  id: number;
  type: MessageType;
  text: string;
  time: number;
  read: boolean;
  from?: Account;
  video?: Video;
  post?: Post;
}

export class Messages {
  private readonly boxes = new Map<Account, Message[]>();

  constructor(private readonly nextId: () => number) {}

  /** Nobody hears about what they did themselves. */
  send(to: Account, type: MessageType, about: Partial<Omit<Message, 'id' | 'type'>>): void {
    if (about.from === to) return;
    const message = { id: this.nextId(), type, text: '', time: Date.now(), read: false, ...about };
    const box = this.boxes.get(to);
    if (box) box.push(message);
    else this.boxes.set(to, [message]);
  }

  /** Newest first. */
  of(account: Account): Message[] {
    return [...(this.boxes.get(account) ?? [])].reverse();
  }

  readAll(account: Account): void {
    for (const each of this.boxes.get(account) ?? []) each.read = true;
  }

  clear(account: Account): void {
    this.boxes.delete(account);
  }
}
