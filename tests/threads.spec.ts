/*
 * Follows two posts of the service's own content through the client: one with ten pictures, which
 * is read, commented on and rewarded, and one that begins with a film. The service is told to
 * delay, refuse or cut its answers along the way, and its record of requests then shows what
 * really reached it.
 */
import { threads } from '../service/content';
import { atHome, expect, test } from './support/client';

// Long roads on a machine that may be busy.
test.slow();

/**
 * The picture labels and counters below are written for exactly ten pictures, so another length
 * would not match them.
 */
const withTen = threads.find(({ media }) => media.length === 10)!;
const withFilm = threads.find(({ media }) => (media[0] as { format?: string })?.format === 'video')!;

test('a post is read to its last comment over a bad network, its pictures seen, answered and rewarded', async ({
  client,
  finger,
  page,
  phone,
  service,
}) => {
  await client.openHome(page);
  const post = page.getByTestId('thread_page');
  const showPicture = () => post.getByRole('button', { name: '图片 9，共 10 张' }).tap();

  await phone.open('/thread', { post_id: withTen.id });
  await expect(post.getByTestId('thread_detail_title')).toHaveText(withTen.title);
  await showPicture();
  await expect(page.getByText('请购买SVIP卡')).toBeVisible();
  await page.getByRole('button', { name: '取消' }).tap();
  await post.getByTestId('thread_fixed_comment_input').tap();
  await expect(page.getByText(/才能发布评论$/)).toBeVisible();

  // The viewer changes at the service only, so the client is loaded again before the same picture
  // is tried a second time.
  await service.changeViewer({ vip_level: 4, add_money: 10_000 });
  await page.reload();
  await atHome(page);
  await service.rule({ path: '/community/comment_get', delay: 100 });
  await phone.open('/thread', { post_id: withTen.id });
  await showPicture();
  await expect(page.getByText('9/10')).toBeVisible();
  // The finger moves from x 320 to x 60, to the left, which brings the next picture: 9/10 becomes
  // 10/10.
  await finger.drag([320, 400], [60, 400]);
  await expect(page.getByText('10/10')).toBeVisible();
  await phone.back();

  await expect(post.getByRole('article').first()).toBeVisible();
  await service.rule({ path: '/community/comment_get', status: 503, times: 9 });
  const retry = post.getByRole('button', { name: /网络出错啦/ });
  await finger.scrollTo(retry);
  // The refusals have to end before the tap, or the retry would meet the same 503.
  await service.clearRules();
  await retry.tap();
  await expect(post.getByText(withTen.comments[0]!.content).last()).toBeAttached();

  await post.getByTestId('thread_fixed_comment_input').tap();
  const field = page.getByTestId('comment_modal_input');
  // One character more than the 255 allowed; the sheet stays open with its field, which is then
  // filled anew.
  await field.fill('a'.repeat(256));
  await page.getByTestId('comment_modal_send').tap();
  await expect(page.getByRole('alert')).toHaveText('评论最多 255 字');
  await field.fill('第三个早晨是在哪里');
  await page.getByRole('button', { name: '赞', exact: true }).tap();
  await finger.tapTwice(page.getByTestId('comment_modal_send'));
  await expect(page.getByText('评论已提交审核')).toBeVisible();
  const sent = await service.requests('/community/comment_add');
  // Two quick taps on the send button may leave just one comment, and what was picked with the
  // button stands behind the text.
  expect(sent.map(({ params }) => (params as { content: string }).content)).toEqual(['第三个早晨是在哪里[62]']);

  // Whoever closes the sheet has shared nothing, and their clipboard is their own.
  await post.getByTestId('thread_fixed_share').tap();
  await page.getByRole('button', { name: '取消' }).tap();
  await expect(page.getByText('分享', { exact: true })).toHaveCount(1);
  await expect(page.getByText('帖子内容已复制，可粘贴分享')).toHaveCount(0);

  const rewards = (count: number) => post.getByRole('button', { name: `打赏 ${count}`, exact: true });
  await expect(rewards(withTen.rewards)).toBeAttached();
  // The one answer to the reward is cut off and the button is tapped twice, yet the count may rise
  // by one only and the service may see a single request.
  await service.rule({ path: '/community/reward', cut: true, times: 1 });
  await post.getByTestId('thread_fixed_gift').tap();
  await finger.tapTwice(page.getByRole('button', { name: '打赏 ¥6.66' }));
  await expect(page.getByText('打赏成功！感谢您的支持~')).toBeVisible();
  await expect(rewards(withTen.rewards + 1)).toBeAttached();
  await expect(post.getByText('打赏了 ¥6.66')).toBeVisible();
  expect(await service.requests('/community/reward')).toHaveLength(1);
});

test('a film plays in its post, goes on in full screen and comes back to the same second', async ({
  client,
  page,
  phone,
  service,
}) => {
  await client.openHome(page);
  await phone.open('/thread', { thread_hash: withFilm.hash });
  const film = page.getByTestId('thread_film');
  // One in the middle of the picture, one in the row that a tap brings.
  const play = film.getByRole('button', { name: '播放', exact: true });
  await expect(play).toHaveCount(2);
  await play.first().tap();
  // More than one video element can exist around the change to full screen, so the furthest time
  // counts. With no element at all the maximum is -Infinity, and a poll simply goes on.
  const time = () =>
    page.locator('video').evaluateAll((all) => Math.max(...all.map((one) => (one as HTMLVideoElement).currentTime)));
  await expect.poll(time).toBeGreaterThan(1);
  await film.getByRole('button', { name: '全屏' }).tap();
  const full = page.locator('[data-entry="community_video"]');
  // Read after the change to full screen. A film that began again at zero on the way back would
  // fall short of this value plus one second.
  const from = await time();
  await expect.poll(time).toBeGreaterThan(from + 1);
  await full.getByRole('button', { name: '退出全屏' }).tap();
  await expect(full).toHaveCount(0);
  const left = await time();
  expect(left).toBeGreaterThan(from + 1);
  await expect(film.locator('video')).toHaveJSProperty('paused', true);

  const media = [{ name: 'f'.repeat(32), format: 'video' }];
  // The answer is made up: a post with a film entry under an invented name, for which the client
  // has to show a notice instead of a player.
  await service.rule({
    path: '/community/get',
    code: 1,
    data: { post: { id: 9, hash: 'old', content: '旧片', media } },
  });
  await phone.open('/thread', { thread_hash: 'old' });
  await expect(page.getByText('视频已下架，看看别的吧')).toBeVisible();
});
