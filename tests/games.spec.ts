/*
 * Walks through the game tab, its promotions, the live page and the games themselves. Pages are
 * found by their data-entry mark, so a check can tell the page in front from one that stays
 * beneath it. Games and live rooms run in frames, and the tests reach into these to act as the
 * embedded page would: opening windows, making up keys or calling the client. Rules set on the
 * service make single requests fail or lose their answers, and have to be in place before the tap
 * that sends the request.
 */
import type { Page } from '@playwright/test';
import { GAMES } from '../service/world/works/games';
import { atHome, expect, test } from './support/client';
import { homeTab, openTab, Tab } from './support/home_tab';

/**
 * Narrows a search to one page, because pages beneath the front one stay in the document and can
 * hold buttons of the same name.
 */
const home = (page: Page) => page.locator('[data-entry="/index"]');
const playing = (page: Page) => page.locator('[data-entry="/game/play"]');

test('a game is played with money from the wallet, left by two quick backs and found again', async ({
  client,
  page,
  phone,
  service,
}) => {
  test.slow();
  await client.openHome(page);
  await openTab(page, Tab.game);
  const balance = page.getByTestId('game_balance');
  const card = home(page).getByRole('region', { name: '棋类' }).getByRole('button', { name: '五子连珠' });
  await expect(card).toBeVisible();

  // Two taps open one prompt, and a step back from it starts nothing.
  const prompt = page.getByRole('region', { name: '拾光棋牌室 转入' });
  await card.dblclick();
  await expect(prompt).toHaveCount(1);
  await phone.back();
  await expect(prompt).toHaveCount(0);
  await expect(playing(page)).toHaveCount(0);

  // The answer is lost after the money has moved: it moves once. The game is closed, and says where the money is.
  await service.rule({ path: '/game/balance_transfer_to_game', cut: true, times: 1 });
  await card.tap();
  await prompt.getByRole('textbox', { name: '转入金额' }).fill('99999');
  await expect(prompt.getByText('输入金额不能超过当前余额')).toBeVisible();
  await expect(prompt.getByRole('button', { name: '确认转入' })).toBeDisabled();
  // 1.15 has no exact binary form: 1.15 * 100 gives 114.99999999999999, and cutting that to whole
  // cents would move 1.14.
  await prompt.getByRole('textbox', { name: '转入金额' }).fill('1.15');
  // Two things go wrong after one tap: the transfer loses its answer, and then the address of the
  // game is refused. The message must still say that the money has arrived with the game.
  await service.rule({ path: '/game/enter_url', code: -1, error: '游戏维护中，请稍后再来', times: 1 });
  await prompt.getByRole('button', { name: '确认转入' }).tap();
  await expect(page.getByText('游戏维护中，请稍后再来。转入的余额还在游戏账户里')).toBeVisible();
  await card.tap();
  await prompt.getByRole('button', { name: '稍后再说' }).tap();
  await expect(playing(page)).toBeVisible();
  // One transfer in all: the lost answer brought no second one, and entering again with the prompt
  // declined moved nothing.
  expect(await service.requests('/game/balance_transfer_to_game')).toHaveLength(1);
  const game = playing(page).frameLocator('iframe');
  await expect(playing(page).getByRole('status', { name: '五子连珠 加载中' })).toHaveCount(0);
  await expect(game.getByText('五子连珠').first()).toBeVisible();

  // A window that the game opens is as wide as the phone.
  await game.locator('body').evaluate(() => void window.open('about:blank'));
  const opened = page.locator('[data-entry="game_window"] iframe');
  await expect.poll(async () => (await opened.boundingBox())?.width).toBe(393);
  await phone.back();
  await expect(opened).toHaveCount(0);

  // The menu leads out of the game and back into it as it was.
  await game.locator('body').evaluate((body) => body.setAttribute('data-mine', ''));
  await page.getByRole('button', { name: '游戏菜单' }).tap();
  await page.getByRole('button', { name: '充值' }).last().tap();
  await expect(page.locator('[data-entry="/my/recharge"]')).toBeVisible();
  await phone.back();
  await expect(page.locator('[data-entry="/my/recharge"]')).toHaveCount(0);
  await expect(game.locator('body[data-mine]')).toBeVisible();

  // A page that makes up keys closes itself at most.
  await phone.back();
  await expect(page.getByText('再按一次退出游戏')).toBeVisible();
  // One more step back would be enough to leave, and the game sends eight at once. The surplus
  // must not reach the pages beneath, so the balance of the game tab is looked for afterwards.
  await game.locator('body').evaluate(() => {
    for (let time = 0; time < 8; time++) dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  });
  await expect(playing(page)).toHaveCount(0);
  await expect(balance).toHaveText('8.75');

  // After a reload the game must still be listed among those played last, so the list can't live
  // in the page's memory alone.
  await page.reload();
  await atHome(page);
  await openTab(page, Tab.game);
  await home(page).getByRole('region', { name: '最近玩过' }).getByRole('button', { name: '五子连珠' }).tap();
  await prompt.getByText('今日不再提醒').tap();
  await prompt.getByRole('button', { name: '稍后再说' }).tap();
  await expect(playing(page)).toBeVisible();
});

test('promotions lead where they say, and the lottery says that it is a sample', async ({ client, page, phone }) => {
  test.slow();
  await client.openHome(page);
  await openTab(page, Tab.game);
  await home(page).getByRole('button', { name: '更多活动' }).tap();
  await page.locator('[data-entry="/game/activities"]').getByRole('button', { name: '中秋抽奖' }).tap();
  const detail = page.locator('[data-entry="/lottery"]');
  // The name is matched from end to end, with the word for a sample as its last part, so the page
  // can't drop that label unnoticed.
  await expect(detail.getByRole('heading', { name: /^第1234期\s*示例$/ })).toBeVisible();
  await phone.back();

  await phone.open('/my/lottery');
  const records = page.locator('[data-entry="/my/lottery"]');
  await expect(records.getByRole('heading', { name: /^购买记录\s*示例$/ })).toBeVisible();
  // This button lies on a card that leads elsewhere when tapped, but its own tap must leave the
  // viewer on the records.
  await records.getByRole('button', { name: '追加' }).first().tap();
  await expect(records).toBeVisible();
  // The whole card leads on, also where its bar lies.
  const reached = records.getByText(/^\d+%$/).first();
  // Taps a point on the screen instead of an element. A tap through the locator would insist that
  // the bar itself receives it, while here whatever lies on top at that point has to lead on.
  const bar = (await reached.boundingBox())!;
  await page.touchscreen.tap(bar.x + bar.width / 2, bar.y + bar.height / 2);
  await expect(detail.getByRole('heading', { name: /^第1234期\s*示例$/ })).toBeVisible();
  await detail.getByRole('button', { name: /支付/ }).tap();
  await expect(page.getByText('这是示例页面，不会扣款')).toBeVisible();
  await detail
    .getByRole('button', { name: /参与了/ })
    .first()
    .tap();
  const numbers = page.locator('[data-entry="lottery_numbers"]');
  // The list is checked in full, so numbers that are cut off or loaded in part would fail here.
  await expect(numbers.getByRole('listitem')).toHaveCount(50);
  await numbers.getByRole('button', { name: '关闭' }).tap();
  await expect(numbers).toHaveCount(0);
  await detail.getByRole('tab', { name: '中奖晒单' }).tap();
  await detail.getByRole('button', { name: '图片 6' }).first().tap();
  await expect(page.getByRole('region', { name: '图片' }).getByText('6/6')).toBeVisible();
  await phone.home();
  // Each round starts from the home page, which is why the step home stands before the loop and
  // again at the end of each round.
  for (const name of ['中奖晒单', '新手指南']) {
    await home(page).getByRole('button', { name: '更多活动' }).tap();
    await page.locator('[data-entry="/game/activities"]').getByRole('button', { name }).tap();
    await expect(page.getByRole('heading', { name: new RegExp(`^${name}\\s*示例$`) })).toBeVisible();
    await phone.home();
  }
});

test('the live page hides the bar and gives it back when it fails', async ({ client, page, phone, service }) => {
  test.slow();
  await client.openHome(page);
  const live = page.locator(`[data-tab-page="${Tab.live}"]`);
  const rooms = live.frameLocator('iframe');
  // Calls the client the way the live page does, through the Android object in the frame's window.
  // The function runs inside the frame and can't see variables from here, so the action and its
  // data are handed over as arguments, the data as JSON text.
  const tellClient = (action: string, data: object = {}) =>
    rooms.locator('body').evaluate(
      (_, event) => {
        const { Android } = window as unknown as { Android: { onEvent: (...event: string[]) => void } };
        Android.onEvent(...event);
      },
      [action, JSON.stringify(data)],
    );
  await openTab(page, Tab.live);
  await rooms.getByRole('button').filter({ hasText: '篝火' }).tap();
  await expect(homeTab(page, Tab.game)).toHaveCount(0);

  // It no longer answers: the client asks it, loads it again and brings the bar back.
  await service.rule({ path: '/live.html', status: 500 });
  await rooms.locator('body').evaluate(() => {
    document.title = '';
  });
  await expect(live.getByText('加载失败')).toBeVisible();
  await expect(homeTab(page, Tab.game)).toBeVisible();
  // The rule would fail the retry as well if it were still in force.
  await service.clearRules();
  await live.getByRole('button', { name: '重试' }).tap();
  await expect(rooms.getByText('演示直播间')).toBeVisible();

  // A room that ends beneath another page gives the bar back, and one that is left for another tab keeps it there.
  await rooms.getByRole('button').filter({ hasText: '篝火' }).tap();
  await rooms.getByRole('button', { name: '充值' }).tap();
  await expect(page.locator('[data-entry="/my/recharge"]')).toBeVisible();
  // Ends the room from within the frame while the recharge page lies on top. The bar can only be
  // checked after the step back.
  await rooms.locator('body').evaluate(() => history.back());
  await expect(rooms.getByRole('button', { name: '离开直播间' })).toHaveCount(0);
  await phone.back();
  await expect(homeTab(page, Tab.game)).toBeVisible();
  await rooms.getByRole('button').filter({ hasText: '篝火' }).tap();
  await expect(homeTab(page, Tab.game)).toHaveCount(0);
  // Leaves for the game tab with the room still open. On return the button for leaving the room
  // must be there, which shows that the room was kept.
  await tellClient('adClick', { url: '/game' });
  await expect(homeTab(page, Tab.game)).toHaveAttribute('aria-current', 'page');
  await openTab(page, Tab.live);
  await rooms.getByRole('button', { name: '离开直播间' }).tap();

  // What it asks for while nobody sees it opens nothing.
  await openTab(page, Tab.game);
  // The request comes while the game tab is in front. The check follows the return to the live
  // tab, so a recharge page that was merely put off until then would be noticed too.
  await tellClient('jumpToRecharge');
  await openTab(page, Tab.live);
  await expect(rooms.getByText('演示直播间')).toBeVisible();
  await expect(page.locator('[data-entry="/my/recharge"]')).toHaveCount(0);
});

test('every game fits a phone that stands or lies', async ({ client, page }) => {
  for (const [width, height] of [
    [393, 852],
    [852, 393],
    [667, 320],
  ] as const) {
    // The size is set before the page loads, so each game lays itself out for it from the start.
    await page.setViewportSize({ width, height });
    for (const { code } of GAMES) {
      await page.goto(`${client.service}/games/${code}`);
      // The field, the head and the last part of the page must each be in sight. The ratio of 0.99
      // forgives fractions of a pixel lost to rounding.
      for (const part of ['.field > *', '.head', 'main > :last-child'])
        await expect(page.locator(part), `${code} ${part} at ${width}`).toBeInViewport({ ratio: 0.99 });
    }
  }
});
