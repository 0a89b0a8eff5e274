/*
 * Follows one person through a game, a live room and a chat, and checks that leaving a screen for
 * another loses neither state nor money. The sums build on each other: the transfer into the game,
 * the top-up made from within it and the recall all act on one balance. A new version is announced
 * during the game and must stay unmentioned until the client is opened again at the very end.
 */
import { expect, test } from '../support/client';
import { openTab, Tab } from '../support/home_tab';
import { expectBalance, expectLedger, top } from '../support/purse';

test.setTimeout(240_000);
test.use({ actionTimeout: 20_000 });

test('an evening out: a game survives a top-up, its money comes back, and nothing covers what one is doing', async ({
  client,
  page,
  phone,
  service,
}) => {
  await client.openHome(page);
  await openTab(page, Tab.game);
  await page.getByRole('region', { name: '棋类' }).getByRole('button', { name: '五子连珠' }).tap();
  const prompt = page.getByRole('region', { name: '拾光棋牌室 转入' });
  // These 5 leave the wallet for the game and are what the recall brings back later.
  await prompt.getByRole('textbox', { name: '转入金额' }).fill('5');
  await prompt.getByRole('button', { name: '确认转入' }).tap();
  const playing = page.locator('[data-entry="/game/play"]');
  const game = playing.frameLocator('iframe');
  await expect(game.getByText('你执黑，先连成五子就赢')).toBeVisible();
  // A new version waits for the next start.
  await service.post('release', { version: '9.9.9' });
  // The mark lives only in this loaded document. Had the game been reloaded during the top-up, the
  // mark would be gone when it is looked for afterwards.
  await game.locator('body').evaluate((body) => body.setAttribute('data-mine', ''));
  await page.getByRole('button', { name: '游戏菜单' }).tap();
  await page.getByRole('button', { name: '充值' }).last().tap();
  await page.getByRole('button', { name: /立即支付/ }).tap();
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^NX钱包（/ })
    .tap();
  await page.getByRole('button', { name: '确定充值' }).tap();
  await page.getByText('充值成功！').waitFor();
  await page.getByRole('button', { name: '确定' }).last().tap();
  await phone.back();
  await expect(game.locator('body[data-mine]')).toBeVisible();
  await phone.back();
  await phone.back();
  await expect(playing).toHaveCount(0);
  // The 5.00 are still with the game here: 104.90 now, and 109.90 once they have been recalled.
  await expect(page.getByTestId('game_balance')).toHaveText('104.90');
  await expect(page.getByRole('region', { name: '最近玩过' }).getByRole('button', { name: '五子连珠' })).toBeVisible();
  await phone.open('/my/moneyconvert');
  await page.getByRole('button', { name: '一键回收' }).tap();
  await page.getByRole('button', { name: '确认回收' }).tap();
  await expect(page.getByText('成功回收：¥5.00')).toBeVisible();
  await page.getByRole('button', { name: '确定' }).tap();
  await phone.back();
  // Wallet, ledger and the figure on the home page are checked one by one, since any of them could
  // still show the sum from before the recall.
  await expectBalance(page, phone, '109.90');
  await expectLedger(page, phone, '109.90');
  await expect(page.getByTestId('game_balance')).toHaveText('109.90');

  await openTab(page, Tab.live);
  const rooms = page.locator(`[data-tab-page="${Tab.live}"]`).frameLocator('iframe');
  await rooms.getByRole('button').filter({ hasText: '篝火' }).tap();
  // Inside a room the navigation has to make way. One step back must restore it and also close the
  // room within the frame, which the missing log shows.
  await expect(page.getByRole('navigation')).toHaveCount(0);
  await phone.back();
  await expect(page.getByRole('navigation')).toBeVisible();
  await expect(rooms.getByRole('log')).toHaveCount(0);

  await phone.open('/ai/role_list');
  await page.getByRole('button', { name: '性格：早起' }).tap();
  await page.getByRole('button', { name: '关系：朋友' }).tap();
  await page.getByRole('button', { name: /林晚/ }).tap();
  await page.getByRole('button', { name: '开始和她聊天' }).tap();
  await page.getByRole('button', { name: '开启试用' }).tap();
  await page.getByRole('button', { name: '新建对话' }).tap();
  await page.getByTestId('talk_input').fill('家里只有手冲壶，自己能做吗？');
  await page.getByTestId('talk_input').press('Enter');
  // Leaves straight after sending, so the answer has to arrive while another page lies on top.
  await phone.open('/msg');
  await expect(top(page)).toContainText('欢迎来到云帆');
  // One request exactly: going away and coming back must not ask the question again.
  await expect.poll(async () => (await service.requests('/ai/chat')).length).toBe(1);
  await phone.back();
  await expect(page.getByRole('log')).toContainText('再贴着杯沿慢慢倒。');
  await phone.home();
  // Home is reached again without a new start, so the version released during the game must not be
  // offered yet.
  await expect(page.getByText('发现新版本')).toHaveCount(0);
  await client.open(page);
  await expect(page.getByText('发现新版本')).toBeVisible();
});
