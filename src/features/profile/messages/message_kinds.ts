import { Bell, Heart, type LucideIcon, MessageCircle, UserPlus } from 'lucide-react';
import { type Message, MessageType } from '@/domain/models/message';
import type { StateLook } from '@/kit/widgets/marks';

/** Which messages are shown together. */
export type MessageGroup = 'all' | 'comments' | 'likes' | 'follows' | 'notices';

interface MessageKind {
  group?: MessageGroup;
  text: string;
  look: StateLook;
  icon: LucideIcon;
  /** What a tap on the message opens. */
  about?: 'video' | 'post' | 'person';
  /** It brings the words of a comment. */
  quotes?: true;
}

const comment = { group: 'comments', look: 'good', icon: MessageCircle, quotes: true } as const;
const like = { group: 'likes', look: 'bad', icon: Heart } as const;

const kinds: Readonly<Record<MessageType, MessageKind>> = {
  [MessageType.videoLiked]: { ...like, text: '赞了你的视频', about: 'video' },
  [MessageType.postLiked]: { ...like, text: '赞了你的动态', about: 'post' },
  [MessageType.followed]: { group: 'follows', text: '关注了你', look: 'play', icon: UserPlus, about: 'person' },
  [MessageType.videoCommented]: { ...comment, text: '评论了你的视频', about: 'video' },
  [MessageType.postCommented]: { ...comment, text: '评论了你的动态', about: 'post' },
  [MessageType.system]: { group: 'notices', text: '系统通知', look: 'wait', icon: Bell },
};
/** One that came after this client. */
const other: MessageKind = { text: '', look: 'calm', icon: Bell };

export const kindOf = ({ type }: Message): MessageKind => kinds[type as MessageType] ?? other;

/** What to ask the service for; an empty list asks for all of them. */
export const typesIn = (group: MessageGroup): number[] =>
  Object.values(MessageType).filter((type) => kinds[type].group === group);
