import { object, optional, type RecordOf, record, text, truth, whole } from '../parse';
import { Thread } from './community';
import { User } from './user';
import { VideoModel } from './video';

/** The person, the post and the video that a message is about. */
const MessageExtInfo = record({
  user: optional(User.fromJson, User.system),
  post: optional(Thread.fromJson, Thread.empty),
  video: optional(VideoModel.fromJson, VideoModel.empty),
});

/** What a message tells. */
export const MessageType = {
  videoLiked: 1,
  postLiked: 2,
  followed: 3,
  videoCommented: 4,
  postCommented: 5,
  /** The service itself has something to say. */
  system: 6,
} as const;
export type MessageType = (typeof MessageType)[keyof typeof MessageType];

export const Message = record(
  {
    id: whole,
    type: whole, // a `MessageType`, or a later one
    message: text,
    add_time: whole, // ms
    ext_info: object(MessageExtInfo),
  },
  { checked: { user_id: whole, id1: whole, id2: whole, read: truth } },
);
export type Message = RecordOf<typeof Message>;
