/*
 * Follows downloaded films from the button under the player to the list of downloads and to the
 * files on disk. Delays on single pieces of a film keep a download unfinished for as long as a
 * test needs it. Both the plain address and the one under `/backup` are delayed, since otherwise
 * the other could deliver the piece. The first test ends the host and then the service in the
 * middle of things; the second changes the list and removes files behind the client's back.
 */
import { rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { longVideos } from '../service/content';
import { atHome, expect, test } from './support/client';

test.slow();

/**
 * Free films only, the shortest first, so that the one that is fetched whole takes the least time.
 * `toSorted` leaves the shared content in its order.
 */
const [first, second, third] = longVideos
  .filter(({ price }) => price === 0)
  .toSorted((a, b) => a.duration - b.duration);
const card = (page: Page, { title }: { title: string }) => page.getByRole('article', { name: title });
/**
 * The button's words change with the state of the download, so it is found by any of them: 下载, 等待
 * or a percentage. The last player is taken because earlier ones may still be in the page.
 */
const button = (page: Page) =>
  page
    .getByTestId('long_video_page')
    .last()
    .getByRole('button')
    .filter({ hasText: /下载|等待|%/ });

test('a film is fetched while another one plays, survives the end of the client, and plays without a network', async ({
  client,
  finger,
  page,
  phone,
  service,
}) => {
  // Empty lists of ads, so that none can stand before the film.
  await service.rule({ path: '/ad/list', code: 1, data: { ads: [], video_header_ads: [], short_video_ads: [] } });
  await client.openHome(page);
  await phone.open('/longvideo_player', { video_hash: first!.hash });
  await button(page).tap();
  await expect(page.getByText('该视频仅VIP用户可下载')).toBeVisible();
  await page.getByRole('button', { name: '取消' }).tap();

  // The level changes only at the service, and the reload makes the client ask for it again.
  await service.changeViewer({ vip_level: 1 });
  await page.reload();
  await atHome(page);
  await phone.open('/longvideo_player', { video_hash: first!.hash });
  // The second tap must not add the film again or cost another ticket, which would show in the
  // number left.
  await finger.tapTwice(button(page));
  await expect(page.getByText('已加入下载列队，今日剩余下载券2张')).toBeVisible();
  await expect(page.getByText('已下载', { exact: true })).toBeVisible();

  // The second one stops where the client ends.
  for (const from of ['', '/backup'])
    await service.rule({ path: `${from}/video/${second!.hash}/3.m4s`, delay: 60_000 });
  await phone.back();
  await phone.open('/longvideo_player', { video_hash: second!.hash });
  // Its piece 3 is held for a minute, so the film is begun but can't be finished before the host
  // is stopped.
  await button(page).tap();
  await page.getByRole('button', { name: '下载列表' }).last().tap();
  await expect(card(page, first!)).toContainText('MB');
  // A speed is shown for the film being fetched, while the finished one shows its size.
  await expect(card(page, second!)).toContainText(/\/s\)/);
  await expect(page.getByText('正在下载 1 个，等待 0 个')).toBeVisible();
  await client.stopHost();
  await client.startHost();
  await page.reload();
  await atHome(page);
  await phone.open('/my/download');
  await service.clearRules();
  await expect(card(page, second!)).not.toContainText('%');
  await page.getByRole('button', { name: '更多操作' }).tap();
  await page.getByRole('button', { name: '继续所有下载' }).tap();
  // The play button stands for a finished film, so what was begun before the host ended has been
  // completed.
  await expect(page.getByRole('button', { name: `播放${second!.title}` })).toBeVisible();

  // Another start finds nobody, and offers what lies here.
  await client.stopService();
  await page.reload();
  // The offer comes only after the client has looked for the service in vain, hence the longer
  // wait.
  await page.getByRole('button', { name: '观看离线缓存' }).tap({ timeout: 40_000 });
  await page.getByRole('button', { name: `播放${first!.title}` }).tap();
  const film = page.locator('[data-entry="full_screen_video"] video');
  await expect.poll(() => film.evaluate((video: HTMLVideoElement) => video.currentTime)).toBeGreaterThan(0.5);
  // Jumping to four seconds before the end makes the player read the last pieces as well. The time
  // must then move on past that point, all with the service stopped.
  await film.evaluate((video: HTMLVideoElement) => {
    video.currentTime = video.duration - 4;
  });
  await expect
    .poll(() => film.evaluate((video: HTMLVideoElement) => video.currentTime))
    .toBeGreaterThan(first!.duration - 4);
  await phone.back();
  await expect(card(page, first!)).toBeVisible();

  await client.startService();
  await page.getByRole('button', { name: '返回' }).tap();
  // That was all there is without a service: the phone's own screen starts the client anew.
  await page.getByRole('button', { name: '云帆', exact: true }).tap();
  await atHome(page);
});

test('downloads are moved, stopped and removed; a file that is gone is offered again', async ({
  client,
  page,
  phone,
  service,
  finger,
}) => {
  await client.openHome(page);
  await service.changeViewer({ vip_level: 4 });
  await page.reload();
  await atHome(page);
  // The first piece of each film is held, so none can finish and the order of the three can be
  // looked at in peace.
  for (const { hash } of [first!, second!, third!]) {
    for (const from of ['', '/backup']) await service.rule({ path: `${from}/video/${hash}/1.m4s`, delay: 60_000 });
    await phone.open('/longvideo_player', { video_hash: hash });
    await button(page).tap();
    await expect(page.getByText('已加入下载列队，您可无限次下载')).toBeVisible();
    await phone.back();
  }
  await phone.open('/my/download');
  const titles = () => page.getByRole('article').evaluateAll((all) => all.map((one) => one.getAttribute('aria-label')));
  await expect.poll(titles).toEqual([first!.title, second!.title, third!.title]);
  // A long press on the card, held until the menu with 删除任务 is there.
  const hold = (video: typeof first) => finger.hold(card(page, video!), page.getByRole('button', { name: '删除任务' }));
  await hold(third);
  await page.getByRole('button', { name: /移到最前/ }).tap();
  // The third film moves to the front of those that wait, but stays behind the first, which is
  // already being fetched.
  await expect.poll(titles).toEqual([first!.title, third!.title, second!.title]);

  await page.getByRole('button', { name: '更多操作' }).tap();
  await page.getByRole('button', { name: '下载设置' }).tap();
  await page.getByRole('button', { name: '增加' }).tap();
  // One more at a time: the single running download becomes two, and one of the three is left
  // waiting.
  await expect(page.getByText('正在下载 2 个，等待 1 个')).toBeVisible();
  await phone.back();

  await page.getByRole('button', { name: '更多操作' }).tap();
  await page.getByRole('button', { name: '暂停所有下载' }).tap();
  // All must be paused before the rules are cleared, or the films would be fetched to their end
  // and there would be nothing left to continue.
  for (const video of [first!, second!, third!]) await expect(card(page, video)).toContainText('已暂停');
  await service.clearRules();
  await page.getByRole('button', { name: `继续${second!.title}` }).tap();
  await expect(page.getByRole('button', { name: `播放${second!.title}` })).toBeVisible();

  await page.getByRole('button', { name: '编辑' }).tap();
  await page.getByRole('checkbox', { name: first!.title }).tap();
  await page.getByRole('checkbox', { name: third!.title }).tap();
  await page.getByRole('button', { name: '删除(2)' }).tap();
  // `exact` keeps 删除(2) out, and the last match is the button that confirms.
  await page.getByRole('button', { name: '删除', exact: true }).last().tap();
  await expect.poll(titles).toEqual([second!.title]);
  await page.locator('header').getByRole('button', { name: '取消' }).tap();

  const files = join(client.data, `external/hls_${second!.hash}`);
  // Without `force` this fails if the folder does not exist, so it also checks where the client
  // keeps the film.
  await rm(files, { recursive: true });
  await page.getByRole('button', { name: `播放${second!.title}` }).tap();
  await expect(page.getByText('文件可能已经被删除，是否重新下载？')).toBeVisible();
  // Fetching again must bring the removed folder back. It is looked for on disk, since the card
  // alone could still show the old state.
  await page.getByRole('button', { name: '重新下载' }).tap();
  // The card says for a moment longer that everything is there.
  await expect.poll(() => stat(files).catch(() => undefined)).toBeDefined();
  await expect(card(page, second!)).toContainText('MB');

  await hold(second);
  await page.getByRole('button', { name: '删除任务' }).tap();
  await page.getByRole('button', { name: '删除', exact: true }).tap();
  await expect(page.getByText('暂无下载任务')).toBeVisible();
  // With no downloads left there is nothing to edit.
  await expect(page.getByRole('button', { name: '编辑' })).toBeDisabled();
});
