/*
 * Plays, buys, searches and removes short dramas in a real page, as a viewer with a phone would.
 * The dramas come from the service's own content and are picked by their properties, so prices,
 * titles and episode numbers in the checks follow that content. A test opens routes through the
 * phone, reads what the film does through the feed, and asks the service which requests arrived or
 * tells it to drop an answer. Each test begins on the home page, and its steps build on one
 * another: a purchase or a kept position is checked by the steps after it.
 */
import type { Page } from '@playwright/test';
import { dramas } from '../service/content';
import { atHome } from './support/client';
import { homeTab, Tab } from './support/home_tab';
import { expect, test } from './support/short_videos';

// Films play at their own pace.
test.slow();

test.beforeEach(async ({ client, page }) => {
  await client.openHome(page);
});

/**
 * The exclamation mark only quiets the types. If the content has no such drama, the tests fail
 * with a type error at the first use of it.
 */
const byEpisode = dramas.find(({ payMode, finished, older }) => payMode === 1 && finished && !older)!;
/**
 * At least one episode has a price, so the first entry of lockedIn(asWhole) exists.
 */
const asWhole = dramas.find(({ payMode, episodes }) => payMode === 2 && episodes.some(({ price }) => price > 0))!;
/**
 * More than one episode is needed, because the first test goes on to episode 2.
 */
const running = dramas.find(({ finished, episodes }) => !finished && episodes.length > 1)!;
/**
 * Filtering keeps the order of the episodes, so entry 0 is the first locked one that a viewer
 * meets.
 */
const lockedIn = ({ episodes }: typeof byEpisode) => episodes.filter(({ price }) => price > 0);

/**
 * Takes the last heading, since more than one of level 1 can be in the document at a time.
 */
const title = (page: Page) => page.getByRole('heading', { level: 1 }).last();

test('a drama goes on where it was left, pauses with its viewer, and ends', async ({
  client,
  feed,
  finger,
  page,
  phone,
}) => {
  await phone.open('/ai_drama/detail', { dramaId: running.id });
  const play = page.getByTestId('ai_drama_detail_play');
  await expect(play).toHaveText('开始观看');
  await play.tap();
  await feed.plays();
  // A tap lands on the centre of an element, so this moves the film to about half its length. With
  // a duration of 120 the middle is 60, and any time beyond 57 passes below.
  await page.getByTestId('slim_progress_bar').tap();
  const middle = running.episodes[0]!.duration / 2;
  await expect.poll(async () => (await feed.film())?.time).toBeGreaterThan(middle - 3);
  await phone.back();
  await expect(play).toHaveText('继续观看 第1集');

  // Finds the drama's entry in the kept text and captures its third number: for id 7, "[7,1,58]"
  // gives 58. As long as there is no such entry, Number(undefined) is NaN, which is greater than
  // nothing, so the poll goes on. The wait has to come before the reload, or the page could go
  // before the position is kept.
  const left = new RegExp(`\\[${running.id},\\d+,(\\d+)\\]`);
  await expect.poll(async () => Number(left.exec(await client.kept())?.[1])).toBeGreaterThan(middle - 4);
  await page.reload();
  await atHome(page);
  // No episode is named here, so the player itself has to find both the episode and the time.
  await phone.open('/ai_drama/player', { dramaId: running.id });
  await feed.plays();
  expect((await feed.film())!.time).toBeGreaterThan(middle - 4);

  await feed.button('暂停').tap();
  // The film must stand at exactly this time after the app was away and came back. A pause made by
  // the viewer is not undone by the return.
  const stopped = await feed.stopped();
  await phone.lifecycle('paused');
  await phone.lifecycle('resumed');
  await expect(feed.button('播放')).toBeVisible();
  expect((await feed.film())!.time).toBe(stopped);

  // It stands right above the progress bar.
  await page.getByTestId('ai_drama_info_expand').tap();
  await expect(page.getByRole('heading', { name: '更多好剧推荐' })).toBeVisible();
  await page.getByTestId('ai_drama_episode_sheet_close').tap();

  await page.getByTestId('ai_drama_player_speed').tap();
  await page.getByRole('button', { name: '2.0x' }).tap();
  await page.getByTestId('ai_drama_bottom_episodes').tap();
  await page.getByTestId('ai_drama_episode_cell_2').tap();
  await expect(title(page)).toHaveText('第2集');
  await feed.plays();
  // The speed was chosen during episode 1, so it is read from the video element of episode 2 to
  // show that it carries over.
  expect(await feed.video.evaluate((article) => article.querySelector('video')!.playbackRate)).toBe(2);

  await phone.back();
  // No episode has the number 999, and the player falls back to the last one. That one is locked,
  // and since the drama is unfinished, a swipe up from it brings a notice and no further episode.
  await phone.open('/ai_drama/player', { dramaId: running.id, episodeNo: 999 });
  await expect(feed.video).toHaveAttribute('aria-label', `${running.title} 第${running.episodes.at(-1)!.no}集`);
  await expect(feed.video.getByTestId('ai_drama_episode_paywall')).toBeVisible();
  await finger.drag([180, 620], [184, 260]);
  await expect(page.getByText('更新中，敬请期待')).toBeVisible();
});

test('what is locked never plays, is bought once whatever the network does, and then plays', async ({
  feed,
  finger,
  page,
  phone,
  service,
}) => {
  // The cast promises two locked episodes. The first of them can't be episode 1, because the test
  // starts by playing the one before it.
  const [first, second] = lockedIn(byEpisode).map(({ no }) => no) as [number, number];
  const paywall = feed.video.getByTestId('ai_drama_episode_paywall');
  const buy = paywall.getByTestId('paid_content_buy');
  // Counts the requests to buy that reached the service, whether or not their answers came back.
  const paid = async () => (await service.requests('/ai_drama/buy')).length;

  await phone.open('/ai_drama/player', { dramaId: byEpisode.id, episodeNo: first - 1 });
  await feed.plays();
  await feed.swipe();
  await expect(paywall.getByText(`第${first}集`)).toBeVisible();
  expect(await feed.film()).toBeUndefined();
  // The single request to buy loses its answer, and both buttons are tapped twice. The film must
  // play all the same, and the count must stay at 1: neither the lost answer nor the second tap
  // may send another request.
  await service.rule({ path: '/ai_drama/buy', cut: true, times: 1 });
  await finger.tapTwice(buy);
  await finger.tapTwice(page.getByRole('button', { name: '确认支付' }));
  await feed.plays();
  expect(await paid()).toBe(1);

  // Buying one episode opens that one alone, so the next locked episode still shows its price.
  await feed.swipe();
  await expect(paywall.getByText(`第${second}集`)).toBeVisible();
  await phone.open('/ai_drama/player', { dramaId: asWhole.id, episodeNo: lockedIn(asWhole)[0]!.no });
  await expect(paywall.getByText('整部解锁')).toBeVisible();
  await buy.tap();
  await expect(page.getByText('账户余额不足，是否去充值？')).toBeVisible();
  await page.getByRole('button', { name: '去充值' }).tap();
  // The money and the level change while the recharge page covers the player. The paywall beneath
  // must take up both on return, or the discount would be missing and the purchase would fail
  // again for want of balance.
  await service.changeViewer({ add_money: 100_000, vip_level: 1 });
  await phone.back();
  await expect(paywall.getByText('会员8折')).toBeVisible();
  await buy.tap();
  await expect(page.getByText('解锁整部短剧？')).toBeVisible();
  await page.getByRole('button', { name: '确认支付' }).tap();
  await feed.plays();
  // The next episode plays without a prompt, because the whole drama was bought. The count
  // therefore goes from 1 to 2 and no further.
  await feed.swipe();
  await feed.plays();
  expect(await paid()).toBe(2);
});

test('an offer is as old as the visit, and what is paid for is offered no more', async ({
  feed,
  page,
  phone,
  service,
}) => {
  const paywall = feed.video.getByTestId('ai_drama_episode_paywall');
  const locked = { dramaId: asWhole.id, episodeNo: lockedIn(asWhole)[0]!.no };
  await phone.open('/ai_drama/player', locked);
  await expect(paywall.getByText('整部解锁')).toBeVisible();
  await feed.swipe();
  await expect(paywall.getByText('整部解锁')).toBeVisible();
  // The balance changes while the second locked episode is in sight, and the first one, already
  // shown once, must then display the new sum. Amounts are in hundredths: 100000 adds ¥1000.00.
  const { balance } = await service.changeViewer({ add_money: 100_000 });
  await feed.swipe('down');
  await expect(paywall.getByText(`余额 ¥${(balance / 100).toFixed(2)}`)).toBeVisible();

  await phone.open('/ai_drama/player', locked);
  await paywall.getByTestId('paid_content_buy').tap();
  await page.getByRole('button', { name: '确认支付' }).tap();
  await feed.plays();
  // Goes back to the player that was opened before the purchase. It showed a paywall then and has
  // to play now.
  await phone.back();
  await feed.plays();
  // Calls for playing lose their answers from here on, so the next episode must start without one
  // and must not fall back to the paywall.
  await service.rule({ path: '/ai_drama/play', cut: true });
  await feed.swipe();
  await feed.plays();
  await expect(paywall).toBeHidden();
});

test.describe('with motion', () => {
  test.use({ contextOptions: { reducedMotion: 'no-preference' } });

  test('the tab shows floors, turns its advertisements while they are seen, and refreshes the channel in sight', async ({
    finger,
    page,
    phone,
    service,
  }) => {
    const tab = homeTab(page, Tab.drama);
    await tab.tap();
    const floor = page.getByRole('region', { name: '大家都在追', exact: true });
    await expect(floor.getByRole('article').first()).toBeVisible();
    const views = async () =>
      (await service.requests('/ad/report')).map(({ params }) => params as { ad_id: number; visit_type: string });
    // Reports for the two advertisements are counted together. The count must still be 2 after the
    // visit to the full list, so neither the time out of sight nor the return adds a report.
    const banners = async () => (await views()).filter(({ ad_id }) => ad_id === 22 || ad_id === 23).length;
    await expect.poll(banners).toBe(2);

    await floor.getByRole('button', { name: '更多' }).tap();
    await expect(page.getByText('共 9 部')).toBeVisible();
    await finger.scrollTo(page.getByText('没有更多了'));
    await phone.back();
    await expect(floor).toBeInViewport();
    expect(await banners()).toBe(2);

    const chosen = page.getByRole('tablist').first().getByRole('tab', { selected: true });
    await finger.drag([340, 600], [60, 600]);
    await expect(chosen).toHaveText('古风');
    await page.getByTestId('ai_drama_channel_expand').tap();
    await page.getByRole('dialog').getByRole('button', { name: '悬疑' }).tap();
    await expect(chosen).toHaveText('悬疑');
    await expect(page.getByTestId('ai_drama_channel_4').getByRole('article').first()).toBeVisible();
    // Forgets what loading and switching channels asked for, so the checks below see only what the
    // second tap on the tab causes.
    await service.clearRequests();
    await tab.tap();
    await expect.poll(async () => (await service.requests('/ai_drama/module/dramas')).length).toBe(1);
    const renewed = await service.requests('/ai_drama/channel/modules');
    // The set allows several requests for channel 4 but none for another channel.
    expect(new Set(renewed.map(({ params }) => (params as { channel_id: number }).channel_id))).toEqual(new Set([4]));
  });
});

test('dramas are found by words, topics and rankings; what was watched can be removed for good', async ({
  client,
  page,
  phone,
  service,
}) => {
  // Looks only into the current entry, so cards on pages beneath it are not counted.
  const cards = page.locator('[data-entry][data-current]').getByRole('article');
  await phone.open('/ai_drama/search');
  const field = page.getByTestId('ai_drama_search_input');
  // One character more than the 30 that are allowed.
  await field.fill('剧'.repeat(31));
  await field.press('Enter');
  await expect(page.getByText('关键词最多30个字符')).toBeVisible();
  // The spaces around the title must not count: one drama is found, and the history further down
  // holds the bare title.
  await field.fill(` ${byEpisode.title} `);
  await field.press('Enter');
  await expect(cards).toHaveCount(1);
  await field.fill('没有这部剧');
  await field.press('Enter');
  await expect(page.getByText('没有找到相关短剧')).toBeVisible();
  await expect(cards.first()).toBeVisible();
  // Waits until the last search is kept, because the reload would otherwise race with the writing.
  await expect.poll(client.kept).toContain('没有这部剧');
  await page.reload();
  await atHome(page);
  await phone.open('/ai_drama/search');
  await expect(page.getByTestId(`ai_drama_search_history_${byEpisode.title}`)).toBeVisible();
  await page
    .getByTestId(/^ai_drama_search_topic_/)
    .first()
    .tap();
  await expect.poll(async () => (await service.requests('/ai_drama/search')).at(-1)?.params).toHaveProperty('tag_id');
  await phone.back();

  await phone.open('/ai_drama/rank');
  await page.getByRole('tab', { name: '飙升榜' }).tap();
  await expect(page.getByRole('img', { name: '第1名' })).toBeVisible();
  await phone.back();

  const watched = dramas.filter(({ episodes }) => episodes.length > 0).slice(0, 3);
  for (const [at, { id }] of watched.entries()) {
    await phone.open('/ai_drama/player', { dramaId: id });
    // Leaves a drama only after its request to play has arrived. No film was played earlier in
    // this test, so the count is 1 after the first drama, then 2, then 3.
    await expect.poll(async () => (await service.requests('/ai_drama/play')).length).toBe(at + 1);
    await phone.back();
  }
  await phone.open('/ai_drama/history');
  await expect(cards).toHaveCount(3);
  await page.getByRole('button', { name: '编辑' }).tap();
  for (const { title } of watched.slice(0, 2)) await page.getByRole('checkbox', { name: title }).tap();
  await page.getByRole('button', { name: '删除(2)' }).tap();
  await expect(page.getByText('确定删除2条播放记录吗？')).toBeVisible();
  await page.getByRole('dialog').getByRole('button', { name: '删除' }).tap();
  await expect(cards).toHaveCount(1);
  // The reload shows that the two are gone from what is kept and not just from the list in sight.
  // The third, which was not ticked, remains.
  await page.reload();
  await atHome(page);
  await phone.open('/ai_drama/history');
  await expect(cards.getByRole('heading')).toHaveText(watched[2]!.title);
});
