/*
 * Drives the client in a browser against a test service and checks that pages already open follow
 * what is changed on a page above them: sums, lists, a film's lock, a total, a scroll position.
 * The home page is opened before each test; phone then opens pages over it, while service sets the
 * viewer's state, delays answers and tells which requests came. A page stays in the document while
 * others lie over it, so top(page) means the current one and a locator on page itself also reaches
 * those beneath.
 */
import type { Page } from '@playwright/test';
import { longVideos } from '../service/content';
import { device } from '../service/testing/caller';
import { expect, test } from './support/client';
import { top } from './support/purse';
import { signIn } from './support/sign_in';

const back = (page: Page) => top(page).getByRole('button', { name: '返回' }).tap();
/** All answers take so long; what somebody sees meanwhile has to be true as well. */
const slow = { path: '/*', delay: 1500 };

test.beforeEach(async ({ client, page }) => {
  test.slow();
  await client.openHome(page);
});

test('money that has moved is in every sum and every list beneath', async ({ page, phone, service }) => {
  await service.changeViewer({ add_money: 200_000, phone: '13900002468' });
  await phone.open('/my/nxpayrecordlistpage');
  await expect(page.getByText('您还没有发起过NX币提现申请')).toBeVisible();
  await page.getByRole('button', { name: '去提现' }).tap();
  await top(page).getByRole('tab', { name: 'NX币提现' }).tap();
  await top(page).getByRole('button', { name: '最大金额' }).tap();
  // NX withdrawals open at 10:00, so 11:00 at +08:00 is within the hours. The phone and the
  // service each have a clock, and both are moved before the tap so that they agree.
  const open = Date.parse('2027-01-05T11:00:00+08:00');
  await Promise.all([phone.now(open), service.post('clock', { now: open })]);
  await top(page).getByRole('button', { name: '确认提现' }).last().tap();
  await expect(top(page)).toContainText('预计10分钟内到您的NX钱包中');
  await service.rule(slow);
  await top(page).getByRole('button', { name: '关闭' }).last().tap();
  await expect(top(page)).toContainText('处理中');
  // Looked for in the whole page and not just on top, so a record list beneath that still claims
  // to be empty fails the test.
  await expect(page.getByText('您还没有发起过NX币提现申请')).toHaveCount(0);
  await service.clearRules();
  await back(page);

  await service.changeViewer({ add_money: 20_000 });
  await phone.open('/my/moneyconvert');
  await expect(top(page)).toContainText('可转出¥0.00');
  await page.getByRole('button', { name: '转入游戏' }).tap();
  await top(page).getByLabel('转入金额').fill('50');
  await top(page).getByRole('button', { name: '确认转入' }).tap();
  await expect(top(page)).toContainText('转入 ¥50.00 到游戏账户中');
  // At least three balance requests have to be out before answers are slowed; otherwise a refresh
  // that belongs to the transfer could fall under the delay.
  await expect.poll(async () => (await service.requests('/game/game_balance')).length).toBeGreaterThan(2);
  await service.rule(slow);
  await top(page).getByRole('button', { name: '关闭' }).last().tap();
  // One second is less than the delay of 1.5, so a sum that is fetched only after the closing
  // would come too late. ¥0.00 and the ¥50.00 moved in make ¥50.00.
  await expect(top(page).getByText('可转出')).toHaveText('可转出¥50.00', { timeout: 1000 });
});

test('whoever becomes a member from a page beneath the film goes on watching it', async ({ page, phone, service }) => {
  await service.changeViewer({ add_money: 100_000 });
  const free = longVideos.filter(({ price }) => !price).slice(0, 5);
  for (const { hash } of free) {
    await phone.open('/longvideo_player', { video_hash: hash });
    // isVisible in the next line does not wait, so either outcome, the film or the offer, has to
    // be there first.
    await expect(top(page).locator('video').or(top(page).getByText('开通VIP 畅享精彩')).first()).toBeVisible();
    if (await top(page).getByText('开通VIP 畅享精彩').isVisible()) break;
    await phone.back();
  }
  // Fails if all five films could be played, because the loop then ends with the last player
  // closed.
  await expect(top(page)).toContainText('今日免费观看次数已用完');
  await phone.open('/my/vip');
  await top(page).getByRole('button', { name: /开通/ }).last().tap();
  await page.getByRole('dialog').getByRole('button', { name: '账户余额支付' }).tap();
  await service.rule(slow);
  await page.getByRole('button', { name: '确定' }).last().tap();
  await expect(top(page)).toContainText('支付成功');
  await top(page).getByRole('button', { name: '关闭' }).last().tap();
  // The player was opened before the payment and is not opened again: it has to swap the offer for
  // the film by itself, while answers are slow.
  await expect(top(page).locator('video').first()).toBeVisible();
  await expect(page.getByText('今日免费观看次数已用完')).toHaveCount(0);
});

test('a page to which somebody returns asks for nothing, unless something has changed', async ({
  page,
  phone,
  service,
}) => {
  await signIn(page, phone, 'author');
  const lists = [
    ['/my/favorite', '/favorites/list'],
    ['/my/works', '/video/my'],
    ['/user/follow', '/user/follow'],
    ['/my/income', '/income/income_order_list'],
  ] as const;
  for (const [route, path] of lists) {
    await phone.open(route);
    const here = top(page);
    // The entry's own name keeps the locator on this layer; top(page) would mean the settings as
    // soon as they are opened.
    const entry = await here.getAttribute('data-entry');
    const list = page.locator(`[data-entry="${entry}"] [data-list]`).first();
    await expect(list.getByText(/暂无更多数据|用力加载中/).first()).toBeAttached();
    // Not so far that more rows are asked for.
    await list.evaluate((element) => element.scrollTo(0, 100));
    // Read back instead of taken as 100, because a list that can scroll by only 40 stops at 40.
    const place = await list.evaluate((element) => element.scrollTop);
    await phone.open('/setting');
    const settings = page.getByRole('heading', { name: '设置' });
    await expect(settings).toBeVisible();
    // Cleared once the settings are seen, so that what is counted below comes from the return and
    // not from the opening of either page.
    await service.clearRequests();
    await back(page);
    await expect(settings).toHaveCount(0);
    expect(await list.evaluate((element) => element.scrollTop)).toBe(place);
    expect(await service.requests(path), route).toEqual([]);
  }
});

test('what comes above the rows that somebody reads does not move them', async ({ client, page, phone, service }) => {
  // The device of the page's own first request is used again, so the favourites added outside the
  // browser belong to the viewer whose list is opened.
  const [first] = await service.requests('/user/user_info');
  const sameAccount = device(client.service, first!.device as Record<string, string>);
  // The first film is kept back to be added later from its player; 18 of the others fill the list,
  // one after the other so that their order is fixed.
  const [added, ...known] = longVideos;
  for (const { hash } of known.slice(0, 18)) await sameAccount.call('/favorites/add', { hash });
  await phone.open('/my/favorite');
  const list = page.locator('[data-entry="/my/favorite"]');
  await expect(list.getByText(known[17]!.title)).toBeVisible();
  await list
    .locator('[data-list]')
    .first()
    .evaluate((element) => element.scrollTo(0, 1500));
  // Names the row under a fixed point of the screen. That row is then followed by its name, since
  // its index changes when another row comes in above.
  const inSight = () =>
    page.evaluate(() => document.elementFromPoint(200, 500)?.closest<HTMLElement>('[data-row]')?.dataset.row);
  await expect.poll(inSight).toBeDefined();
  const read = list.locator(`[data-row="${await inSight()}"]`);
  const place = async () => Math.round((await read.boundingBox())!.y);
  const before = await place();
  await phone.open('/longvideo_player', { video_hash: added!.hash });
  // The answer comes when the list has long been seen again.
  await service.rule({ path: '/favorites/add', delay: 1500 });
  await top(page).getByRole('button', { name: /^收藏/ }).tap();
  await phone.back();
  // Attached is enough: the new row stands above the part that is in sight, and the row being read
  // must keep its height on the screen.
  await expect(list.getByText(added!.title)).toBeAttached();
  expect(await place()).toBe(before);
});

test('somebody who is no longer followed is gone from the list and from its total', async ({
  page,
  phone,
  service,
}) => {
  await signIn(page, phone, 'author');
  await phone.open('/user/follow');
  const first = top(page).getByRole('article').first().getByRole('button').first();
  const name = (await first.getAttribute('aria-label'))!;
  const total = Number(/关注总数(\d+)/.exec((await top(page).textContent())!)![1]);
  await service.clearRequests();
  await first.tap();
  await top(page).getByRole('button', { name: '已关注' }).first().tap();
  // Without exact, "关注" would also match "已关注", and the test would go on before the follow is
  // taken back.
  await expect(top(page).getByRole('button', { name: '关注', exact: true }).first()).toBeVisible();
  await service.rule(slow);
  await back(page);
  await expect(top(page)).toContainText(`关注总数${total - 1}`);
  await expect(top(page).getByRole('button', { name, exact: true })).toHaveCount(0);
  // The list is asked for once after the change, neither left stale nor loaded twice.
  expect(await service.requests('/user/follow')).toHaveLength(1);
});

test('whoever follows several people at once sees their films next, however slow the line', async ({
  finger,
  page,
  service,
}) => {
  await page.getByRole('tab', { name: '关注' }).first().tap();
  const all = page.getByRole('button', { name: '一键关注' });
  await expect(all).toBeVisible();
  await service.rule({ path: '/follow/add', delay: 1500 });
  await service.rule({ path: '/user/follow', delay: 1500 });
  await finger.tapTwice(all, 900);
  await expect(all).toHaveCount(0);
  await expect(page.getByText('我的关注')).toBeVisible();
  await expect(page.getByTestId('list_player').first()).toBeVisible();
  // One request for each person, although the button was tapped twice while the first answers were
  // still out.
  expect(await service.requests('/follow/add')).toHaveLength(6);
});
