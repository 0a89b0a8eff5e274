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
  /** The like or follow was taken back. */
  gone?: boolean;
  /** Kept for a like or follow that comes again. */
  cleared?: boolean;
}

type About = Partial<Omit<Message, 'id' | 'type'>>;

export class Messages {
  private readonly boxes = new Map<Account, Message[]>();

  constructor(private readonly nextId: () => number) {}

  /** Nobody hears about what they did themselves. */
  send(to: Account, type: MessageType, about: About): void {
    about.from?.heard(about.time);
    if (about.from === to) return;
    const message = { id: this.nextId(), type, text: '', time: Date.now(), read: false, ...about };
    const box = this.boxes.get(to);
    if (box) box.push(message);
    else this.boxes.set(to, [message]);
  }

  sendSale(author: Account, work: string, share: number, about: About = {}): void {
    const text = `你的${work}卖出了一份，收益 ¥${(share / 100).toFixed(2)} 已到钱包。`;
    this.send(author, MessageType.system, { ...about, text });
  }

  /** The notice of a like or follow goes and comes back with it, so that nobody hears of it twice. */
  sendMark(to: Account, type: MessageType, about: About, isOn: boolean): void {
    const known = this.find(to, type, about);
    known.forEach((each, at) => {
      each.gone = !isOn || at > 0;
    });
    if (isOn && known.length === 0) this.send(to, type, about);
  }

  /** Takes the newest of such notices away. */
  remove(to: Account, type: MessageType, about: About): void {
    const box = this.boxes.get(to);
    const newest = this.find(to, type, about).at(-1);
    if (newest) box?.splice(box.indexOf(newest), 1);
  }

  private find(to: Account, type: MessageType, about: About): Message[] {
    const isAbout = (message: Message) =>
      Object.entries(about).every(([key, value]) => message[key as keyof Message] === value);
    return (this.boxes.get(to) ?? []).filter((each) => each.type === type && isAbout(each));
  }

  /** Newest first. */
  of(account: Account): Message[] {
    return (this.boxes.get(account) ?? []).filter((each) => !each.gone && !each.cleared).reverse();
  }

  readAll(account: Account): void {
    for (const each of this.of(account)) each.read = true;
  }

  /** As if nobody had told them anything yet. */
  forget(account: Account): void {
    this.boxes.delete(account);
  }

  clear(account: Account): void {
    for (const each of this.of(account)) each.cleared = true;
  }
}
