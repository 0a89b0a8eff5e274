/*
 * Feeds `readArguments` tables of opening arguments: the first checks which kind of request comes
 * out, the second what its `goOn` answers for the opened video.
 */
import { expect, test } from 'vitest';
import { VideoModel } from '@/domain/models/video';
import { readArguments } from './player_arguments';

const video = VideoModel.fromJson({ hash: 'v1', ext_info: { user_id: 7 } });
const next = VideoModel.of({ hash: 'v2' });

// `toMatchObject` compares only the fields a row names, so `goOn` can be left out. In the last row
// the 3 has no string `hash` and is filtered from `rest`.
test.each([
  ['nothing', undefined, { kind: 'nothing', text: '未提供任何参数' }],
  ['a map without a video', { keyword: '海' }, { kind: 'nothing', text: '参数中未找到 videoModel 或 video_hash' }],
  ['a bare hash', ' v1 ', { kind: 'hash', hash: 'v1' }],
  ['a hash in a map', { video_hash: 'v1' }, { kind: 'hash', hash: 'v1' }],
  ['a video before a hash', { videoModel: video, video_hash: 'v9' }, { kind: 'video', video }],
  ['what is at hand', { videoModel: video, videoList: [next, 3] }, { kind: 'video', rest: [next] }],
])('%s', (_, args, wanted) => expect(readArguments(args)).toMatchObject(wanted));

// The creator's `userId` 7 comes from the video's `ext_info`, not from the arguments.
test.each([
  [{}, { kind: 'recommended' }],
  [{ listType: 'somethingElse' }, { kind: 'recommended' }],
  [
    { listType: 'searchResult', keyword: 'tag:海', sort: 'hot', last_id: 20 },
    { kind: 'search', keyword: 'tag:海', sort: 'hot', lastId: 20 },
  ],
  [
    { listType: 'userVideos', last_id: 9 },
    { kind: 'creator', userId: 7, lastId: 9 },
  ],
])('%j goes on with %j', (more, wanted) =>
  expect(readArguments({ videoModel: video, ...more }).goOn(video)).toEqual(wanted),
);
