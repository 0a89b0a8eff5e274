/*
 * Picks phrases that suit a work's tags, hands them to authors and spreads them over the work's
 * age. The choices hang on `key` through seeded fractions, so the same key and input give the same
 * comments. Prefixes such as `common` and `words` give the shuffles orders of their own.
 */
import { creators } from '../creators';
import { fraction } from '../seeded';
import type { Comment } from '../types';
import { viewers } from '../viewers';
import { phrases, topics } from './phrases';

const people = [...viewers, ...viewers, ...creators].map((each) => each.id);

const shuffled = <T>(key: string, list: T[]): T[] =>
  list
    .map((value, at) => ({ value, order: fraction(`${key} ${at}`) }))
    .sort((a, b) => a.order - b.order)
    .map((each) => each.value);

/** Comments for a work, oldest first; nobody repeats what is there already. */
export function commentsOn(
  key: string,
  about: { tags: string[]; age: number; kinds?: string[]; most?: number },
): Comment[] {
  const { tags, age, kinds = ['影片'], most = 26 } = about;
  const fitting = Object.keys(topics).filter((topic) => topics[topic]!.some((tag) => tags.includes(tag)));
  const special = [...new Set([...kinds, ...fitting])].flatMap((topic) => phrases[topic] ?? []);
  // The power leans towards few comments: a fraction of 0.5 gives 26 × 0.379, so 10 comments and a
  // pool of 2 + 3 common phrases.
  const wanted = Math.round(most * fraction(`talk ${key}`) ** 1.4);
  const common = shuffled(`common ${key}`, phrases.随便!).slice(0, 2 + Math.round(wanted / 3));
  const texts = shuffled(`words ${key}`, [...shuffled(key, special).slice(0, wanted), ...common]).slice(0, wanted);
  const authors = shuffled(`people ${key}`, people);
  return texts
    .map((content, at) => ({
      authorId: authors[at]!,
      content,
      age: Math.round(age * fraction(`when ${key} ${at}`) ** 0.8),
    }))
    .sort((a, b) => b.age - a.age);
}
