import {
  anyText,
  derived,
  flag,
  intText,
  isObject,
  type JsonObject,
  object,
  parseInteger,
  parseList,
  RecordError,
  type RecordOf,
  real,
  record,
  text,
  unsent,
  whole,
} from '../parse';

/** A picture or a video of a post. */
export interface ThreadMedia {
  readonly name: string;
  /** "jpg", "video" … */
  readonly format: string;
  /** A video's cover. */
  readonly image?: string | null;
}

const authorCounters = record({
  long_video_count: whole,
  short_video_count: whole,
  like_count: whole,
  follow: whole,
  fans: whole,
});

const threadExtInfo = record(
  {
    user_id: whole,
    user_name: derived((json) => text.or(null)(json.user_name, json) ?? `无名大侠${whole(json.user_id, json)}`),
    is_follow: flag, // the viewer follows the author
    is_like: flag,
    like_count: whole,
    comment_count: whole,
    reward_count: whole,
    user_avatar: anyText,
  },
  { checked: { user_ext_info: object(authorCounters) } },
);
export type ThreadExtInfo = RecordOf<typeof threadExtInfo>;

export const ThreadExtInfo = { ...threadExtInfo, empty: threadExtInfo.of({ user_name: '' }) };

/** A post of the community, or a novel. */
const thread = record(
  {
    tag_ids: unsent<readonly number[]>([]), // chosen in the editor
    id: whole,
    content: text,
    user_id: whole,
    hash: text,
    add_time: whole, // ms
    user_name: text,
    verify: whole, // 1 published, 0 under review, else rejected
    category: whole,
    post: derived((json) => json), // the whole answer, for the pages that need further keys
    title: anyText,
    top_module: anyText,
    post_type: intText, // 1: a novel
    media_list: unsent<readonly ThreadMedia[]>([]),
    media: unsent<readonly unknown[]>([]), // as received; sent back when the post is published again
    ext_info: object(ThreadExtInfo),
    video_url: text.or(null),
    video_cover: text.or(null),
    country: text.or(null),
    province: text.or(null),
  },
  { checked: { ip: text.or(null), city: text.or(null) } },
);
export type Thread = RecordOf<typeof thread>;

export const Thread = {
  ...thread,

  /** A post with its pictures and videos. */
  fromApiPost(json: unknown): Thread {
    const post = thread.fromJson(json);
    const media = post.post.media;
    return Array.isArray(media) ? { ...post, media, media_list: parseList(media, parseMedia) } : post;
  },

  contentType: (post: Thread) => anyText(post.post.content_type),
  isNovel: (post: Thread) => Thread.contentType(post) === 'novel' || post.post_type === 1,
  status: (post: Thread) => intText(post.post.status),
  /** Whether the lists of new posts show it: no novel, and something to see. */
  isLatestEligible: (post: Thread) =>
    !Thread.isNovel(post) && (Boolean(post.video_url) || post.media_list.some((media) => media.name !== '')),
};

function parseMedia(value: unknown): ThreadMedia {
  if (typeof value === 'string' && value !== '') return { name: value, format: 'jpg' };
  if (!isObject(value)) throw RecordError.of('a name or an object', value);
  return {
    name: resourceName(value),
    format: text(value.format, value),
    image: text.or(null)(value.image, value),
  };
}

function resourceName(media: JsonObject): string {
  const places = media.format === 'video' ? [] : [media.path, media.url];
  return places.find((place): place is string => typeof place === 'string' && place !== '') ?? anyText(media.name);
}

const userOfComment = (json: JsonObject) => (isObject(json.commit_user) ? json.commit_user : {});

/** A comment on a video, a post or a novel. */
export const Comment = record(
  {
    id: whole,
    user_id: whole,
    content: text,
    add_time: whole, // ms
    display_name: derived((json) => anyText(json.display_name).trim() || anyText(userOfComment(json).username)),
    type: whole,
    gift_amount: real,
    is_virtual: (value) => value === true || value === 1, // written by the service
    avatar: derived((json) => anyText(userOfComment(json).avatar)),
  },
  { checked: { video_id: whole } },
);
export type Comment = RecordOf<typeof Comment>;

/** Somebody did something to a post. */
export const CommunityActivity = record({
  actor_user_id: whole,
  actor_avatar: text,
  actor_name: derived((json) => anyText(json.actor_name).trim() || '路人'),
  occurred_at: whole, // ms
  event_type: text, // "comment", "like" …
  comment_excerpt: derived((json) => anyText(json.comment_excerpt).trim()),
  content_type: text,
  title: derived((json) => anyText(json.title).trim() || '查看帖子'),
  post_id: whole,
});
export type CommunityActivity = RecordOf<typeof CommunityActivity>;

/** A board of the community. */
export const CommunityCategory = record({
  id: whole,
  name: text,
  show_index: derived((json) => whole(json.show_index ?? json.showIndex, json)),
});
export type CommunityCategory = RecordOf<typeof CommunityCategory>;

/** The thread page's arguments for a link to a post, a post's hash or its id; null when it is none of them. */
export function communityPostArguments(target: string): { thread_hash: string } | { post_id: number } | null {
  const [address = ''] = target.trim().split(/[?#]/);
  const segments = address.replace(/^[a-z][a-z\d+.-]*:\/\/[^/]*/i, '').split('/');
  const place = segments.indexOf('thread');
  const candidate = (place >= 0 && segments[place + 1]?.trim()) || address.trim();
  if (/^[0-9a-f]{32}$/i.test(candidate)) return { thread_hash: candidate };
  const id = /^\d+$/.test(candidate) ? parseInteger(candidate) : null;
  return id ? { post_id: id } : null;
}
