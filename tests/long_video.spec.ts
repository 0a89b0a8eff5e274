/*
 * Tests long films from the channels of the home to the player page, full screen, advertisements,
 * purchase and history. Most tests first set rules on the service, then open the client, since the
 * answers must be in place before the page asks for them. Playback is judged by the video's own
 * clock: small helpers read it, wait until it advances and compare it with bounds, so that a film
 * which starts over or leaps ahead is noticed. The expected titles, prices and lengths come from
 * the same content that the service hands out.
 */
import type { Locator, Page } from '@playwright/test';
import { longVideos } from '../service/content';
import { device } from '../service/testing/caller';
import { atHome, expect, type PhoneHand, test } from './support/client';
import { farthestFrom } from './support/films';
import { longestTask } from './support/longest_task';
import { limitHere } from './support/machine';
import type { ServiceDoor } from './support/service_door';

/**
 * Names are matched exactly, as one tab's name may be part of another's.
 */
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true });
const film = (page: Page) => page.getByTestId('long_video_page').locator('video');
const time = (video: Locator) => video.evaluate((element: HTMLVideoElement) => element.currentTime);
/**
 * A video that is present need not be playing. This reads the clock and waits until it is more
 * than 0.3 seconds further, so from 4.0 it must pass 4.3.
 */
const moves = async (video: Locator) => {
  const from = await time(video);
  await expect.poll(() => time(video)).toBeGreaterThan(from + 0.3);
};
/**
 * Answers with three empty lists, so no advertisement comes before the film. It has to be set
 * before the client opens.
 */
const withoutAds = (service: ServiceDoor) =>
  service.rule({ path: '/ad/list', code: 1, data: { ads: [], video_header_ads: [], short_video_ads: [] } });

/** Opens a film as a message does. */
async function open(page: Page, phone: PhoneHand, hash: string): Promise<void> {
  await atHome(page);
  await phone.open('/longvideo_player', { video_hash: hash });
}

/** Resolves when the first cover of the home has its picture. */
async function seeCovers(page: Page): Promise<void> {
  // An image has a natural width of 0 until it has loaded. Polling every 30 ms keeps the wait
  // itself from adding much to the time that is measured by it.
  const cover = page.getByTestId('channel_1').locator('article img').first();
  await expect
    .poll(() => cover.evaluate((image: HTMLImageElement) => image.naturalWidth), { intervals: [30] })
    .toBeGreaterThan(0);
}

test('the first tab shows covers within a second', { tag: '@alone' }, async ({ client, page }) => {
  await client.openHome(page);
  // The clock starts once the home is open, so what the client needs until then is not counted.
  const shown = Date.now();
  await seeCovers(page);
  expect(Date.now() - shown).toBeLessThan(limitHere(1000));
});

test('channels follow the finger', async ({ client, finger, page }) => {
  await client.open(page);
  await seeCovers(page);
  await expect(tab(page, '推荐')).toHaveAttribute('aria-selected', 'true');

  // The computed style is read here, so the share is found wherever the property was set.
  const share = (name: string) =>
    tab(page, name).evaluate((element) => Number(getComputedStyle(element).getPropertyValue('--t')));
  // The shares are read within the drag, where both tabs must be partly chosen. The bounds of 0.6
  // and 0.4 meet a change that is about half done.
  await finger.drag([330, 600], [110, 600], 10, async () => {
    expect(await share('推荐')).toBeLessThan(0.6);
    expect(await share('热榜')).toBeGreaterThan(0.4);
  });
  await expect(tab(page, '热榜')).toHaveAttribute('aria-selected', 'true');
  await expect(page.getByText('日综合榜')).toBeInViewport();
});

test('what floats goes when one scrolls on, and is back by scrolling back, at the top and on another tab or page', async ({
  client,
  finger,
  page,
  phone,
}) => {
  await client.open(page);
  await seeCovers(page);
  const buttons = ['代理计划', 'AI伴聊'].map((name) => page.getByLabel(name));
  const places = () => Promise.all(buttons.map((button) => button.boundingBox()));
  const areThere = async (there: boolean) => {
    for (const button of buttons) {
      // Being unseen is not enough: a hidden button must be inert too, or it would catch touches
      // meant for the list.
      await expect(button).toHaveJSProperty('inert', !there);
      await expect(button).toHaveCSS('opacity', there ? '1' : '0');
    }
    // The places are compared only when the buttons are there. The value own is set further down,
    // before the first call of this function.
    if (there) await expect.poll(places).toEqual(own);
  };
  const own = await places();
  await finger.wheel(900);
  await areThere(false);
  // A short way back is enough; the list is still far from its top, at about 650 of the 900
  // pixels.
  await finger.wheel(-250);
  await areThere(true);
  await finger.wheel(900);
  await areThere(false);
  await tab(page, '风光').tap();
  await areThere(true);
  await finger.wheel(900);
  await areThere(false);
  // Another page is laid over the home and taken away again, which has to bring back the buttons
  // that were hidden.
  await phone.open('/search');
  await phone.back();
  await areThere(true);
  // None lies on tags that are unfolded over the list.
  await page.getByTestId('channel_2').getByRole('button', { name: '展开标签' }).tap();
  await areThere(false);
  await page.getByTestId('channel_2').getByRole('button', { name: '收起标签' }).tap();
  await areThere(true);

  // The last row can be scrolled clear of them.
  const channel = page.getByTestId('channel_2');
  await finger.scrollTo(channel.getByText('暂无更多数据'));
  // The wheel is turned anew in each attempt, because the list can still grow or glide. It passes
  // when the lower edge of the last card is above the upper edge of the lower button.
  await expect(async () => {
    await finger.wheel(3000);
    const last = (await channel.getByRole('article').last().boundingBox())!;
    expect(last.y + last.height).toBeLessThan(own[1]!.y);
  }).toPass();

  // Where somebody has put one, it stays.
  await finger.wheel(-60);
  // The finger goes down 28 pixels inside the button's corner and carries it to the left.
  await finger.drag([own[1]!.x + 28, own[1]!.y + 28], [100, 400]);
  await finger.wheel(-900);
  await finger.wheel(900);
  await expect(buttons[0]!).toHaveCSS('opacity', '0');
  // Only the button that was moved stays; the other still goes when one scrolls on.
  await expect(buttons[1]!).toHaveCSS('opacity', '1');
});

test('a floor’s line leads to all of it or to its channel; a tag has a list with an end', async ({
  client,
  finger,
  page,
}) => {
  await client.open(page);
  const floor = page.getByRole('region', { name: '正在热播' }).first();
  // The tap is aimed near the left end of the line, on the words, and not at the middle of the
  // element.
  await floor.getByRole('heading', { name: '正在热播' }).tap({ position: { x: 40, y: 12 } });
  await expect(page.getByRole('heading', { name: /正在热播\s*共 \d+ 部/ })).toBeVisible();
  // The search is limited to this page's entry, as the home beneath has cards of its own.
  const all = page.locator('[data-entry="/channel/module_video"]');
  await expect(all.getByRole('article').first()).toBeVisible();
  await finger.scrollTo(all.getByText('暂无更多数据'));
  await page.getByRole('button', { name: '返回' }).tap();

  await tab(page, '风光').tap();
  const channel = page.getByTestId('channel_2');
  await channel.getByRole('button', { name: '展开标签' }).tap();
  await channel.getByRole('button', { name: '日出', exact: true }).last().tap();
  await expect(channel.getByRole('region', { name: '正在热播' })).toHaveCount(0);
  await expect(channel.getByText('暂无更多数据')).toBeAttached();
  // The expected films are worked out from the service's content, in its order, so the first one
  // must also stand first in the list.
  const titles = longVideos.filter(({ category, tags }) => category === 1 && tags.includes('日出'));
  // Headings without text are passed over, so that the comparison waits for a real title.
  await expect(channel.locator('article h3').filter({ hasText: /./ }).first()).toHaveText(titles[0]!.title);
  // Each title must appear exactly once; a page of the list loaded twice would show here.
  for (const { title } of titles) await expect(channel.getByRole('button', { name: title })).toHaveCount(1);
});

test('a service that dies is told of in words, and what failed comes when it is back', async ({ client, page }) => {
  await client.open(page);
  await expect(page.getByTestId('channel_1').getByRole('region').first()).toBeVisible();
  await client.stopService();
  await tab(page, '美食').tap();
  // Channels that were passed on the way may say it too.
  const failure = page.getByTestId('channel_4').getByRole('alert').filter({ hasText: '加载失败：' });
  await expect(failure).toBeVisible();
  // What had been loaded stays.
  await tab(page, '推荐').tap();
  await expect(page.getByTestId('channel_1').getByRole('region').first()).toBeVisible();
  await tab(page, '美食').tap();
  // The service is back before the tap, and the tap is on the failure of this very channel, so its
  // content can come only through loading again.
  await client.startService();
  await failure.getByRole('button', { name: '重新加载' }).tap();
  await expect(page.getByTestId('channel_4').getByRole('region').first()).toBeInViewport();
});

test('a pull brings a new channel and leaves the open one open', async ({ client, finger, page, service }) => {
  await client.open(page);
  await tab(page, '旅行').tap();
  await expect(page.getByTestId('channel_3').getByRole('region').first()).toBeInViewport();
  const channel = (id: number, name: string, is_system_default = false) => ({ id, name, tags: [], is_system_default });
  // The new list puts a channel in front of the open one and drops another. The selection must
  // therefore follow the channel itself and not its position.
  const list = [channel(1, '推荐', true), channel(77, '夜航'), channel(2, '风光'), channel(3, '旅行')];
  await service.rule({ path: '/channel/list', code: 1, data: { list } });
  await finger.drag([200, 300], [200, 500]);
  await expect(tab(page, '夜航')).toBeVisible();
  await expect(tab(page, '美食')).toHaveCount(0);
  await expect(tab(page, '旅行')).toHaveAttribute('aria-selected', 'true');
  await expect(page.getByTestId('channel_3').getByRole('region').first()).toBeInViewport();
  await tab(page, '夜航').tap();
  // The new channel exists only in the answer set above, so the service has no content for it and
  // its refusal must be shown in words.
  await expect(page.getByRole('alert')).toContainText('加载失败：该频道已下架');
});

test('a film goes on from the list to its page and back, at the same second', async ({
  client,
  page,
  phone,
  service,
}) => {
  await withoutAds(service);
  await client.open(page);
  await tab(page, '关注').tap();
  // One who can't be followed costs nobody the others.
  await service.rule({ path: '/follow/add', code: -1, error: '操作太频繁', times: 1 });
  await page.getByRole('button', { name: '一键关注 (6)' }).tap();
  await expect(page.getByText('关注失败，操作太频繁')).toBeVisible();
  const card = page.getByTestId('list_player').first();
  await card.getByRole('button', { name: /^播放/ }).tap();
  const inline = card.locator('video');
  // More than a second must have been played, so that starting anew on the page could be told from
  // going on.
  await expect.poll(() => time(inline)).toBeGreaterThan(1);
  await phone.lifecycle('hidden');
  // Hiding the app has to pause the film; after resuming, it goes on without a tap.
  await expect.poll(() => inline.evaluate((film: HTMLVideoElement) => film.paused)).toBe(true);
  await phone.lifecycle('resumed');
  await moves(inline);
  const left = await time(inline);
  // The bound is begun at the moment the time is read and asked for after the change. The film's
  // time must lie between the two: beyond where the list left it, but no further than playing on
  // allows.
  const farthest = farthestFrom(left);
  await card.getByRole('button', { name: /^打开/ }).first().tap();
  await expect.poll(() => time(film(page))).toBeGreaterThan(left);
  expect(await time(film(page))).toBeLessThan(farthest());

  // A tap on the film brings out the controls, among them the button for full screen.
  await page.getByTestId('player_gestures').tap();
  await page.getByRole('button', { name: '全屏' }).tap();
  const full = page.locator('[data-entry="full_screen_video"] video');
  await moves(full);
  await page.locator('[data-entry="full_screen_video"]').getByTestId('player_gestures').tap();
  await page.getByRole('button', { name: '退出全屏' }).first().tap();
  // The full-screen player must be gone before the time is read, so that the page's own video is
  // the one that counts.
  await expect(full).toHaveCount(0);
  const seen = await time(film(page));
  await page.getByTestId('long_video_page').getByRole('button', { name: '返回' }).tap();
  // The list's player must be ahead of what was last seen on the page, not where it had stopped
  // itself.
  await expect.poll(() => time(inline)).toBeGreaterThan(seen);
  await moves(inline);
});

test('a film is paused, sought and let go on with the keys alone', async ({ client, page, phone, service }) => {
  await withoutAds(service);
  await client.open(page);
  await open(page, phone, longVideos[0]!.hash);
  const video = film(page);
  await moves(video);
  const isPaused = () => video.evaluate(({ paused }: HTMLVideoElement) => paused);
  await page.keyboard.press(' ');
  await expect.poll(isPaused).toBe(true);
  const from = await time(video);
  await page.keyboard.press('ArrowRight');
  // The film is paused, so only the key can have moved it: from 3 it must come past 12.
  await expect.poll(() => time(video)).toBeGreaterThan(from + 9);
  await page.keyboard.press(' ');
  await moves(video);
  // Also when nobody sees them, the controls are there for whoever cannot.
  const pause = page.getByRole('button', { name: '暂停' });
  // The row is found by the button it contains, and its mark tells whether it is visible.
  const row = page.locator('[data-shown]', { has: pause });
  await expect(row).toHaveAttribute('data-shown', 'false');
  // Focus alone must bring the row out, so that somebody using the keyboard sees where they are.
  await pause.focus();
  await expect(row).toHaveAttribute('data-shown', 'true');
});

test('a paid film that goes on from its page to the list ends where its free part does', async ({
  client,
  page,
  service,
}) => {
  await withoutAds(service);
  // A free part of at most ten seconds is wanted, to reach its end soon.
  const paid = longVideos.find(({ price, previewTime }) => price > 0 && previewTime <= 10)!;
  // The film's record is fetched from the service itself and served as the only entry of the
  // followed list, so that the card has real data to play.
  const { data } = await device(client.service).call('/video/info', { hash: paid.hash });
  await service.rule({ path: '/video/follow', code: 1, data: { list: [data.video] } });
  await service.rule({ path: '/user/follow', code: 1, data: { follow: [{ id: 3, username: '远山' }] } });
  await client.open(page);
  await tab(page, '关注').tap();
  const card = page.getByTestId('list_player').first();
  // Jumps to 1.5 seconds before the end of the free part, to 8.5 when it lasts ten, so the player
  // still reaches the end by playing.
  const toEnd = (video: Locator) =>
    video.evaluate((element: HTMLVideoElement, from) => {
      element.currentTime = from;
    }, paid.previewTime - 1.5);

  await card.getByRole('button', { name: /^播放/ }).tap();
  await card.getByRole('button', { name: '免费试看' }).tap();
  await moves(card.locator('video'));
  await toEnd(card.locator('video'));
  await expect(card.getByText('立即购买')).toBeVisible();

  // The page begins the free part anew at the first tap, and the list keeps to its end.
  await card.getByRole('button', { name: /^打开/ }).last().tap();
  // The bound starts from 0 just before the tap. Had the page taken over the list's time, which
  // was at the end of the free part, it would lie beyond it.
  const farthest = farthestFrom(0);
  await page.getByTestId('long_video_page').getByRole('button', { name: '免费试看' }).tap();
  await moves(film(page));
  expect(await time(film(page))).toBeLessThan(farthest());
  await toEnd(film(page));
  await page.getByTestId('long_video_page').getByRole('button', { name: '返回' }).tap();
  await expect(card.getByText('立即购买')).toBeVisible();
  // The offer to buy takes the place of the video, which must be gone altogether.
  await expect(card.locator('video')).toHaveCount(0);
});

test('an advertisement before a film ends, and a broken one stands in nobody’s way', async ({
  client,
  page,
  phone,
  service,
}) => {
  test.slow();
  const free = longVideos.filter(({ price }) => price === 0);
  await client.open(page);
  await open(page, phone, free[0]!.hash);
  const ad = page.getByTestId('preroll_ad');
  await expect(ad.getByText('开通VIP跳过')).toBeVisible();
  await moves(ad.locator('video'));
  // The advertisement must first be seen moving and then vanish by itself; nothing here skips it.
  await expect(ad).toHaveCount(0);
  await moves(film(page));

  const picture = { id: 1, status: 0, show: true, image_url: '', ext_info: { video_hash: '' } };
  const film_ad = { ...picture, ext_info: { video_hash: 'nothing-here' } };
  // A film that cannot be found has to give way within 4 seconds, while the picture gets up to 30.
  for (const [header, wait] of [
    [film_ad, 4_000],
    [picture, 30_000],
  ] as const) {
    await service.rule({
      path: '/ad/list',
      code: 1,
      data: { ads: [], video_header_ads: [header], short_video_ads: [] },
    });
    await client.open(page);
    await open(page, phone, free[0]!.hash);
    // The film's video is expected only once the advertisement has stepped aside, so counting it
    // measures the wait.
    await expect.poll(() => film(page).count(), { timeout: wait }).toBe(1);
    await moves(film(page));
  }
});

test('a paid film stops where its free part ends, is bought and goes on there', async ({
  client,
  page,
  phone,
  service,
}) => {
  await withoutAds(service);
  // The price has to stay below 900 for the purchase to go through, and the free part must be
  // short enough to reach its end quickly.
  const paid = longVideos.find(({ price, previewTime }) => price > 0 && price < 900 && previewTime <= 10)!;
  await client.open(page);
  await open(page, phone, paid.hash);
  await page.getByRole('button', { name: '免费试看' }).tap();
  await moves(film(page));
  await film(page).evaluate((element: HTMLVideoElement, from) => {
    element.currentTime = from;
  }, paid.previewTime - 1.5);
  await page.getByRole('button', { name: '立即购买' }).tap();
  // Begun before paying, as the film may go on as soon as the purchase is done.
  const farthest = farthestFrom(paid.previewTime);
  await page.getByRole('button', { name: '确认支付' }).tap();
  await expect(page.getByText('购买成功')).toBeVisible();
  // Passing the end of the free part by half a second proves that the bought film plays. The bound
  // after it makes sure that it went on there and did not leap ahead.
  await expect.poll(() => time(film(page))).toBeGreaterThan(paid.previewTime + 0.5);
  expect(await time(film(page))).toBeLessThan(farthest());

  const next = page.getByTestId('recommended').locator('article').first();
  const title = (await next.locator('h3').textContent())!;
  await next.getByRole('button').first().tap();
  await expect(page.getByRole('heading', { level: 1, name: title })).toBeVisible();
  await expect(page.getByRole('heading', { level: 1, name: paid.title })).toHaveCount(0);
  // The next film may be free or paid, so either a video or the offer to buy is accepted, but only
  // one of them: nothing of the former film may remain.
  await expect(page.getByTestId('long_video_page').locator('video, [data-testid="paid_content_buy"]')).toHaveCount(1);
});

test('what a person does to a film is the same everywhere', async ({ client, page, service }) => {
  await withoutAds(service);
  await client.open(page);
  const floor = page.getByRole('region', { name: '正在热播' }).first();
  const title = (await floor.locator('h3').first().textContent())!;
  // The title seen on the page leads to the film's entry in the content, which gives the hash and
  // the number of likes to compare with.
  const { hash, likeCount } = longVideos.find((each) => each.title === title)!;
  await floor.getByRole('button', { name: title }).tap();
  const about = page.getByTestId('long_video_page');
  const like = about.getByRole('button', { name: /^点赞/ });
  const favourite = about.getByRole('button', { name: /^收藏/ });
  await like.tap();
  await favourite.tap();
  await about.getByRole('button', { name: '关注', exact: true }).tap();
  await expect(about.getByText('已关注')).toHaveCount(2);
  await expect(like).toHaveAttribute('aria-pressed', 'true');
  const told = async () => (await service.requests('/history/add')).map(({ params }) => params);
  // One report must have come before the jump, so that the second can be put down to leaving the
  // page.
  await expect.poll(told).toHaveLength(1);
  const duration = await film(page).evaluate((element: HTMLVideoElement) => {
    element.currentTime = element.duration / 2;
    return element.duration;
  });
  const farthest = farthestFrom(duration / 2);
  await moves(film(page));
  await about.getByRole('button', { name: '返回' }).tap();
  await expect.poll(told).toHaveLength(2);
  const last = (await told()).at(-1) as { hash: string; position: number };
  expect(last.hash).toBe(hash);
  expect(last.position).toBeGreaterThan(0.5);
  // The position is a share of the whole length: leaving a film of 60 seconds at 33 gives 0.55.
  // Multiplied by the length it is in seconds again and can be held against the bound.
  expect(last.position * duration).toBeLessThan(farthest());

  await floor.getByRole('button', { name: title }).tap();
  await expect(like).toHaveAttribute('aria-pressed', 'true');
  await expect(favourite).toHaveAttribute('aria-pressed', 'true');
  // The service counts the viewer, too, and nobody counts them twice.
  const liked = (await service.requests('/like/add')).length;
  expect(liked).toBe(1);
  // Only below 10,000 is the number compared digit by digit: 120 likes must read 121, not 122.
  if (likeCount < 10_000) await expect(like).toHaveText(String(likeCount + 1));

  await service.rule({ path: '/like/remove', code: -2, error: '操作太频繁' });
  await like.tap();
  await expect(page.getByText('取消点赞失败，操作太频繁')).toBeVisible();
  // The service refused, so the like has to remain in spite of the tap.
  await expect(like).toHaveAttribute('aria-pressed', 'true');

  // Its tags lead to other long films.
  await about.getByRole('button', { name: /^#/ }).first().tap();
  await expect(page.locator('[data-entry="/tag"]').getByRole('button', { name: title }).first()).toBeVisible();
});

test('a thousand cards scroll without a task over 50 ms', { tag: '@alone' }, async ({
  browser,
  client,
  page,
  phone,
  service,
}) => {
  await withoutAds(service);
  // The films are repeated until there are a thousand. Adding the index to each hash keeps the
  // entries distinct, as does the id, which counts from 1.
  const list = Array.from({ length: 1000 }, (_, at) => {
    const { hash, title, image, duration, played, tags, likeCount } = longVideos[at % longVideos.length]!;
    const ext_info = { user_id: 1, user_name: '云帆', tags, like_count: likeCount };
    return { id: at + 1, hash: `${hash}${at}`, title, image, duration, played, category: 1, ext_info };
  });
  // The whole list comes in a single answer with nothing to follow, so no loading falls into the
  // measurement.
  await service.rule({ path: '/channel/module/video', code: 1, data: { list, has_more: false } });
  await client.openHome(page);
  await phone.open('/channel/module_video', { module: { id: 101, name: '很多', total: 1000 } });
  const page_of_list = page.locator('[data-entry="/channel/module_video"]');
  await expect(page_of_list.locator('article').first()).toBeVisible();
  const scroll = () =>
    page_of_list.evaluate(async (element) => {
      // The element that scrolls is found from a card upwards, by the nearest class name
      // containing "view".
      const view = element.querySelector('article')!.closest<HTMLElement>('[class*="view"]')!;
      // One step a frame for 120 frames makes 19,200 pixels, which brings new cards into sight all
      // the way.
      for (let frame = 0; frame < 120; frame++) {
        view.scrollTop += 160;
        await new Promise(requestAnimationFrame);
      }
    });
  expect(await longestTask(browser, page, scroll)).toBeLessThan(50);
  // More than a hundred cards must be in the document, otherwise the short tasks would say little.
  expect(await page_of_list.locator('article').count()).toBeGreaterThan(100);
});

test('films are seen in full screen again and again, also after the engine has cleared up', async ({
  client,
  page,
  phone,
  service,
}) => {
  await withoutAds(service);
  await client.openHome(page);
  // Collecting garbage on demand is possible only through the browser's debugging protocol.
  const engine = await page.context().newCDPSession(page);
  const full = page.locator('[data-entry="full_screen_video"]');
  const clearUp = async () => {
    // What moves has to come to its end first.
    await page.waitForTimeout(500);
    await engine.send('HeapProfiler.collectGarbage');
  };
  // Three rounds, each with a clearing in full screen, after leaving it and at home, so that a
  // player wrongly let go in one round would be missed in the next.
  for (let time = 0; time < 3; time++) {
    await phone.open('/longvideo_player', { video_hash: longVideos.find(({ price }) => price === 0)!.hash });
    // The last video is the one on the page opened on top.
    await expect(page.locator('video').last()).toBeVisible();
    await page.getByTestId('player_gestures').last().tap();
    await page.getByRole('button', { name: '全屏', exact: true }).last().tap();
    await expect(full).toBeVisible();
    await clearUp();
    await phone.back();
    await expect(full).toHaveCount(0);
    await clearUp();
    await phone.home();
    await clearUp();
  }
});
