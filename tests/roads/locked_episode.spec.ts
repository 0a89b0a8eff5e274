/*
 * Buys a locked episode and then a film, with a sign-in, a top-up and a lost connection in
 * between. Drama, episode and film are chosen from the service's own content by price, so the test
 * follows that content when it changes. Each purchase changes the balance the later checks expect,
 * and the order of the steps is therefore fixed. At the end the client's host is restarted, the
 * lists of purchases, history and downloads are read again, and the requests for payment are
 * counted.
 */
import { dramas, longVideos } from '../../service/content';
import { openTab, Tab } from '../support/home_tab';
import { expectBalance, expectLedger, top } from '../support/purse';
import { expect, test } from '../support/short_videos';
import { enterCode } from '../support/sign_in';

test.setTimeout(240_000);
test.use({ actionTimeout: 20_000 });

/**
 * Needs a drama with payMode 2 and at least one episode that costs something. If the content has
 * none, the next line already throws while the file loads.
 */
const drama = dramas.find(({ payMode, episodes }) => payMode === 2 && episodes.some(({ price }) => price > 0))!;
const locked = drama.episodes.find(({ price }) => price > 0)!;
const film = longVideos.find(({ price }) => price === 600)!;

test('from a locked episode to a film in a tunnel: each sum is paid once, and every screen agrees', async ({
  client,
  feed,
  page,
  phone,
  service,
}) => {
  // Holds until clearRules, so the sign-in and the first look at the balance have to manage while
  // /user/user_info fails.
  await service.rule({ path: '/user/user_info', code: -1, error: '服务器繁忙' });
  await client.open(page);
  await openTab(page, Tab.drama);
  await page.getByRole('article').filter({ hasText: drama.title }).first().getByRole('button').first().tap();
  await feed.plays();
  await page.getByTestId('ai_drama_bottom_episodes').tap();
  await page.getByTestId(`ai_drama_episode_cell_${locked.no}`).tap();

  const buy = feed.video.getByTestId('paid_content_buy');
  await buy.tap();
  await enterCode(page, '13900002468');
  await expect(feed.video).toContainText('余额 ¥9.90');
  await service.clearRules();
  // The same button again after the sign-in; now the balance is too small, and the way leads to
  // the top-up.
  await buy.tap();
  await page.getByRole('button', { name: '去充值' }).tap();
  await page.getByRole('button', { name: /立即支付/ }).tap();
  await page.getByRole('dialog').getByRole('button', { name: '微信' }).tap();
  await page.frameLocator('iframe[src*="/pay/"]').getByRole('button', { name: '确认支付' }).tap();
  await expect(page.frameLocator('iframe[src*="/pay/"]').getByText('可以关闭本页')).toBeVisible();
  await phone.back();
  await page.getByRole('button', { name: '我知道了' }).tap();
  await phone.back();

  // The first top-up made a member of them.
  await expect(feed.video).toContainText('会员8折');
  await buy.tap();
  await page.getByRole('button', { name: '确认支付' }).tap();
  await feed.plays();
  // A tap lands in the middle of the bar and so jumps to half the episode. For one of 60 seconds
  // the position must then pass 27; the three seconds allow for an inexact jump.
  await page.getByTestId('slim_progress_bar').tap();
  await expect.poll(async () => (await feed.film())?.time).toBeGreaterThan(locked.duration / 2 - 3);
  await phone.back();

  await openTab(page, Tab.profile);
  await page.getByRole('button', { name: '播放记录' }).tap();
  await page.getByRole('tab', { name: 'AI短剧' }).tap();
  await expect(top(page)).toContainText(`看到第${locked.no}集`);
  await top(page)
    .getByRole('button', { name: drama.title, exact: true })
    .tap({ position: { x: 200, y: 15 } });
  await feed.plays();
  // Opened from the history, the episode has to go on near the place where it was left, not at the
  // start.
  expect((await feed.film())!.time).toBeGreaterThan(locked.duration / 2 - 4);
  await phone.back();
  await phone.back();

  await phone.open('/search', { keyword: film.title });
  await top(page)
    .getByRole('article')
    .filter({ hasText: film.title })
    .tap({ position: { x: 60, y: 60 } });
  const download = top(page).getByRole('button', { name: '下载', exact: true });
  // Tapped before the purchase, it must explain itself instead of loading; the same button works
  // once the film is paid for.
  await download.tap();
  await expect(page.getByText('购买本片才可以下载')).toBeVisible();
  await top(page).getByRole('button', { name: '立即购买' }).tap();
  await page.getByRole('button', { name: '确认支付' }).tap();
  await download.tap();
  await expect(top(page).getByRole('button', { name: '已下载' })).toBeVisible();

  // The history entry has to reach the service before the connection goes, because the list of
  // watched films is checked at the end.
  await expect.poll(() => service.requests('/history/add')).not.toHaveLength(0);
  // The phone is told that it is offline and every path of the service is cut as well, so the film
  // can't quietly come from the network.
  await phone.online(false);
  await service.rule({ path: '/*', cut: true });
  await top(page).getByRole('button', { name: '已下载' }).tap();
  await page.getByRole('button', { name: `播放${film.title}` }).tap();
  const screen = page.locator('[data-entry="full_screen_video"] video');
  await expect.poll(() => screen.evaluate((video: HTMLVideoElement) => video.currentTime)).toBeGreaterThan(0.5);
  await phone.back();
  await service.clearRules();
  await phone.online(true);

  // Read before and after the restart of the host: the sum must not depend on anything held in
  // memory.
  await expectBalance(page, phone, '90.70');
  await client.stopHost();
  await client.startHost();
  await client.openHome(page);
  await expectBalance(page, phone, '90.70');
  await expectLedger(page, phone, '90.70');
  await phone.open('/my/buy');
  // The film costs 600 hundredths, and a member pays 80 per cent of it: 480, shown as ¥4.80.
  await expect(top(page)).toContainText('累计消费¥4.80');
  await top(page).getByRole('tab', { name: 'AI短剧' }).tap();
  await expect(top(page)).toContainText('已购整部');
  await phone.open('/my/playrecord');
  await expect(top(page)).toContainText(film.title);
  await phone.open('/my/download');
  await expect(page.getByRole('button', { name: `播放${film.title}` })).toBeVisible();
  // One request each for the episode, the film and the top-up. A second one would mean that a tap,
  // a retry or the restart had paid again.
  for (const path of ['/ai_drama/buy', '/video/buy', '/order/create'])
    expect(await service.requests(path), path).toHaveLength(1);
});
