/*
 * Tests how money enters the wallet and leaves it again: top-ups through several ways of paying,
 * refused and cancelled orders, a film, a plan and a redeemed code. `payThrough` starts each
 * payment on the page that is on top, and `service.payments` then plays the payment house by
 * letting the newest order arrive or be cancelled. The phone's clock is moved by hand through
 * `later`, which the tests share and each one starts at zero.
 */
import type { Page } from '@playwright/test';
import { longVideos } from '../service/content';
import type { PhoneHand } from './support/client';
import { expect, test } from './support/client';
import type { ServiceDoor } from './support/service_door';

/** The page that is on top. */
const top = (page: Page) => page.locator('[data-entry]').last();
const back = (page: Page) => top(page).getByRole('button', { name: '返回' }).tap();

/** The page of the payment house, inside the client. */
const payPage = (page: Page) => page.frameLocator('iframe[src*="/pay/"]');

/** Orders keep a minute between them. */
let later = 0;
const passMinute = (phone: PhoneHand) => {
  // The sum grows because `phone.now` takes an absolute time: after two calls the phone is 122
  // seconds ahead. Setting 61 seconds afresh would leave the second order less than a minute after
  // the first.
  later += 61_000;
  return phone.now(Date.now() + later);
};

async function payThrough(page: Page, way: string): Promise<void> {
  // The button has one label on the top-up page and another on the plan page, so both are
  // accepted. The way is then chosen in the dialog that the tap opens.
  await top(page)
    .getByRole('button', { name: /立即支付|开通/ })
    .tap();
  await page.getByRole('dialog').getByRole('button', { name: way }).tap();
}

const newestOrder = async (service: ServiceDoor) => (await service.payments({})).newest;

test.beforeEach(async ({ client, page }) => {
  // Each is a long road.
  test.slow();
  // The variable belongs to the module and would otherwise carry the minutes of one test into the
  // next.
  later = 0;
  await client.openHome(page);
});

test('money comes in every way that is offered, and is there at once', async ({ page, phone, service }) => {
  await phone.open('/my/recharge');
  const balance = page.getByTestId('balance');
  await expect(balance).toHaveText('¥9.90');

  await payThrough(page, '微信');
  await payPage(page).getByRole('button', { name: '确认支付' }).tap();
  await expect(payPage(page).getByText('可以关闭本页')).toBeVisible();
  await back(page);
  await expect(top(page)).toContainText('您已成功支付：¥100元');
  await page.getByRole('button', { name: '我知道了' }).tap();
  await expect(balance).toHaveText('¥109.90');

  // No minute has passed since the first order, so this one has to be turned down with a notice.
  await payThrough(page, '优先通道');
  await expect(page.getByText('1分钟内只能创建一个订单，请稍后再试！')).toBeVisible();
  await page.getByRole('button', { name: '确定', exact: true }).tap();

  await passMinute(phone);
  await payThrough(page, '支付宝');
  await expect(page.getByText('支付确认中')).toBeVisible();
  // While the status cannot be asked, the client has to say that it will go on confirming. The
  // order arrives only after the rule is gone, so the success below comes from a question asked
  // after the failure.
  await service.rule({ path: '/order/status', status: 503 });
  await expect(page.getByText('恢复后会继续确认')).toBeVisible();
  await service.clearRules();
  // The newest order is read at this point because it exists only once the client waits for its
  // confirmation.
  await service.payments({ arrived: await newestOrder(service) });
  await expect(top(page)).toContainText('您已成功支付：¥100元');
  await page.getByRole('button', { name: '我知道了' }).tap();
  await expect(balance).toHaveText('¥209.90');
});

test('the NX wallet pays at once, and a bank transfer has ten minutes wherever the person is', async ({
  page,
  phone,
  service,
}) => {
  await phone.open('/my/recharge');
  await payThrough(page, 'NX钱包（余额：200元）');
  await page.getByRole('button', { name: '确定充值' }).tap();
  await expect(page.getByText('充值成功！')).toBeVisible();
  await page.getByRole('button', { name: '确定', exact: true }).tap();
  // The starting ¥9.90 and the ¥100 of the top-up.
  await expect(page.getByTestId('balance')).toHaveText('¥109.90');

  await passMinute(phone);
  // A question that is refused says nothing about the order.
  await service.rule({ path: '/order/status', code: -2, error: '操作过于频繁', times: 1 });
  await payThrough(page, '银联');
  // Either the full ten minutes or the first seconds after them, depending on how fast the page
  // was looked at.
  await expect(page.getByRole('timer')).toHaveText(/10分钟|9分钟\d+秒/);
  await phone.lifecycle('paused');
  // The 301 seconds pass while the client is paused. Of 600 seconds at most 299 are left, so the
  // timer has to show 4 minutes and some seconds; one that only counted its own ticks would still
  // show 9.
  later += 301_000;
  await phone.now(Date.now() + later);
  await phone.lifecycle('resumed');
  await expect(page.getByRole('timer')).toHaveText(/4分钟\d+秒/);
  await service.payments({ arrived: await newestOrder(service) });
  await expect(top(page)).toContainText('您已成功支付：¥100元');
  await page.getByRole('button', { name: '查看订单' }).tap();
  await expect(top(page)).toContainText('¥200.00');
});

test('an order that nobody takes costs nothing and says why', async ({ client, page, phone, service }) => {
  await phone.open('/my/recharge');
  await service.payments({ refusing: [1, 2] });
  await payThrough(page, '微信');
  await expect(page.getByText('订单创建失败：通道维护中，请更换支付方式')).toBeVisible();
  await expect(page.getByText('"微信"支付暂时无法使用，您可以选择银联转账方式进行付款！')).toBeVisible();
  await page.getByRole('button', { name: '确定', exact: true }).tap();
  // A single tap leads to two attempts to create the order, and the failure is told after both
  // were refused.
  expect(await service.requests('/order/create')).toHaveLength(2);

  // No minute is passed here: orders that were refused do not hold back the next one.
  await payThrough(page, '优先通道');
  await payPage(page).getByRole('button', { name: '取消支付' }).tap();
  await expect(payPage(page).getByText('已取消支付')).toBeVisible();
  await back(page);
  await expect(page.getByText('订单已取消')).toBeVisible();
  await expect(page.getByTestId('balance')).toHaveText('¥9.90');

  // The same in the browser outside.
  await passMinute(phone);
  await payThrough(page, '支付宝');
  await expect(page.getByText('支付确认中')).toBeVisible();
  await service.payments({ cancelled: await newestOrder(service) });
  await expect(page.getByText('订单已取消')).toBeVisible();
  await expect(page.getByText('支付确认中')).toHaveCount(0);

  // The client closes while the payment is on its way.
  await passMinute(phone);
  await payThrough(page, '支付宝');
  await expect(page.getByText('支付确认中')).toBeVisible();
  // Leaving for an empty page ends the client, so the order arrives with nobody asking for it. The
  // balance of ¥109.90 afterwards can only come from what the service kept.
  await page.goto('about:blank');
  await service.payments({ arrived: await newestOrder(service) });
  await client.openHome(page);
  await phone.open('/my/recharge');
  await expect(page.getByTestId('balance')).toHaveText('¥109.90');
});

test('whoever lacks the money for a film fetches it, comes back and buys', async ({ page, phone, service }) => {
  // Amounts are counted in hundredths: 990 takes away exactly the ¥9.90 that the viewer starts
  // with.
  await service.changeViewer({ add_money: -990 });
  await phone.open('/my/recharge');
  await expect(page.getByTestId('balance')).toHaveText('¥0.00');
  await back(page);
  const paid = longVideos.find(({ price }) => price > 0)!;
  await phone.open('/longvideo_player', { video_hash: paid.hash });
  await page.getByRole('button', { name: '立即购买' }).tap();
  await page.getByRole('button', { name: '去充值' }).tap();
  await payThrough(page, 'NX钱包（余额：200元）');
  await page.getByRole('button', { name: '确定充值' }).tap();
  await page.getByRole('button', { name: '确定', exact: true }).tap();
  await expect(page.getByTestId('balance')).toHaveText('¥100.00');
  // Going back leads to the film again, where the purchase waits to be confirmed without being
  // started anew.
  await back(page);
  await page.getByRole('button', { name: '确认支付' }).tap();
  await expect(page.getByText('购买成功')).toBeVisible();
});

test('a plan is paid once, and makes a member of whoever bought it', async ({ page, phone, service }) => {
  await phone.open('/my/vip');
  await expect(page.getByRole('button', { name: /¥399/ })).toBeVisible();
  // Scrolling to another plan changes what the button sells, here from ¥399 to ¥199.
  await page.getByRole('heading', { name: '年卡', exact: true }).scrollIntoViewIfNeeded();
  await expect(page.getByRole('button', { name: /¥199/ })).toBeVisible();
  // ¥9.90 does not cover ¥199, so paying from the balance has to offer a top-up instead.
  await payThrough(page, '账户余额支付');
  await page.getByRole('button', { name: '去充值' }).tap();
  await payThrough(page, 'NX钱包（余额：200元）');
  await page.getByRole('button', { name: '确定充值' }).tap();
  await page.getByRole('button', { name: '确定', exact: true }).tap();
  await back(page);

  await page.getByRole('heading', { name: '月卡' }).scrollIntoViewIfNeeded();
  await expect(page.getByRole('button', { name: /¥38/ })).toBeVisible();
  await payThrough(page, '账户余额支付');
  await expect(page.getByText('当前账户余额：109.90元')).toBeVisible();
  // The money moves, and the answer is lost.
  await service.rule({ path: '/order/open_vip', cut: true, times: 1 });
  // Two clicks and a lost answer, but only one request may reach the service: a second one could
  // charge the plan again.
  await page.getByRole('button', { name: '确定支付' }).dblclick();
  await expect(top(page)).toContainText('您已成功使用账户余额支付：¥38元');
  expect(await service.requests('/order/open_vip')).toHaveLength(1);
  await page.getByRole('button', { name: '关闭' }).last().tap();

  await phone.open('/my/redeem');
  // The spaces around the code are meant: it has to be accepted with them.
  await page.getByRole('textbox', { name: '兑换码' }).fill(' hello-cloud ');
  await page.getByRole('button', { name: '立即兑换' }).tap();
  await expect(top(page)).toContainText('恭喜您成功兑换：30天VIP权限');
  await page.getByRole('button', { name: '关闭' }).last().tap();
  await phone.open('/my/vipcard');
  // 6 days for the first top-up, 30 for the plan, 30 for the code.
  await expect(top(page)).toContainText(/剩余 6[56] 天/);
});

test('of twelve plans the one in front is sold, also when some are taken away', async ({
  client,
  page,
  phone,
  service,
}) => {
  // The price follows from the position alone, the name also from the length of the list. Of
  // twelve, position 5 costs 10,500, shown as ¥105, and is called 7天卡; of three, position 2 costs
  // ¥102.
  const plans = (count: number) => ({
    path: '/price_plan/list',
    data: {
      list: Array.from({ length: count }, (_, at) => ({
        id: at + 1,
        name: `${count - at}天卡`,
        price: 10_000 + at * 100,
        days: count - at,
      })),
    },
  });
  await service.rule(plans(12));
  await client.openHome(page);
  await phone.open('/my/vip');
  const cards = page.locator('[data-entry="/my/vip"]').getByRole('article');
  const dock = page.getByRole('contentinfo').or(page.locator('footer')).last();
  for (const at of [5, 10, 11]) {
    // Scrolls at once, without an animation during which other cards would pass the front.
    await cards.nth(at).evaluate((card) => card.scrollIntoView({ behavior: 'instant', inline: 'start' }));
    await expect(dock).toContainText(`¥${100 + at}`);
    await expect(dock).toContainText(`${12 - at}天卡`);
  }
  await phone.home();
  await expect(cards).toHaveCount(0);

  // The new answer is held back for 1500 ms, so the page first shows the twelve plans it already
  // knew. The last of them has to be in front before the list shrinks.
  await service.rule({ ...plans(3), hold: 1500 });
  await phone.open('/my/vip');
  await cards.nth(11).evaluate((card) => card.scrollIntoView({ behavior: 'instant', inline: 'start' }));
  await expect(dock).toContainText('¥111');
  await expect(cards).toHaveCount(3);
  // Position 11 no longer exists, so the dock has to sell the last plan that is left, position 2
  // for ¥102.
  await expect(dock).toContainText('¥102');
});
