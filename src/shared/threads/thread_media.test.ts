/*
 * Checks the words that stand for a wordless post: pictures are counted, and a film is named only
 * when there are none.
 */
import { expect, test } from 'vitest';
import { Thread } from '@/domain/models/community';
import { mediaWords } from './thread_media';

test.each([
  [['a', 'b'], '[2图]'],
  [[{ path: 'c', format: 'video' }], '[视频]'],
  [[{ path: 'c', format: 'video' }, 'a'], '[1图]'],
])('a post of %j without words is called %s', (media, words) => {
  expect(mediaWords(Thread.fromApiPost({ hash: 'h', media }))).toBe(words);
});
