/*
 * Drives the short video player as a viewer would: swiping, pausing, seeking, liking, buying,
 * commenting and losing the network. Each test starts from an opened home and then opens the feed
 * or a player route; the feed fixture reads the chosen video, while service rules delay, damage or
 * refuse answers. Expected titles, hashes and lengths come mostly from the service's content.
 * Playing positions are compared with bounds and not with exact values, because the film moves on
 * between two readings.
 */
import { dramas, shortVideos } from '../service/content';
import { device } from '../service/testing/caller';
import { farthestFrom } from './support/films';
import { openTab, Tab } from './support/home_tab';
import { longestTask } from './support/longest_task';
import { limitHere } from './support/machine';
import { expect, test } from './support/short_videos';
import { enterCode, signInElsewhere } from './support/sign_in';

// Films play at their own pace.
test.slow();

test.beforeEach(async ({ client, page }) => {
  await client.openHome(page);
});

/**
 * Takes the first video with that title, so it relies on titles being unique.
 */
const hashOf = (title: string) => shortVideos.find((video) => video.title === title)!.hash;

test('a hundred videos up and down: each plays at once under its own cover, no swipe stutters, few are alive', {
  tag: '@alone',
}, async ({ browser, feed, page }) => {
  await feed.open();
  // From title to the size of its cover in bytes, which stands for the cover itself.
  const covers = new Map<string, number>();
  const waits: number[] = [];
  const look = async (title: string) => {
    waits.push(await feed.waitForFilm());
    expect(await page.locator('video').count()).toBeLessThanOrEqual(5);
    // An advertisement may show one of the videos.
    if (title.startsWith('广告')) return;
    // No two covers have the same number of bytes.
    const cover = await feed.video
      .locator('img')
      .first()
      .evaluate(async ({ src }: HTMLImageElement) => (await (await fetch(src)).blob()).size);
    // At the first visit the cover is compared with itself; on the way back it must be the one
    // seen before.
    expect(covers.get(title) ?? cover).toBe(cover);
    covers.set(title, cover);
  };
  // The first title is noted but not looked at until the way back ends there.
  const way = [await feed.title()];
  const swipeAll = async () => {
    for (let count = 0; count < 50; count++) {
      way.push(await feed.swipe());
      await look(way.at(-1)!);
    }
    // way holds 51 titles after 50 swipes. The last one is on the screen already, so 50 remain to
    // go back through; slice copies, so reverse leaves way as it is.
    for (const title of way.slice(0, -1).reverse()) {
      expect(await feed.swipe('down')).toBe(title);
      await look(title);
    }
  };
  expect(await longestTask(browser, page, swipeAll)).toBeLessThan(50);
  // Fewer different sizes than titles would mean that two videos were shown under one cover.
  expect(new Set(covers.values()).size).toBe(covers.size);
  expect(Math.max(...waits)).toBeLessThan(limitHere(500));
});

test('fifty swipes bring fifty videos, wherever they begin below the middle', async ({ feed, finger, page }) => {
  await feed.open();
  const place = () =>
    page
      .locator('[data-chosen]')
      .filter({ visible: true })
      .evaluate((chosen) => Number(getComputedStyle(chosen).getPropertyValue('--place')));
  // The factors scatter the starting points: x stays within 60 to 339 and y within 427 to 800. For
  // count 10, 530 % 280 is 250 and 370 % 374 is 370, so the finger starts at (310, 430).
  for (let count = 0; count < 50; count++) {
    // As low as the line that shows how far the film is.
    const [x, y] = [60 + ((count * 53) % 280), 800 - ((count * 37) % 374)];
    await finger.drag([x, y], [x + 12, y - 200], 6);
    // Checked after each swipe, so that one lost and one counted twice cannot make up for each
    // other.
    await expect.poll(place, `from ${x}, ${y}`).toBe(count + 1);
  }
});

test('one turn of the wheel, one key and one flick move by one video', async ({ feed, page, finger }) => {
  await feed.open();
  // Five titles, places 0 to 4; the steps below begin at place 4.
  const way = [await feed.title()];
  for (let count = 0; count < 4; count++) way.push(await feed.swipe());
  const isAt = (place: number) => expect(feed.video).toHaveAttribute('aria-label', way[place]!);

  await page.keyboard.press('ArrowUp');
  await isAt(3);
  // A stroke over a trackpad and its long swing.
  await feed.video.evaluate(async (video) => {
    let timeStamp = performance.now();
    // Fifteen turns that add up to -411 and die away slowly; together they may move by one video
    // only, from place 3 to 2.
    for (const deltaY of [-4, -20, -60, -80, -70, -50, -40, -30, -20, -15, -10, -6, -3, -2, -1]) {
      const turn = new WheelEvent('wheel', { deltaY, bubbles: true, cancelable: true });
      // An event's own timeStamp cannot be written, so a property on the object covers it. The
      // turns are then exactly a sixtieth of a second apart, however slow the machine is.
      video.dispatchEvent(Object.defineProperty(turn, 'timeStamp', { value: timeStamp }));
      timeStamp += 1000 / 60;
      await new Promise(requestAnimationFrame);
    }
  });
  await isAt(2);
  // A finger that hesitates and lets go has not swiped.
  await finger.drag([180, 500], [180, 420], 20);
  await feed.plays();
  await isAt(2);
  // Two flicks, the second one while the first still moves the page.
  await finger.drag([180, 500], [180, 340], 3);
  await finger.drag([180, 500], [180, 340], 3);
  await isAt(4);
});

test('whoever leaves comes back to the same second, and has the video among the watched ones', async ({
  feed,
  phone,
  service,
}) => {
  await feed.open();
  // Far enough in that a film which starts over cannot be taken for one that goes on.
  await expect.poll(async () => (await feed.film())!.time).toBeGreaterThan(3.5);
  const title = await feed.title();
  await phone.open('/setting');
  // The film may run on for a moment after the new page is opened, so its place is read in the
  // frame in which it is found paused.
  const left = await feed.video.page().evaluate(() => {
    const film = document.querySelector<HTMLVideoElement>('[data-chosen] video')!;
    return new Promise<number>((resolve) => {
      const look = () => (film.paused ? resolve(film.currentTime) : requestAnimationFrame(look));
      look();
    });
  });
  // Undefined until the first request has come, which the poll below waits out.
  const watched = async () => (await service.requests('/history/add'))[0]?.params;
  await expect.poll(watched).toMatchObject({ hash: hashOf(title) });
  const farthest = farthestFrom(left);
  await phone.back();
  await feed.plays();
  expect((await feed.film())!.time).toBeGreaterThanOrEqual(left);
  // The film has been playing since it came back, so the upper bound is asked for at the moment of
  // comparing.
  expect((await feed.film())!.time).toBeLessThan(farthest());

  // The same for a video that was swiped away so far that its player is gone.
  const swiped = (await feed.film())!.time;
  // Waiting for each film to play makes sure that other players were really started, and not
  // merely passed by.
  for (let count = 0; count < 3; count++) {
    await feed.swipe();
    await feed.plays();
  }
  for (let count = 0; count < 3; count++) await feed.swipe('down');
  expect(await feed.title()).toBe(title);
  await feed.plays();
  expect((await feed.film())!.time).toBeGreaterThanOrEqual(swiped);
});

test('a tap pauses, two like, and the thumb takes the film to any place', async ({ feed, page, finger }) => {
  await feed.open();
  await page.touchscreen.tap(160, 300);
  await feed.stopped();
  await expect(page.getByTestId('pause_ad')).toBeVisible();
  await page.getByRole('button', { name: '关闭广告' }).tap();
  // The first tap paused the film and brought the advertisement, which has to be closed before a
  // tap can start the film again.
  await page.touchscreen.tap(160, 200);
  await feed.plays();

  await page.touchscreen.tap(160, 400);
  await page.touchscreen.tap(164, 404);
  await expect(feed.button('点赞')).toHaveAttribute('aria-pressed', 'true');
  // The two taps close together must not leave the film paused.
  await feed.plays();

  const bar = (await feed.video.getByTestId('slim_progress_bar').boundingBox())!;
  await finger.drag([40, bar.y + 20], [bar.width / 2, bar.y + 14], 10);
  const length = await feed.video.locator('video').evaluate((film: HTMLVideoElement) => film.duration);
  // The finger lets go at half the width; 0.45 leaves some room. A film of 20 seconds must be past
  // the ninth.
  expect((await feed.film())!.time).toBeGreaterThan(length * 0.45);
  await feed.plays();

  // A finger that something else takes away has sought nothing.
  const from = (await feed.film())!.time - 1;
  const farthest = farthestFrom(from);
  await finger.lose([bar.width / 2, bar.y + 20], [bar.width - 10, bar.y + 14]);
  await feed.plays();
  expect((await feed.film())!.time).toBeGreaterThanOrEqual(from);
  expect((await feed.film())!.time).toBeLessThan(farthest());
});

test('what the viewer likes, favours and follows shows wherever the video does; a refusal is taken back', async ({
  feed,
  page,
  phone,
  service,
}) => {
  await feed.open();
  const title = await feed.title();
  const names = ['点赞', '收藏', '关注'];
  for (const name of names) await feed.button(name).tap();
  await expect(feed.button('点赞')).toHaveAttribute('aria-pressed', 'true');
  // The follow must have reached the service before another player opens, or that one could still
  // be told the old state.
  await expect.poll(async () => (await service.requests('/follow/add')).length).toBe(1);

  await phone.open('/shortvideo_player', { video_hash: hashOf(title) });
  await expect(page.locator('[data-entry="/shortvideo_player"]')).toBeVisible();
  await feed.plays();
  for (const name of ['点赞', '收藏']) await expect(feed.button(name)).toHaveAttribute('aria-pressed', 'true');
  // Whoever is followed already is offered no button for it.
  await expect(feed.button('关注')).toHaveCount(0);

  await service.rule({ path: '/like/remove', code: 500, error: '操作太频繁' });
  await feed.button('点赞').tap();
  await expect(page.getByText('取消点赞失败，操作太频繁')).toBeVisible();
  // The button may change at the tap, but must be pressed again once the service has refused.
  await expect(feed.button('点赞')).toHaveAttribute('aria-pressed', 'true');
});

test('somebody else who signs in sees what they like, not what the one before did', async ({
  client,
  feed,
  page,
  service,
}) => {
  const phone = '13900002468';
  await signInElsewhere(client, phone);
  const [{ id, hash, image, title }] = shortVideos as [(typeof shortVideos)[0]];
  // The list says is_like whoever asks, so the like seen first does not depend on what the account
  // has done.
  const list = [{ id, hash, image, title, ext_info: { user_id: 1, is_like: 1 } }];
  await service.rule({ path: '/video/list', code: 1, data: { list } });
  await feed.open();
  await expect(feed.button('点赞')).toHaveAttribute('aria-pressed', 'true');

  // The made-up list must go before the second person looks, or they would be given the same like.
  // The refusal that follows is spent on one request, so that signing in can succeed.
  await service.clearRules();
  await service.rule({ path: '/user/user_info', code: -6, times: 1 });
  await openTab(page, Tab.profile);
  await page.getByRole('button', { name: '手机号登录' }).tap();
  await enterCode(page, phone);
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await feed.open();
  // Were the like kept from the person before, it would still be pressed here.
  await expect(feed.button('点赞')).toHaveAttribute('aria-pressed', 'false');
});

test('a paid video stops at the end of its free part, and goes on from there once it is bought', async ({
  feed,
  page,
  phone,
}) => {
  // A free part of at most six seconds keeps the wait short.
  const paid = shortVideos.find((video) => video.price > 0 && video.previewTime <= 6)!;
  await phone.open('/shortvideo_player', paid.hash);
  await expect(page.getByTestId('preview_end')).toBeVisible();
  const end = await feed.stopped();
  expect(end).toBeGreaterThanOrEqual(paid.previewTime);
  await page.getByTestId('paid_content_buy').tap();
  await page.getByRole('button', { name: '确认支付' }).tap();
  await expect(page.getByTestId('preview_end')).toHaveCount(0);
  await feed.plays();
  // Compared with the place where the film stood: if it stopped at 6.1, it must not go back to 0
  // or to 6.0 after the purchase.
  expect((await feed.film())!.time).toBeGreaterThanOrEqual(end);
});

test('comments are read to their end; a new one with an emoji stands on top', async ({
  feed,
  page,
  phone,
  service,
}) => {
  // toSorted leaves the shared list in its order. The video with the most comments gives the list
  // the most to load.
  const talked = shortVideos.toSorted((a, b) => b.comments.length - a.comments.length)[0]!;
  await service.changeViewer({ vip_level: 4 });
  await openTab(page, Tab.profile);
  // The changed level is known to the app only after it has asked again, hence more than one
  // request before going on.
  await expect.poll(async () => (await service.requests('/user/user_info')).length).toBeGreaterThan(1);

  await phone.open('/shortvideo_player', talked.hash);
  await feed.button('评论').tap();
  const comments = page.getByTestId('comment_modal_list').getByRole('article');
  await expect(comments.first()).toBeVisible();
  // Reaching the last comment may load more below it, so scrolling is repeated until the end of
  // the list is announced.
  await expect(async () => {
    await comments.last().scrollIntoViewIfNeeded();
    await expect(page.getByText('暂无更多数据')).toBeVisible({ timeout: 300 });
  }).toPass();
  // The exact number shows that no comment was left out or loaded twice.
  await expect(comments).toHaveCount(talked.comments.length);

  await page.getByTestId('comment_modal_composer').tap();
  // The field has the keyboard at once.
  await expect(page.getByTestId('comment_modal_input')).toBeFocused();
  await page.keyboard.type('真好看');
  await page.locator('[data-entry="comment_composer"] img').first().tap();
  await page.getByTestId('comment_modal_send').tap();
  await expect(comments.first()).toContainText('真好看');
  await expect(comments.first().locator('img[src*="emoji/2.png"]')).toBeVisible();
  await page.getByTestId('comment_modal_close').tap();
  // The number on the button grows with the new comment: 30 would become 31.
  await expect(feed.button('评论')).toHaveText(String(talked.comments.length + 1));
  await feed.plays();
});

test('a search result, a tag and a creator’s videos go on in the player', async ({
  client,
  feed,
  page,
  phone,
  service,
}) => {
  const ranking = shortVideos.toSorted((a, b) => b.played - a.played);
  // Places 1 and 21 of the ranking; the one in between is not used.
  const [first, , following] = [ranking[0]!, ranking[1]!, ranking[20]!];
  // The player opens the first result, but last_id says that 20 are known already, so the list
  // goes on with ranking[20] and not with the second.
  const opened = { video_hash: first.hash, listType: 'searchResult', keyword: '', sort: 'play', last_id: 20 };
  await phone.open('/shortvideo_player', opened);
  await feed.plays();
  expect(await feed.swipe()).toBe(following.title);
  expect((await service.requests('/video/search')).at(0)?.params).toMatchObject({ sort: 'play', last_id: 20 });

  const [tag] = following.tags as [string];
  await feed.button(`# ${tag}`).tap();
  const cards = page.getByTestId('short_video_card');
  await expect(cards).toHaveCount(shortVideos.filter((video) => video.tags.includes(tag)).length);
  await cards.first().getByRole('button').tap();
  await feed.plays();

  // A creator with at least three videos, so that two older ones remain after the newest.
  const { creatorId } = shortVideos.find(
    (one) => shortVideos.filter(({ creatorId }) => creatorId === one.creatorId).length > 2,
  )!;
  // The service itself is asked for the creator's videos, which gives the order that the swipes
  // must follow.
  const { data } = await device(client.service).call('/video/user', { user_id: creatorId, long: false });
  const [newest, ...older] = (data.list as { hash: string; title: string; id: number }[]).map((one) => one);
  await phone.open('/shortvideo_player', { video_hash: newest!.hash, listType: 'userVideos', last_id: newest!.id });
  await feed.plays();
  for (const { title } of older.slice(0, 2)) expect(await feed.swipe()).toBe(title);
});

test('whoever waits for a film sees that it comes, and has paused it before it is there', async ({
  feed,
  page,
  phone,
  service,
}) => {
  // The playlist on both hosts and the drama's play request, so that neither kind of player gets
  // its film.
  const late = ['/m3/*', '/backup/m3/*', '/ai_drama/play'];
  const opened = [
    () => phone.open('/shortvideo_player', shortVideos[0]!.hash),
    () => phone.open('/ai_drama/player', { dramaId: dramas[0]!.id }),
  ];
  for (const open of opened) {
    // Set anew in each round, because clearRules further down takes them away.
    for (const path of late) await service.rule({ path, delay: 60_000 });
    await open();
    const sign = feed.video.getByRole('status', { name: '加载中' });
    await expect(sign).toBeVisible();
    await feed.button('暂停').tap();
    await expect(feed.video.getByTestId('film_paused')).toBeVisible();
    // Whoever has paused is not waiting any more, so the sign must go although the film has still
    // not come.
    await expect(sign).toHaveCount(0);
    await service.clearRules();
    // A readyState above 1 means that there is a picture to show; without a video element it
    // counts as 0.
    const hasPicture = () => feed.video.evaluate((one) => (one.querySelector('video')?.readyState ?? 0) > 1);
    await expect.poll(hasPicture).toBe(true);
    // The film's arrival must not undo the pause that came before it.
    expect((await feed.film())!.paused).toBe(true);
    await feed.button('播放').tap();
    await feed.plays();
    await phone.back();
  }
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test('a short film plays over and over without the pieces that nobody gives', async ({
  feed,
  finger,
  phone,
  service,
}) => {
  // The first and the last piece are damaged on both hosts. A film of 25 seconds has pieces 0 to
  // 12, as Math.ceil(12.5) - 1 is 12.
  const { hash, duration } = shortVideos.find((film) => film.price === 0 && film.duration > 20)!;
  // Each lasts two seconds.
  for (const host of ['', '/backup'])
    for (const piece of [0, Math.ceil(duration / 2) - 1])
      await service.rule({ path: `${host}/video/${hash}/${piece}.m4s`, damaged: true });
  await phone.open('/shortvideo_player', hash);
  await feed.plays();
  const bar = (await feed.video.getByTestId('slim_progress_bar').boundingBox())!;
  // Four fifths of the way leaves little to wait for before the damaged end.
  await finger.drag([40, bar.y + 20], [bar.width * 0.8, bar.y + 14], 10);
  const time = async () => (await feed.film())!.time;
  await expect.poll(time).toBeGreaterThan(duration / 2);
  // Past the middle and then before it again: the film has got over its last piece and its first
  // one and started over.
  await expect.poll(time).toBeLessThan(duration / 2);
  await feed.plays();
});

test('a network that goes away for ten seconds and comes back needs no hand', async ({
  feed,
  page,
  phone,
  service,
}) => {
  await feed.open();
  const began = Date.now();
  await service.rule({ path: '/*', cut: true });
  // What has arrived is shown to its end; then the picture waits.
  const stands = () =>
    feed.video.locator('video').evaluate(async (film: HTMLVideoElement) => {
      // The same time 400 milliseconds apart means that the picture stands.
      const before = film.currentTime;
      await new Promise((later) => setTimeout(later, 400));
      return film.currentTime === before;
    });
  await expect.poll(stands).toBe(true);
  const { time } = (await feed.film())!;
  // Counted from before the cut, so the time that the buffered film took to run out is part of the
  // ten seconds.
  await expect.poll(() => Date.now() - began, { timeout: 11_000 }).toBeGreaterThan(10_000);
  await service.clearRules();
  await feed.plays();
  // It goes on from where the picture stood and not from the beginning.
  expect((await feed.film())!.time).toBeGreaterThanOrEqual(time);

  // The same for whoever goes on meanwhile to videos that are not there yet.
  await service.rule({ path: '/*', cut: true });
  // No waiting for films here, since none can come; the swipes themselves must still work.
  for (let count = 0; count < 5; count++) await feed.swipe();
  const word = feed.video.getByText('网络不给力，正在重新连接');
  await expect(word).toBeVisible();
  await service.clearRules();
  await feed.plays();
  await expect(word).toHaveCount(0);
  // The player has come back by itself, without asking anybody to try again.
  await expect(page.getByRole('button', { name: '重试' })).toHaveCount(0);

  // A refresh that fails says so, and leaves what is there.
  await service.rule({ path: '/video/list', code: -2, error: '服务繁忙', times: 1 });
  // The feed's tab, asked for once more, fetches the list anew and meets the refusal, which holds
  // for one request.
  await openTab(page, Tab.shortVideo);
  await expect(page.getByText(/服务繁忙/)).toBeVisible();
  await feed.plays();

  // What the service does not know leads back, or asks again.
  await phone.open('/shortvideo_player', { video_hash: 'f'.repeat(32) });
  // Picked by its text, so that another alert on the screen is not taken for it.
  const refused = page.getByRole('alert').filter({ hasText: '视频加载失败' });
  await refused.getByRole('button', { name: '返回' }).tap();
  await expect(refused).toHaveCount(0);
});
