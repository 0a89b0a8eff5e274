/*
 * Follows an account through the client's pages: kept over a restart, signed in by code or
 * password, bound to a phone, and pushed out by another device. The page at `/relogin` serves as
 * the witness of who is signed in, so most tests end there and read its card. Rules on the service
 * delay or refuse single answers, which brings about orders of events that would otherwise be left
 * to chance.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import type { PhoneHand } from './support/client';
import { homeTab, openTab, Tab } from './support/home_tab';
import { expect, test } from './support/short_videos';
import { enterCode, signInElsewhere } from './support/sign_in';

/**
 * The spaced and the masked forms expected below are written out by hand from this number, so they
 * have to change with it.
 */
const number = '13900002468';

/** The card of the account in use, on the page where accounts are changed. */
const account = (page: Page) => page.getByText('当前账号').locator('..');

/**
 * Waits for the message of success, so that a caller who opens another page next does not cut the
 * sign-in short.
 */
async function signIn(page: Page, phone: PhoneHand): Promise<void> {
  await phone.open('/login', { phone: number });
  await enterCode(page);
  await expect(page.getByText('登录成功')).toBeVisible();
}

test('a device keeps its account through a restart of everything', async ({ client, page, phone }) => {
  await client.stopService();
  await client.startService('--remember');
  await client.openHome(page);
  await phone.open('/relogin');
  const name = (await account(page).locator('strong').textContent())!;
  expect(name).toMatch(/^云友\d+$/);
  // The service writes its state some time after the account is made. Stopping it before the name
  // is in the file could lose the account; a file that does not exist yet reads as empty and is
  // polled again.
  await expect.poll(() => readFile(join(client.data, 'service/world.json'), 'utf8').catch(() => '')).toContain(name);

  // Both are down before either starts, so neither can hand the account back to the other from
  // memory.
  await Promise.all([client.stopService(), client.stopHost()]);
  await Promise.all([client.startService('--remember'), client.startHost()]);
  await client.openHome(page);
  await phone.open('/relogin');
  await expect(account(page)).toContainText(name);
});

test.describe('in the home shell', () => {
  test.beforeEach(async ({ client, page }) => {
    await client.openHome(page);
  });

  test('signs in with a phone number and a code', async ({ page, phone, service, finger }) => {
    const sent = async () => (await service.requests('/user/verify_code')).length;
    await phone.open('/login');
    const field = page.getByLabel('手机号');
    const send = page.getByRole('button', { name: '获取验证码' });
    // Too short a number is refused on the page; the count of one request further down shows that
    // it was never sent.
    await field.fill('1290000');
    await send.tap();
    await expect(page.getByRole('alert')).toHaveText('请输入正确的手机号');
    // The country code and the dashes are dropped, and the digits are grouped anew by 3, 4 and 4.
    await field.fill('+86 139-0000-2468');
    await expect(field).toHaveValue('139 0000 2468');
    // The delay keeps the first request under way while the second tap lands, which is when a
    // doubled request would slip out.
    await service.rule({ path: '/user/verify_code', delay: 200, times: 1 });
    await finger.tapTwice(send);

    const code = page.getByLabel('验证码', { exact: true });
    await code.fill('1111');
    await expect(page.getByRole('alert')).toHaveText('验证码错误');
    await expect(page.getByText(/^\d+ 秒后可重新获取$/)).toBeVisible();
    await page.getByRole('button', { name: '返回' }).tap();
    await expect(code).toHaveCount(0);
    // Going back and asking again for the same number while the countdown runs leads to the code
    // page without a new request, hence still one.
    await send.tap();
    await expect(page.getByText(/^\d+ 秒后可重新获取$/)).toBeVisible();
    expect(await sent()).toBe(1);
    // Moves the phone's clock past the countdown instead of waiting for it.
    await phone.now(Date.now() + 61_000);
    await page.getByRole('button', { name: '重新获取验证码' }).tap();
    await expect.poll(sent).toBe(2);

    // The whole text message is put in, as if pasted; its four digits are picked out and checked
    // without another tap.
    await code.fill('【云帆】验证码 2468，请勿告诉他人');
    await expect(page.getByText('登录成功')).toBeVisible();
    await expect(page.getByTestId('home')).toBeVisible();
    await phone.open('/relogin');
    await expect(account(page)).toContainText('139****2468');
  });

  test('whoever leaves while the code is being checked stays who they are', async ({ page, phone, service }) => {
    await phone.open('/login', { phone: number });
    await page.getByRole('button', { name: '获取验证码' }).tap();
    // Holds the answer to the sign-in, so that the person can leave before it comes.
    await service.rule({ path: '/user/login', delay: 60_000, times: 1 });
    await page.getByLabel('验证码', { exact: true }).fill('2468');
    await expect(page.getByText('正在登录...')).toBeVisible();
    await page.getByRole('button', { name: '返回' }).tap();
    await expect(page.getByText('可直接用电脑键盘输入')).toBeHidden();
    await service.rule({ path: '/user/verify_code', delay: 60_000, times: 1 });
    await page.getByLabel('手机号').fill('13900001357');
    await page.getByRole('button', { name: '获取验证码' }).tap();
    // Two requests mean that the one for the second number is out and held; before that, letting
    // go of the first answer would not test the overlap.
    await expect.poll(() => service.requests('/user/verify_code')).toHaveLength(2);
    // The answer for the first number comes before the one for the second.
    await service.clearRules('/user/login');
    await service.clearRules();
    // The late answer has neither signed anybody in nor kept the second number from its code page.
    await expect(page.getByText('+86 139 0000 1357')).toBeVisible();
    await phone.open('/relogin');
    await expect(account(page)).toContainText('未绑定手机号');
  });

  test('sets a new password and signs in with it', async ({ page, phone }) => {
    // Makes sure that the number has an account before a password is tried on it.
    await signIn(page, phone);
    await phone.open('/login_password', { phone: number });
    const password = page.getByLabel('请输入密码');
    await password.fill('guess-it');
    await page.getByRole('button', { name: '登录', exact: true }).tap();
    await expect(page.getByRole('alert')).toHaveText('手机号或密码错误');

    await page.getByRole('button', { name: '忘记密码？' }).tap();
    await page.getByRole('button', { name: '获取验证码' }).tap();
    await page.getByLabel('请输入验证码').fill('2468');
    await page.getByLabel('新密码，6 到 20 位').fill('sail-away');
    await page.getByLabel('再次输入新密码').fill('sail-home');
    const reset = page.getByRole('button', { name: '重置密码' });
    await reset.tap();
    await expect(page.getByRole('alert')).toHaveText('两次输入的密码不一致');
    await page.getByLabel('再次输入新密码').fill('sail-away');
    await reset.tap();
    // The button is gone once the reset has succeeded, which leaves the password page to be filled
    // in again.
    await expect(reset).toHaveCount(0);

    await password.fill('sail-away');
    await expect(password).toHaveAttribute('type', 'password');
    await page.getByRole('button', { name: '显示密码' }).tap();
    await expect(password).toHaveAttribute('type', 'text');
    // Enter sends the form, and it does so while the password is shown as plain text.
    await password.press('Enter');
    await expect(page.getByText('登录成功')).toBeVisible();
    await expect(page.getByTestId('home')).toBeVisible();
  });

  test('binds a phone to the account of the device', async ({ page, phone }) => {
    await phone.open('/relogin');
    await expect(account(page)).toContainText('未绑定手机号');
    // Read before the binding: the same name afterwards shows that the account got a number and
    // was not exchanged for another.
    const name = (await account(page).locator('strong').textContent())!;
    await phone.open('/my/bindphone');
    await enterCode(page, number);
    await expect(page.getByText('手机号绑定成功')).toBeVisible();
    await expect(account(page)).toContainText('139****2468');
    await expect(account(page)).toContainText(name);
  });

  test('whoever was signed out from elsewhere and signs in again goes on writing', async ({ client, page, phone }) => {
    await signIn(page, phone);
    await phone.open('/thread_edit');
    const words = page.getByRole('textbox', { name: '分享你的想法...' });
    await words.fill('写到一半');
    await page.getByText('选择要发布的板块').tap();
    await page.getByRole('dialog').getByRole('button').nth(1).tap();
    // Ends the session here without the page knowing; the attempt to publish is what brings up the
    // reminder.
    await signInElsewhere(client, number);
    await page.getByRole('button', { name: '发布', exact: true }).last().tap();
    await page.getByRole('button', { name: '手机号登录', exact: true }).tap();
    await enterCode(page, number);
    await expect(page.getByRole('heading', { name: '设备登录提醒' })).toHaveCount(0);
    // The sign-in was laid over the editor, so what had been written must still be there.
    await expect(words).toHaveText('写到一半');
    await expect(page.getByText('发布动态')).toBeVisible();
  });

  test('goes on when another device has signed in', async ({ client, page, phone, service }) => {
    await signIn(page, phone);
    await signInElsewhere(client, number);

    // The home may have heard of it before, and lie under the dialog.
    await homeTab(page, Tab.profile).dispatchEvent('click');
    const dialog = page.getByRole('heading', { name: '设备登录提醒' });
    await expect(dialog).toBeVisible();
    // Going back must not close the reminder, neither from the dialog itself nor, below, from the
    // sign-in page that it opened.
    await phone.back();
    await page.getByRole('button', { name: '手机号登录', exact: true }).tap();
    await phone.back();
    await expect(dialog).toBeVisible();
    // The number has taken the device's own account along.
    await page.getByRole('button', { name: '使用本机账号' }).tap();
    await expect(page.getByText('本机账号已在其他设备登录')).toBeVisible();
    await page.getByRole('button', { name: '新建账号' }).tap();
    await expect(page.getByText('已切换到本机账号')).toBeVisible();
    // The new account has to clear away every dialog, including one that the home may have opened
    // by itself.
    await expect(page.getByRole('dialog')).toHaveCount(0);
    await phone.open('/relogin');
    await expect(account(page)).toContainText('未绑定手机号');

    // The way with a password goes through the one with a code.
    await service.rule({ path: '/user/user_info', code: -6, times: 1 });
    // The tab asks who is there as soon as it is seen.
    await phone.back();
    await openTab(page, Tab.profile);
    await page.getByRole('button', { name: '手机号登录', exact: true }).tap();
    await page.getByRole('button', { name: '密码登录' }).tap();
    // The page for the code must be replaced, not left underneath, or it would turn up again after
    // the sign-in with a password.
    await expect(page.getByRole('heading', { name: '登录云帆' })).toHaveCount(0);
    await page.getByLabel('手机号').fill('13800000001');
    await page.getByLabel('请输入密码').fill('yunfan123');
    await page.getByRole('button', { name: '登录', exact: true }).tap();
    await expect(page.getByText('登录成功')).toBeVisible();
    await expect(page.getByRole('dialog')).toHaveCount(0);
    await phone.open('/relogin');
    // The account now has a number, unlike the new one made above, so the password did change who
    // is signed in.
    await expect(account(page)).not.toContainText('未绑定手机号');
  });
});

test('a visitor likes a video, signs in and is back at it; the video is liked', async ({
  client,
  feed,
  page,
  phone,
  service,
}) => {
  // Given without `times`, unlike the other rules, and not lifted in this test: the client gets no
  // account of its own at the start, so the person is a visitor.
  await service.rule({ path: '/user/user_info', code: -1, error: '服务器繁忙' });
  await client.open(page);
  await feed.open();
  await phone.open('/setting');
  await expect(page.getByText('未登录')).toBeVisible();
  await expect(page.getByRole('button', { name: /用户ID/ })).toHaveCount(0);
  await phone.back();
  // Nobody knows what an account holds that could not be reached.
  await phone.open('/my/recharge');
  await expect(page.getByTestId('balance')).toHaveText('¥--');
  await phone.back();
  // Moves on from the first video, so that a feed which starts over after the sign-in would show
  // another title.
  const title = await feed.swipe();
  // The tap leads to the sign-in instead of the service; the like is handed over as the callback
  // and is repeated afterwards.
  await feed.button('点赞').tap();
  await enterCode(page, number);
  await expect(page.getByRole('heading', { name: '登录云帆' })).toHaveCount(0);
  expect(await feed.title()).toBe(title);
  await expect(feed.button('点赞')).toHaveAttribute('aria-pressed', 'true');
  await feed.plays();
  // Exactly one: the tap before the sign-in sent nothing, and the repeated one was not sent twice.
  expect(await service.requests('/like/add')).toHaveLength(1);
  await phone.open('/relogin');
  await expect(account(page)).toContainText('139****2468');
});
