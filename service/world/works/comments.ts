import { Code } from '../../codes';
import { Refusal } from '../../refusal';
import { pageBelow } from '../paging';
import type { Account } from '../people/account';

export interface Comment {
  id: number;
  author: Account;
  content: string;
  add_time: number;
  /** 1 for the note that a reward leaves. */
  type: 0 | 1;
  /** In yuan. */
  gift_amount: number;
  /** 0 while somebody has yet to read it: only its author sees it then. 2 for those that were refused. */
  verify: 0 | 1 | 2;
}

const PAGE = 20;

/** What the plain note of a reward says. */
export const REWARDED = '打赏了作者';
/** How clients begin the words that come with one. */
const WITH_REWARD = /^🎁 打赏了 ¥([\d.]+)\n/;

/** The comments under one thing, oldest first. */
export class Comments {
  private readonly all: Comment[] = [];

  get count(): number {
    return this.shown().length;
  }

  add(id: number, author: Account, content: string, more: Partial<Comment> = {}): Comment {
    const comment: Comment = { id, author, content, add_time: Date.now(), type: 0, gift_amount: 0, verify: 1, ...more };
    this.all.push(comment);
    return comment;
  }

  newest(most: number): Comment[] {
    return this.shown().slice(-most);
  }

  /** With a viewer their own are there before anybody has read them. */
  page(lastId: number, viewer?: Account) {
    const { rows, last_id } = pageBelow(this.shown(viewer).reverse(), lastId, PAGE, (each) => each.id);
    return { comments: rows.map(commentRecord), last_id };
  }

  /** Who wrote what nobody has read yet. */
  waiting(): Account[] {
    return this.all.filter(({ verify }) => verify === 0).map(({ author }) => author);
  }

  /** Answers what can be seen from now on. */
  review(author: Account, verdict: 1 | 2, until: number): Comment[] {
    const read = this.all.filter((each) => each.author === author && each.verify === 0 && each.add_time <= until);
    for (const comment of read) comment.verify = verdict;
    return verdict === 1 ? read : [];
  }

  /** The words that somebody gave along with a reward take the place of the plain note about it. */
  joinReward(comment: Comment): boolean {
    const yuan = Number(WITH_REWARD.exec(comment.content)?.[1]);
    const at = this.all.findLastIndex(
      ({ author, content, gift_amount }) => author === comment.author && content === REWARDED && gift_amount === yuan,
    );
    if (at < 0) return false;
    Object.assign(comment, { type: 1, gift_amount: yuan });
    this.all.splice(at, 1);
    return true;
  }

  private shown(viewer?: Account): Comment[] {
    return this.all.filter(({ verify, author }) => verify === 1 || (verify === 0 && author === viewer));
  }
}

export function checkedComment(text: string): string {
  if (text === '') throw new Refusal(Code.wrongParameter, '评论内容不能为空');
  if ([...text].length > 500) throw new Refusal(Code.wrongParameter, '评论最多500字');
  return text;
}

/** What somebody says, without the sum that stands over it. */
export const wordsOf = ({ content }: Comment): string => content.replace(WITH_REWARD, '');

const commentRecord = ({ id, author, content, add_time, type, gift_amount, verify }: Comment) => ({
  id,
  user_id: author.id,
  content,
  add_time,
  display_name: author.username,
  commit_user: { id: author.id, username: author.username, avatar: '' },
  is_virtual: 0,
  type,
  gift_amount,
  verify,
});
