/*
 * Keeps the posts, who has read them, and the feed of what people did. A post enters through add
 * or submit, normally with verify 0, and becomes visible once review sets it to 1. Comments on
 * novels wait in the same way, others are out at once; both end in announce, which writes one feed
 * event and one notice to the post's author. Posts, comments and events draw their ids from the
 * same nextId. Lists of posts start from one cached order, newest first.
 */
import { randomUUID } from 'node:crypto';
import { Code } from '../../codes';
import { Refusal } from '../../refusal';
import type { Account } from '../people/account';
import { type Messages, MessageType } from '../people/messages';
import { Board } from './boards';
import { type Comment, Comments, REWARDED, wordsOf } from './comments';
import { countTags } from './tags';

export type PostMedia = string | Record<string, unknown>;

interface Novel {
  book_title: string;
  chapter_title: string;
}

export interface Post {
  id: number;
  hash: string;
  author: Account;
  title: string;
  content: string;
  category: number;
  add_time: number;
  /** 1 published, 0 under review, others refused. */
  verify: number;
  media: PostMedia[];
  tags: string[];
  country: string;
  province: string;
  video_url: string;
  video_cover: string;
  views: number;
  likes: number;
  rewards: number;
  /** Readers pay this for the whole text; 0 is free. */
  price: number;
  novel?: Novel;
  pinned: boolean;
  comments: Comments;
}

/** Something that happened to a post, for the feed of what people do. */
export interface Event {
  id: number;
  actor: Account;
  post: Post;
  /** The comment, empty for a like. */
  text: string;
  time: number;
}

/**
 * Used both to send the notice of a reward and to find it again in announce, so the two texts must
 * stay identical. 1000 fen arrive here as 10 and end as ¥10.00.
 */
const rewardText = (yuan: number) => `打赏了你 ¥${yuan.toFixed(2)}`;

type NewPost = Pick<Post, 'author' | 'content' | 'category'> & Partial<Post>;

export class Posts {
  private readonly byHash = new Map<string, Post>();
  private readonly byId = new Map<number, Post>();

  private readonly events: Event[] = [];
  private readonly readers = new Map<Post, Set<Account>>();
  /** Where the films that people put into posts lie, by their hash. */
  readonly films = new Map<string, string>();

  constructor(
    private readonly nextId: () => number,
    private readonly messages: Messages,
  ) {}

  /** A new one waits for its review, unless a seed says otherwise. */
  add(given: NewPost): Post {
    // The given fields are spread last and win over the defaults, which is how a seed sets its own
    // verify or add_time. A field passed as an explicit undefined would win too.
    const post: Post = {
      id: given.id ?? this.nextId(),
      hash: randomUUID().replaceAll('-', ''),
      title: '',
      add_time: Date.now(),
      verify: 0,
      media: [],
      tags: [],
      country: '中国',
      province: '',
      video_url: '',
      video_cover: '',
      views: 0,
      likes: 0,
      rewards: 0,
      price: 0,
      pinned: false,
      comments: new Comments(),
      ...given,
    };
    this.byHash.set(post.hash, post);
    this.byId.set(post.id, post);
    return post;
  }

  /** A text for the novels' board is the next chapter of the book that it names. */
  submit(given: NewPost): void {
    // The chapter is worked out before the post is stored, so the post does not count itself.
    this.add({ ...given, novel: this.chapterOf(given) });
  }

  private chapterOf({ author, category, title = '' }: Pick<Post, 'author' | 'category'> & Partial<Post>) {
    if (category !== Board.novels) return undefined;
    // Counts this author's chapters under exactly the same title, refused ones left out. With one
    // published and one refused, the next is 第2章.
    const written = this.of(author).filter((each) => each.novel?.book_title === title && each.verify <= 1);
    return { book_title: title, chapter_title: `第${written.length + 1}章` };
  }

  /** Chapters that an earlier service took for ordinary posts are chapters. */
  resume(): void {
    // Each post gets its novel before the next one is looked at, so several old chapters of a book
    // count up in the order they were stored.
    for (const post of this.byId.values()) post.novel ??= this.chapterOf(post);
  }

  waiting(): Account[] {
    const posts = this.all();
    return [
      ...posts.filter((each) => each.verify === 0).map((each) => each.author),
      ...posts.flatMap((each) => each.comments.waiting()),
    ];
  }

  review(author: Account, verdict: 1 | 2, until: number): void {
    for (const post of this.of(author)) {
      // Decides only what was written up to the given moment. A timer started for an earlier text
      // leaves a later one waiting; equal times pass.
      if (post.verify !== 0 || post.add_time > until) continue;
      post.verify = verdict;
      if (verdict === 1) author.heard();
      // An untitled post leaves the middle empty, without the brackets.
      const text = `你发布的动态${post.title && `《${post.title}》`}${verdict === 1 ? '已' : '未'}通过审核。`;
      this.messages.send(author, MessageType.system, { text, post });
    }
    for (const post of this.all()) {
      for (const each of post.comments.review(author, verdict, until)) this.announce(post, each);
    }
  }

  /** Reviews of novels are read before anybody hears of them. */
  comment(post: Post, author: Account, content: string): void {
    const verify = post.novel ? 0 : 1;
    const comment = post.comments.add(this.nextId(), author, content, { verify });
    if (verify === 1) this.announce(post, comment);
  }

  private announce(post: Post, comment: Comment): void {
    const { author: from, content } = comment;
    const tell = (text: string) => this.messages.send(post.author, MessageType.postCommented, { from, post, text });
    // Must come before gift_amount is read below: a comment that joins a reward carries the amount
    // afterwards.
    if (!post.comments.joinReward(comment)) {
      this.note(from, post, content);
      tell(content);
      return;
    }
    const words = wordsOf(comment);
    const reward = rewardText(comment.gift_amount);
    this.note(from, post, words);
    // The bare notice of the reward goes, and one with amount and words takes its place, so the
    // author is not told twice.
    this.messages.remove(post.author, MessageType.postCommented, { from, post, text: reward });
    tell(`${reward}：${words}`);
  }

  reward(post: Post, from: Account, fen: number): void {
    const yuan = fen / 100;
    // Counts the gifts, not their sum. No event is noted here; the feed hears of a reward through
    // the words that join it.
    post.rewards += 1;
    post.comments.add(this.nextId(), from, REWARDED, { type: 1, gift_amount: yuan });
    this.messages.send(post.author, MessageType.postCommented, { from, post, text: rewardText(yuan) });
  }

  /** Newest first. */
  published(): Post[] {
    return this.all().filter((each) => each.verify === 1);
  }

  of(author: Account): Post[] {
    return this.all().filter((each) => each.author === author);
  }

  find(key: string | number): Post | undefined {
    // The type of the key chooses the index, so an id given as a string is looked up as a hash and
    // not found.
    return typeof key === 'string' ? this.byHash.get(key) : this.byId.get(key);
  }

  get(key: string | number): Post {
    const post = this.find(key);
    if (!post) throw new Refusal(Code.postGone, '帖子不存在或已删除');
    return post;
  }

  /** Offered by the composer, the most used first. */
  tags(): { id: number; tag_name: string }[] {
    // The ids are mere positions from 1 to 40 and change as tags gain or lose use.
    return countTags(this.published())
      .slice(0, 40)
      .map(([tag_name], at) => ({ id: at + 1, tag_name }));
  }

  /** Fresh and liked posts first. */
  recommended(posts: Post[]): Post[] {
    // The 6 added hours keep a new post from dividing by almost nothing. A post without likes or
    // comments scores about 1.17 when new and 0.51 six hours later, when it would need some 13
    // likes to draw level. A comment weighs as much as three likes.
    const hours = (post: Post) => (Date.now() - post.add_time) / 3_600_000 + 6;
    const score = (post: Post) => (post.likes + post.comments.count * 3 + 10) / hours(post) ** 1.2;
    return [...posts].sort((a, b) => score(b) - score(a));
  }

  note(actor: Account, post: Post, text: string, time = Date.now()): void {
    this.events.push({ id: this.nextId(), actor, post, text, time });
  }

  /** A like that is taken back did not happen. */
  forgetLike(actor: Account, post: Post): void {
    // Takes out the latest like only; an empty text tells it from a comment. Without a match
    // nothing happens.
    const at = this.events.findLastIndex((each) => each.actor === actor && each.post === post && each.text === '');
    if (at >= 0) this.events.splice(at, 1);
  }

  /** Somebody looks at a post, or again. */
  read(post: Post, reader: Account): void {
    const readers = this.readers.get(post) ?? new Set();
    if (readers.has(reader)) return;
    // Set.add returns the set itself, so this line adds the reader and stores a newly made set in
    // one go.
    this.readers.set(post, readers.add(reader));
    post.views += 1;
  }

  /** Newest first. */
  activity(): Event[] {
    // Reverses the order of the note calls and does not look at time, so events with given times
    // must be noted oldest first.
    return [...this.events].reverse();
  }

  private sorted: Post[] = [];
  private all(): Post[] {
    // Sorted again only when the number of posts has changed. Nothing here removes a post, and a
    // changed verify shows at once because the objects are shared, but a changed add_time would
    // not move a post.
    if (this.sorted.length !== this.byId.size) {
      this.sorted = [...this.byId.values()].sort((a, b) => b.add_time - a.add_time || b.id - a.id);
    }
    return this.sorted;
  }
}
