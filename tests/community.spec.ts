/*
 * Goes through the community part of the client: lists and their tabs, a single post, likes,
 * follows, rankings, pictures, a paid novel with its review, and the search. Some tests replace
 * the service's answers to get one known post, others work with the service's own content. The
 * small locators at the top are looked up again at each use and point into the tab that is chosen
 * at that moment, so one constant can follow the user from tab to tab. Delayed, refused and lost
 * answers show what the client does on its own and what it takes back.
 */
import type { Locator, Page } from '@playwright/test';
import { threads } from '../service/content';
import { device } from '../service/testing/caller';
import { atHome, expect, test } from './support/client';
import { openTab, Tab } from './support/home_tab';
import { longestTask } from './support/longest_task';
import { limitHere, timeUntil } from './support/machine';
import { enterCode } from './support/sign_in';

/**
 * The exact match keeps a name such as 关注 from also finding tabs that merely contain it.
 */
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true });
/** What stands in the chosen tab. */
const panel = (page: Page) => page.locator(`[data-tab-page="${Tab.community}"] [role="tabpanel"]:not([inert])`);
/**
 * Bound to the chosen panel, because panels that are not chosen can stay in the document, marked
 * inert, with their posts.
 */
const posts = (page: Page) => panel(page).getByTestId('thread_item');
const like = (post: Locator) => post.getByRole('button', { name: '点赞' });

async function openCommunity(page: Page): Promise<void> {
  await atHome(page);
  await openTab(page, Tab.community);
}

/** The one who holds this phone. */
test('a thousand posts: read within a second, no stutter, each tab where it was left', { tag: '@alone' }, async ({
  browser,
  client,
  page,
  service,
}) => {
  await service.post('posts', { count: 1000 });
  await client.openHome(page);
  // What the start still fetches is not the community's.
  await page.waitForLoadState('networkidle');
  expect(await timeUntil(posts(page).first(), () => openCommunity(page))).toBeLessThan(limitHere(1000));

  await tab(page, '推荐').tap();
  await expect(posts(page).first()).toBeVisible();
  // Moves the list 160 pixels in each of 300 frames, 48,000 pixels at most. Waiting for a frame
  // after each step lets the page draw as it would under a finger.
  const scroll = () =>
    posts(page)
      .first()
      .evaluate(async (post) => {
        const view = post.closest<HTMLElement>('[class*="view"]')!;
        for (let frame = 0; frame < 300; frame++) {
          view.scrollTop += 160;
          await new Promise(requestAnimationFrame);
        }
      });
  // Browsers call a task long from 50 milliseconds on, which is where a stutter begins to be felt.
  expect(await longestTask(browser, page, scroll)).toBeLessThan(50);
  // So many posts show that the list went on loading during the scroll.
  expect(await posts(page).count()).toBeGreaterThan(50);

  const place = () =>
    panel(page)
      .locator('[class*="view"]')
      .first()
      .evaluate((view) => view.scrollTop);
  const left = await place();
  // Without this check a list that had not moved would pass the comparison below with zero on both
  // sides.
  expect(left).toBeGreaterThan(10_000);
  await tab(page, '最新').tap();
  await expect(posts(page).first()).toBeVisible();
  await tab(page, '推荐').tap();
  // The place may take a moment to be restored, but then it has to match to the pixel.
  await expect.poll(place).toBe(left);
});

test('a post stands at once as its card knew it, and is gone when the service says so', async ({
  client,
  page,
  service,
}) => {
  // This post exists only in the answer of the rule. Once the service itself is asked for it, it
  // has to say that there is none.
  const list = [{ id: 999_999, hash: 'one', content: '早安', media: [], ext_info: { user_id: 1 } }];
  await service.rule({ path: '/community/list*', code: 1, data: { list } });
  await client.open(page);
  await openCommunity(page);
  // While this answer is held back, only what the card already knew can fill the page.
  await service.rule({ path: '/community/get', delay: 60_000 });
  await panel(page).getByRole('button', { name: '早安' }).tap();
  const post = page.getByTestId('thread_page');
  await expect(post.getByText('早安')).toBeVisible();
  // Just the rule for the single post goes, and the real answer then replaces the text from the
  // card.
  await service.clearRules('/community/get');
  await expect(post.getByText('帖子不存在或已删除')).toBeVisible();
  await expect(post.getByText('早安')).toHaveCount(0);
});

test('a like is the same heart everywhere; a refused one goes back with its reason', async ({
  client,
  page,
  service,
}) => {
  const list = [{ id: 1, hash: 'one', content: '早安', media: ['a'], ext_info: { user_id: 1, like_count: 12 } }];
  await service.rule({ path: '/community/list*', code: 1, data: { list } });
  // The answer carries no number, so the 13 below has to come from the client itself: the 12 of
  // the list plus one.
  await service.rule({ path: '/community/like', code: 1 });
  await client.open(page);
  await openCommunity(page);
  // The heart is searched anew each time it is used, so in the loop it is the first post of
  // whichever tab is chosen.
  const heart = like(posts(page).first());
  await expect(heart).toHaveText('12');
  await heart.tap();
  for (const name of ['推荐', '最新', '热门']) {
    await tab(page, name).tap();
    await expect(heart).toHaveText('13');
    await expect(heart).toHaveAttribute('aria-pressed', 'true');
  }
  await service.rule({ path: '/community/unlike', code: 0, error: '操作太频繁' });
  await heart.tap();
  await expect(page.getByText('取消点赞失败，操作太频繁')).toBeVisible();
  // The refused step must leave neither 12 nor a lost mark behind: the number is again what it was
  // before the tap.
  await expect(heart).toHaveText('13');
});

test('whoever is followed is read under 关注, by nobody else; others than those shown come by chance; three rankings', async ({
  client,
  finger,
  page,
  phone,
  service,
}) => {
  test.slow();
  await client.open(page);
  await openCommunity(page);
  await tab(page, '关注').tap();
  await expect(page.getByText('暂无内容，去关注更多人吧')).toBeVisible();
  await tab(page, '热门').tap();
  const post = posts(page).first();
  // The label is the author's name followed by 的主页. Without that ending the bare name is left, to
  // be found again under 关注.
  const author = (await post.getByRole('button', { name: /的主页$/ }).getAttribute('aria-label'))!.replace(
    '的主页',
    '',
  );
  // The second touch of two quick ones takes nothing back.
  await finger.tapTwice(post.getByRole('button', { name: '+ 关注' }));
  await expect(post.getByRole('button', { name: '已关注' })).toBeVisible();
  await tab(page, '关注').tap();
  await expect(posts(page).first()).toContainText(author);
  await expect(panel(page).getByText('全部关注')).toBeVisible();

  await tab(page, '发现').tap();
  const shown = () => posts(page).evaluateAll((all) => all.map((one) => one.textContent));
  await expect(posts(page).first()).toBeVisible();
  const before = await shown();
  await page.getByRole('button', { name: '换一批' }).tap();
  // Not a single earlier post may be among the new ones. The poll gives the exchange time to
  // finish.
  await expect.poll(async () => (await shown()).some((one) => before.includes(one))).toBe(false);

  await tab(page, '热门').tap();
  for (const name of ['点赞榜', '评论榜', '打赏榜']) {
    await page.getByRole('button', { name }).tap();
    await expect(page.getByRole('heading', { name })).toBeVisible();
    await expect(page.getByText('第 1 名')).toHaveCount(1);
    // The page below may have a button of the same name, so the last one is taken, and the next
    // line waits until the ranking is gone.
    await page.getByRole('button', { name: '返回' }).last().tap();
    await expect(page.getByRole('heading', { name })).toHaveCount(0);
  }

  // Somebody else on the same phone follows nobody.
  const other = device(client.service);
  await other.call('/user/user_info');
  await service.post('account', { guid: other.identity.user_guid, phone: '13900005555' });
  await phone.open('/login', { phone: '13900005555' });
  await enterCode(page);
  await expect(page.getByText('登录成功')).toBeVisible();
  await openCommunity(page);
  // The same first post under 热门 offers the follow button again, so the earlier choice did not
  // stay with the device.
  await expect(posts(page).first().getByRole('button', { name: '+ 关注' })).toBeVisible();
  await tab(page, '关注').tap();
  await expect(page.getByText('暂无内容，去关注更多人吧')).toBeVisible();
});

test('ten pictures open for members of the highest level; others are told so', async ({ client, page, service }) => {
  test.slow();
  // The post is taken from the content by its ten pictures. Only its title and media are used, the
  // rest of the answer is made up here.
  const { title, media } = threads.find((post) => post.media.length === 10)!;
  const list = [{ id: 1, hash: 'ten', title, media, ext_info: { user_id: 1 } }];
  await service.rule({ path: '/community/list_hot', code: 1, data: { list } });
  await client.open(page);
  await openCommunity(page);
  const picture = page.getByRole('button', { name: /图片 9，共 10 张/ });
  // Nine of the ten pictures have a place in the card, and the ninth bears the number of those
  // left over: 10 - 9 = 1.
  await expect(picture).toHaveText('+1');
  await picture.tap();
  await expect(page.getByText('请购买SVIP卡')).toBeVisible();
  await page.getByRole('button', { name: '取消' }).tap();

  await service.changeViewer({ vip_level: 4 });
  // Opened again so that the client learns the new level. The picture is then looked up on the new
  // page.
  await client.open(page);
  await openCommunity(page);
  await picture.tap();
  await expect(page.getByText('9/10')).toBeVisible();
  await expect(page.getByAltText('第 9 张，共 10 张')).toBeVisible();
});

test('a novel is unlocked once for its price, also when the answer is lost; then it is reviewed', async ({
  client,
  finger,
  page,
  phone,
  service,
}) => {
  await client.openHome(page);
  await service.changeViewer({ vip_level: 4 });
  // The second opening lets the client read the level that was set just before.
  await client.openHome(page);
  await phone.open('/community/search', { keyword: '第九行星' });
  await page.getByTestId('found_post').filter({ hasText: '付费' }).first().tap();
  // A change without fields alters nothing and serves to read the current balance.
  const balance = async () => (await service.changeViewer({})).balance;
  const before = await balance();
  // From '付费 12.5 金币' the first word is cut off, and parsing stops at the space after the number,
  // which leaves 12.5.
  const price = Number.parseFloat((await page.getByText(/^付费 [\d.]+ 金币$/).textContent())!.replace('付费 ', ''));
  // The answer is cut off once, so the client does not hear whether the purchase succeeded and has
  // to find out without paying twice.
  await service.rule({ path: '/community/buy', cut: true, times: 1 });
  await finger.tapTwice(page.getByRole('button', { name: '立即付费解锁' }));
  await page.getByRole('button', { name: '确认购买' }).tap();
  await expect(page.getByText('购买成功，已为你展开完整正文')).toBeVisible();
  await expect(page.getByText('免费公开')).toBeVisible();
  // The balance is counted in hundredths of a coin: a price of 12.5 takes 1250. Rounding removes
  // the small error of the multiplication, as 19.99 * 100 falls just short of 1999.
  expect(await balance()).toBe(before - Math.round(price * 100));

  await page.getByRole('button', { name: '写书评' }).tap();
  const field = page.getByTestId('comment_modal_input');
  await field.pressSequentially('写得真好');
  await page.getByRole('region', { name: '写评论' }).locator('img[src*="emoji"]').last().tap();
  await page.getByTestId('comment_modal_send').tap();
  await expect(page.getByText('评论已提交审核')).toBeVisible();
  const [review] = await service.requests('/community/comment_add');
  // The chosen emoji travels as a number in square brackets behind the words, not as a picture.
  expect((review!.params as { content: string }).content).toMatch(/^写得真好\[\d+]$/);
});

test('the order changes while the first answer is still under way; the last words are remembered', async ({
  client,
  page,
  phone,
  service,
}) => {
  await client.openHome(page);
  await phone.open('/community/search');
  const field = page.getByPlaceholder('搜索社区动态');
  // Only the first search is slow, so the one for the new order can be answered before it.
  await service.rule({ path: '/community/search', delay: 1000, times: 1 });
  await field.fill('海');
  await field.press('Enter');
  await tab(page, '最热').tap();
  const likes = () =>
    page.getByTestId('found_post').evaluateAll((all) =>
      all.map(({ lastChild }) => {
        // A card's last part begins with its likes, for instance '1.2万', which becomes 1.2 *
        // 10,000 = 12,000, while '85' stays 85. Without the unit the numbers could not be
        // compared.
        const [, count, unit] = /^([\d.]+)(万?)/.exec(lastChild!.textContent!)!;
        return Number(count) * (unit ? 10_000 : 1);
      }),
    );
  await expect(page.getByTestId('found_post').first()).toBeVisible();
  const [first = 0, ...others] = await likes();
  // Only the two ends of the list are compared, so equal neighbours do no harm.
  expect(first).toBeGreaterThan(others.at(-1)!);
  await page.getByRole('button', { name: '清空' }).tap();
  // Emptying the field must leave it ready for typing, with the last search offered below.
  await expect(field).toBeFocused();
  await expect(
    page.getByRole('region', { name: '历史搜索' }).getByRole('button', { name: '海', exact: true }),
  ).toBeVisible();
});
