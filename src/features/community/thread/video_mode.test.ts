/*
 * Checks which way a post's video fills the screen, first by the post's own fields and then by the
 * film's ratio and duration. The table's raw posts go through `Thread.fromApiPost` first, so the
 * reading of service shapes is tested along with the choice.
 */
import { expect, it } from 'vitest';
import { Thread } from '@/domain/models/community';
import { CommunityVideoModeResolver } from './video_mode';

/**
 * `more` is spread last, so a row can add to the single video item or override it.
 */
const video = (more: object) => ({ media: [{ name: 'a', format: 'video', ...more }] });

it.each([
  [{ ...video({ resolution: '1920x1080' }), type: 'short' }, 'long'],
  [video({ size: '720 × 1280' }), 'short'],
  [video({ resolution: '1080p' }), undefined],
  [video({ orientation: 'portraitUp' }), 'short'],
  [video({ mode: 'long_video' }), 'long'],
  [video({ type: 2 }), undefined],
  [video({ width: '360', height: 640 }), 'short'],
  [video({ w: 500, h: 500 }), 'long'],
  [video({ aspect_ratio: '9:16' }), 'short'],
  [video({ aspect_ratio: '16/9' }), 'long'],
  [video({ aspect_ratio: 0, ratio: 0.5625 }), 'short'],
  [{ media: [{ format: 'image', width: 100, height: 200 }], type: '横屏' }, 'long'],
  [{ media: ['abc'] }, undefined],
])('%j is %s', (post, mode) => {
  expect(CommunityVideoModeResolver.resolveFromThreadMetadata(Thread.fromApiPost(post))).toBe(mode);
});

it('goes by the film where the post says nothing', () => {
  const thread = Thread.fromApiPost(video({}));
  // In the first row 0.75 settles it and the 999 seconds are not looked at; 180.9 is cut to 180
  // and is still short.
  const cases = [
    [0.75, 999, 'short'],
    [1, 0, 'long'],
    [undefined, 180.9, 'short'],
    [undefined, 181, 'long'],
    [undefined, undefined, 'short'],
  ] as const;
  for (const [ratio, duration, mode] of cases)
    expect(CommunityVideoModeResolver.resolve(thread, ratio, duration)).toBe(mode);
});
