/*
 * Walks through the profile tab and the pages behind it: wallet and messages, avatar and name
 * review, identity cards, and settings. Every test starts from the home screen; page and phone act
 * as the user, while service alters the account or delays and fails replies. A device made with
 * device() calls the same service directly as another client. Several checks change something
 * while another page covers the tab, go back, and expect the tab to have caught up.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { toBuffer } from 'qrcode';
import { device } from '../service/testing/caller';
import { LOGINS } from '../service/world/seeds/seed_logins';
import { expect, test } from './support/client';
import { openTab, Tab } from './support/home_tab';
import { readSavedCode } from './support/qr';
import { signIn } from './support/sign_in';

const name = (page: Page) => page.getByTestId('profile_name');

/**
 * The content travels as base64 text, in the same shape that scan below hands to phone.pick.
 */
const picture = async (path: string) => ({
  name: 'picture.jpg',
  type: 'image/jpeg',
  data: (await readFile(path)).toString('base64'),
});

// Each is a long road with a start of its own.
test.slow();

test.beforeEach(async ({ client, page }) => {
  await client.openHome(page);
});

test('the tab 我的 follows what happens elsewhere; messages go by kind and can be cleared', async ({
  client,
  finger,
  page,
  phone,
  service,
}) => {
  await signIn(page, phone, 'author');
  await openTab(page, Tab.profile);
  const balance = page.getByTestId('wallet_balance');
  await expect(balance).toHaveText(/^¥\d+\.\d\d$/);
  // The leading ¥ is cut off so that the rest can be reckoned with.
  const before = Number((await balance.textContent())!.slice(1));
  const messages = page.getByRole('button', { name: /^消息/ });
  await expect(messages).toHaveAccessibleName('消息，5条未读');

  // The settings cover the tab while money and a follower arrive, so the new figures must come
  // from the return to it.
  await page.getByRole('button', { name: '设置' }).tap();
  // The amount is in hundredths: 1234 shows up as 12.34 on the balance.
  await service.post('account', { phone_of: LOGINS.author, add_money: 1234 });
  const fan = device(client.service);
  // The button holds label and number together; dropping every non-digit leaves the user id.
  const id = Number(
    await page
      .getByRole('button', { name: /用户ID/ })
      .textContent()
      .then((text) => text!.replace(/\D/g, '')),
  );
  await fan.call('/follow/add', { user_id: id });
  await phone.back();
  // toFixed removes the tail that adding floating point numbers can leave and keeps two decimals,
  // as the tab shows them.
  await expect(balance).toHaveText(`¥${(before + 12.34).toFixed(2)}`);
  await expect(messages).toHaveAccessibleName('消息，6条未读');

  await messages.tap();
  await expect(page.getByText('未读消息')).toBeVisible();
  await expect(page.getByRole('heading', { name: '关注了你' })).toBeVisible();
  // Dragging upwards scrolls past the unread messages to the divider above the read ones.
  await finger.drag([200, 700], [200, 300], 14, () => expect(page.getByText('以下是已读消息')).toBeVisible());
  await page.getByRole('button', { name: '夜航船评论了你的动态' }).first().tap();
  // Being in the viewport is stricter than being visible: the message must lead to the third floor
  // itself, not just to the post containing it.
  await expect(page.getByText('3楼', { exact: true })).toBeInViewport();
  await phone.back();
  await page.getByRole('button', { name: '全部消息' }).tap();
  await page.getByRole('listitem').getByRole('button', { name: '点赞' }).tap();
  await expect(page.getByText('赞了你的视频').first()).toBeVisible();
  await expect(page.getByText('关注了你')).toHaveCount(0);

  // The next list request is held for 1.5 seconds, so switching the kind and clearing can overtake
  // its reply; a late reply must not bring messages back. Later requests run at normal speed.
  await service.rule({ path: '/message/list', delay: 1500, times: 1 });
  await page.getByRole('button', { name: '点赞', exact: true }).tap();
  await page.getByRole('listitem').getByRole('button', { name: '系统通知' }).tap();
  await page.getByRole('button', { name: '清空' }).tap();
  await page.getByRole('dialog').getByRole('button', { name: '清空' }).tap();
  await expect(page.getByText('暂无消息')).toBeVisible();
  await phone.back();
  // The name is compared whole, so no unread count may be left, although the clearing was done
  // with 系统通知 chosen.
  await expect(messages).toHaveAccessibleName('消息');
  await messages.tap();
  await expect(page.getByText('暂无消息').last()).toBeVisible();
});

test('a new avatar and a new name wait for their review, through a restart too', async ({
  client,
  page,
  phone,
  service,
}) => {
  // Before signing in, tapping the avatar brings up a notice instead of the picker. Two steps back
  // are needed, for the notice and for the page.
  await phone.open('/profile');
  await page.getByRole('button', { name: '点击更换头像' }).tap();
  await expect(page.getByText('尊享权益提示')).toBeVisible();
  await phone.back();
  await phone.back();

  await signIn(page, phone, 'author');
  await phone.open('/profile');
  await page.getByRole('button', { name: '点击更换头像' }).tap();
  // Picking nothing stands for a cancelled picker; the choice must still be on offer for the
  // second try. The answer is set before the tap, so it is ready when the picker asks.
  await phone.pick(null);
  await page.getByRole('button', { name: '从手机相册选择' }).tap();
  await phone.pick(await picture('service/media/covers/aurora.webp'));
  await page.getByRole('button', { name: '从手机相册选择' }).tap();
  // The delay keeps the upload message on screen long enough to be seen.
  await service.rule({ path: '/user/update_avatar', delay: 300, times: 1 });
  await page.getByRole('button', { name: '完成' }).tap();
  await expect(page.getByText('头像上传中...')).toBeVisible();
  await expect(page.getByText('头像已提交审核')).toBeVisible();
  await expect(page.getByText('头像审核中')).toBeVisible();

  await page.getByRole('button', { name: /用户名/ }).tap();
  await page.getByRole('textbox', { name: '用户名' }).fill('  远洋来信  ');
  await page.getByRole('button', { name: '提交' }).tap();
  await expect(page.getByText('用户名已提交审核')).toBeVisible();

  // Opening the client again drops what the page held in memory, so the new name and both review
  // marks, for avatar and name, must be restored.
  await client.open(page);
  await openTab(page, Tab.profile);
  await expect(name(page)).toHaveText('远洋来信');
  await expect(page.getByText('审核中')).toHaveCount(2);
  await service.post('account', { phone_of: LOGINS.author, review: 'approved' });
  // Leaving for the settings and coming back lets the tab learn of the approval.
  await page.getByRole('button', { name: '设置' }).tap();
  await phone.back();
  await expect(page.getByText('审核中')).toHaveCount(0);
  await expect(name(page)).toHaveText('远洋来信');
});

test('a saved identity card signs a second device in; an outdated one changes nothing', async ({
  client,
  page,
  phone,
}) => {
  await openTab(page, Tab.profile);
  // Kept from before any card is scanned, to tell later whether the account has changed.
  const own = (await name(page).textContent())!;
  await phone.open('/my/userguid');
  await page.getByRole('button', { name: '保存到相册' }).tap();
  await expect(page.getByText('身份卡已保存到相册')).toBeVisible();
  // The card's text has three parts split by '|'; the first is a fixed prefix. Reading waits for
  // the saved message above, as the picture must exist by then.
  const [, guid, signature] = (await readSavedCode(client.data))!.split('|');
  await phone.back();

  const scan = async (text: string) => {
    // With the camera refused for good, the code has to come from the album, where the test can
    // supply a picture.
    await phone.permission('camera', 'permanently_denied');
    await phone.open('/my/scan');
    const data = (await toBuffer(text)).toString('base64');
    await phone.pick({ name: 'card.png', type: 'image/png', data });
    await page.getByRole('button', { name: '从相册选择二维码' }).last().tap();
  };
  // A code that is no card is refused right away, without a login dialog.
  await scan('https://example.com');
  await expect(page.getByText('身份卡失效，请使用手机号登录重新获取身份卡')).toBeVisible();
  await phone.back();

  const other = device(client.service);
  const person = (await other.call('/user/user_info')).data.user;
  // Prefix and guid are right but the signature is not, so the card gets as far as the dialog and
  // fails on login. The first account must remain.
  await scan(`YFN_QR_LOGIN_V1|${person.guid}|outdated`);
  await page.getByRole('dialog').getByRole('button', { name: '登录' }).tap();
  await expect(page.getByText('身份卡二维码已失效，请重新扫码')).toBeVisible();
  await phone.back();
  await expect(name(page)).toHaveText(own);

  const card = (await other.call('/user/identity_card')).data.qr_login_signature;
  await scan(`YFN_QR_LOGIN_V1|${person.guid}|${card}`);
  await page.getByRole('dialog').getByRole('button', { name: '登录' }).tap();
  await expect(page.getByText('身份卡登录成功')).toBeVisible();
  // The account is checked after a restart, so the new login has to outlast the page that made it.
  await client.open(page);
  await openTab(page, Tab.profile);
  await expect(name(page)).toHaveText(person.username);

  // What was saved at first still leads to the first account.
  const second = device(client.service, { user_guid: guid!, qr_login_signature: signature! });
  expect((await second.call('/user/user_info', { newlogin: true })).data.user.username).toBe(own);
});

test('the theme stays, the cache is emptied, and a failed check is no good news', async ({
  client,
  page,
  phone,
  service,
}) => {
  await phone.open('/setting');
  await page.getByRole('button', { name: /主题模式/ }).tap();
  await page.getByRole('button', { name: '深色模式' }).tap();
  await expect(page.locator('html')).toHaveAttribute('data-theme', 'dark');
  const size = page.getByTestId('cache_size');
  await expect(size).toHaveText(/^[\d.]+(B|KB|MB)$/);
  await page.getByRole('button', { name: /清理缓存/ }).tap();
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap();
  await expect(page.getByText('缓存已清理')).toBeVisible();

  // No times is given, unlike the rules above, so the failure lasts until clearRules; after that
  // the same button must succeed.
  await service.rule({ path: '/config', status: 500 });
  await page.getByRole('button', { name: /检查更新/ }).tap();
  await expect(page.getByText('检查更新失败，请稍后重试')).toBeVisible();
  await service.clearRules();
  await page.getByRole('button', { name: /检查更新/ }).tap();
  await expect(page.getByText('当前已是最新版本')).toBeVisible();

  // The theme must survive both the emptied cache and a fresh start.
  await client.openHome(page);
  await expect(page.locator('html')).toHaveAttribute('data-theme', 'dark');
});
