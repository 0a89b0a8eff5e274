/*
 * Checks that a known count and a record's own count are never added up: the larger one wins.
 */
import { expect, test } from 'vitest';
import { VideoModel, VideoModelExtInfo } from '@/domain/models/video';
import { commentCounts } from './comment_counts';

const recordWith = (comment_count: number) =>
  VideoModel.of({ hash: 'counted', ext_info: VideoModelExtInfo.of({ comment_count }) });

test('a comment counts at once in every older record, and once in those that contain it', () => {
  const old = recordWith(3);
  // Raising to 4 lifts the record with 3, while those with 4 and 6 stay.
  commentCounts.raise(old, 4);
  expect([old, recordWith(4), recordWith(6)].map((record) => commentCounts.of(record))).toEqual([4, 4, 6]);
  // Fewer were seen: the list has only begun.
  commentCounts.raise(old, 2);
  expect(commentCounts.of(old)).toBe(4);
});
