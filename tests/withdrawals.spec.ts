/*
 * Takes money through the client in a browser: out to a card, out as NX coins, into games and
 * back, and into the fields where sums and codes are typed. Before each test the viewer gets
 * 200,000 hundredths, which is ¥2000.00, and a phone number. The steps inside a test build on each
 * other, so the later sums hold only if the earlier steps went as written.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/client';

/**
 * Layers stand in the document in the order in which they were opened, so the last one is what the
 * person sees.
 */
const top = (page: Page) => page.locator('[data-entry]').last();

test.beforeEach(async ({ client, page, service }) => {
  // Each is a long road.
  test.slow();
  await client.openHome(page);
  await service.changeViewer({ add_money: 200_000, phone: '13900002468' });
});

test('money goes out to a card once, and its history says how it stands', async ({ page, phone, service }) => {
  await phone.open('/my/newcashpage');
  await expect(page.getByTestId('withdrawable')).toHaveText('¥2000.00');
  await page.getByRole('button', { name: /添加银行卡/ }).tap();
  await page.getByLabel('银行卡号').fill('6200|0000|0000|1234');
  await page.getByRole('button', { name: '银行名称' }).tap();
  await page.getByRole('button', { name: '云帆银行' }).tap();
  await page.getByLabel('持卡人姓名').fill('江小北');
  await page.getByRole('button', { name: '保存' }).tap();
  await expect(page.getByText('**** **** **** 1234')).toBeVisible();

  const send = page.getByRole('button', { name: '确认提现' }).first();
  const amount = page.getByLabel('提现金额').first();
  await amount.fill('349');
  await expect(page.getByText('单次申请提现金额不得少于350元')).toBeVisible();
  await expect(send).toBeDisabled();
  // The fraction is dropped and 350 is sent. Of that, 5 percent or ¥17.50 is kept back, which
  // leaves ¥332.50.
  await amount.fill('350.5');
  await send.tap();
  await expect(amount).toHaveValue('350');
  await expect(page.getByText('预计到账 ¥332.50')).toBeVisible();

  // The money leaves, and the answer is lost.
  await service.rule({ path: '/user/withdrawal2', cut: true, times: 1 });
  await send.dblclick();
  await expect(top(page)).toContainText('提现发起成功');
  // Counts the double click and the lost answer together: a second tap that got through, or a
  // blind repeat after the cut, would make it two.
  expect(await service.requests('/user/withdrawal2')).toHaveLength(1);
  await page.getByRole('button', { name: '查看提现记录' }).last().tap();
  await expect(top(page)).toContainText('待审核');
  await service.changeViewer({ refuse_withdrawal: '持卡人姓名与开户信息不一致' });
  await phone.open('/my/cash_list');
  await expect(top(page)).toContainText('已拒绝');
  await expect(top(page)).toContainText('持卡人姓名与开户信息不一致');

  await phone.open('/my/newcashpage');
  // The refused ¥350 is back in the sum. The page is open twice by now, hence the last one.
  await expect(page.getByTestId('withdrawable').last()).toHaveText('¥2000.00');
  await top(page).getByRole('tab', { name: 'NX币提现' }).tap();
  await top(page).getByRole('button', { name: '最大金额' }).tap();
  // Only the phone's clock is moved here, to 02:01 at +08:00, before the hours begin; for the
  // withdrawal that succeeds the service's clock follows too.
  await phone.now(Date.parse('2027-01-05T02:01:00+08:00'));
  await top(page).getByRole('button', { name: '确认提现' }).last().tap();
  await expect(page.getByText('今日10:00后可提现').first()).toBeVisible();
  const open = Date.parse('2027-01-05T10:00:00+08:00');
  await Promise.all([phone.now(open), service.post('clock', { now: open })]);
  await top(page).getByRole('button', { name: '确认提现' }).last().tap();
  await expect(top(page)).toContainText('预计10分钟内到您的NX钱包中');
});

test('money moves into games and back, and its history ends', async ({ page, phone, service }) => {
  await phone.open('/my/moneyconvert');
  const move = async (platform: string, sum: string) => {
    await page.getByRole('radio', { name: platform }).tap();
    await page.getByRole('button', { name: '转入游戏' }).tap();
    await top(page).getByLabel('转入金额').fill(sum);
    await top(page).getByRole('button', { name: '确认转入' }).tap();
    await expect(top(page)).toContainText(`转入 ¥${sum} 到游戏账户中`);
    await top(page).getByRole('button', { name: '关闭' }).last().tap();
  };
  await move('云帆小游戏', '50.00');
  await move('拾光棋牌室', '10.25');
  await expect(page.getByTestId('balance')).toHaveText('¥1949.65');
  // One of the two platforms refuses, so its ¥10.25 stays there while the other's ¥50.00 comes
  // home: 1949.65 becomes 1999.65.
  await service.post('games', { failing: { SG: '平台维护中' } });
  await page.getByRole('button', { name: '一键回收' }).tap();
  await page.getByRole('button', { name: '确认回收' }).tap();
  await expect(page.getByText('成功回收：¥50.00')).toContainText('拾光棋牌室：平台维护中');
  await page.getByRole('button', { name: '确定' }).tap();
  await expect(page.getByTestId('balance')).toHaveText('¥1999.65');

  await service.changeViewer({ transfers: 45 });
  await phone.open('/my/convert_order');
  await expect(top(page)).toContainText(/（已加载）共 \d+ 条记录/);
  await service.rule({ path: '/income/income_order_list', delay: 300 });
  const end = top(page).getByText('暂无更多数据');
  // Each round scrolls to the last status line, which brings the next rows, and gives them 500 ms
  // against a delay of 300. The rounds go on until the end is seen.
  await expect(async () => {
    await top(page).getByRole('status').last().scrollIntoViewIfNeeded();
    await expect(end).toBeVisible({ timeout: 500 });
  }).toPass();
  // The 45 transfers just made up, two into games and one back: 48.
  await expect(top(page)).toContainText('共 48 条记录');
});

test('an edit in the middle of a number stays there, and a touch begins a sum anew', async ({ page, phone }) => {
  await phone.open('/my/newcashpage');
  const amount = page.getByLabel('提现金额').first();
  await expect(amount).toHaveValue('2000');
  await amount.tap();
  // The touch selects all four digits of 2000, so the next key replaces the sum instead of adding
  // to it.
  await expect
    .poll(() => amount.evaluate((field: HTMLInputElement) => field.selectionEnd! - field.selectionStart!))
    .toBe(4);
  await page.keyboard.type('350');
  await expect(amount).toHaveValue('350');
  await page.keyboard.press('ArrowLeft');
  // The caret stands at 35|0. The x is refused and the 1 goes in there, giving 3510; a caret
  // thrown to the end would give 3501.
  await page.keyboard.type('x1');
  await expect(amount).toHaveValue('3510');

  await phone.open('/my/redeem');
  const code = page.getByRole('textbox', { name: '兑换码' });
  await code.fill('YUFAN');
  await code.press('ArrowLeft');
  await code.press('ArrowLeft');
  // From YUF|AN the blank is dropped and the N lands before the A.
  await page.keyboard.type(' N');
  await expect(code).toHaveValue('YUFNAN');
});
