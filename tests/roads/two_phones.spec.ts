/*
 * Runs two clients side by side, each with its own data and browser context, and checks what
 * passes between them and what must not. In the first test an identity card saved on one phone
 * signs the other in, while searches stay with their account. In the second an invitation brings a
 * friend whose actions have to reach the inviter, each with the right count. The helpers wait for
 * a settled page before they read or leave it, since accounts change under pages that are still
 * closing.
 */
import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { atHome, expect, type PhoneHand, phoneOf, test } from '../support/client';
import { openTab, Tab } from '../support/home_tab';
import { expectBalance, top } from '../support/purse';
import { signIn } from '../support/sign_in';
import { writePost } from '../support/write_post';

test.setTimeout(240_000);
test.use({ actionTimeout: 20_000 });

/**
 * Waits until exactly one home is left; with two of them the tab of the account before could be
 * tapped.
 */
async function openProfile(page: Page): Promise<void> {
  // The home of the account before may still be leaving.
  await expect(page.getByTestId('home')).toHaveCount(1);
  await openTab(page, Tab.profile);
}

/**
 * Several profiles can be in the document at once, so this takes the last one that is visible.
 */
const name = (page: Page) => page.getByTestId('profile_name').filter({ visible: true }).last();

/**
 * Leaves only after a result is shown, so the search has really been made before anyone looks for
 * it in the list.
 */
async function search(phone: PhoneHand, page: Page, keyword: string): Promise<void> {
  await phone.open('/search', { keyword });
  await expect(top(page).getByRole('article').first()).toBeVisible();
  await phone.back();
}

/**
 * The heading is awaited first. Without it, a count of 0 would also hold on a page that has not
 * been drawn yet.
 */
async function expectSearched(phone: PhoneHand, page: Page, keyword: string, times: 0 | 1): Promise<void> {
  await phone.open('/search');
  await expect(top(page).getByText('猜你想搜')).toBeVisible();
  await expect(top(page).getByText(keyword, { exact: true })).toHaveCount(times);
  await phone.back();
}

test('two phones and two accounts: a card moves its person, and nobody finds what is the other one’s', async ({
  client,
  context,
  browser,
  page,
  phone,
}) => {
  await client.openHome(page);
  await openProfile(page);
  // Kept to recognise this account after the phone has changed to the other one and back.
  const own = (await name(page).textContent())!;
  await search(phone, page, '帐篷');
  await phone.open('/setting');
  await page.getByRole('button', { name: /主题模式/ }).tap();
  await page.getByRole('button', { name: '深色模式' }).tap();
  await phone.back();
  // Shares its context, and so its storage, with the first page. Only one of the two may be
  // active: going on in one makes the other offer the button.
  const tab = await context.newPage();
  await client.open(tab);
  await openProfile(tab);
  await expect(name(tab)).toHaveText(own);
  await page.getByRole('button', { name: '在这里继续' }).tap();
  await expect(tab.getByRole('button', { name: '在这里继续' })).toBeVisible();

  const second = await client.another();
  const secondPage = await (await browser.newContext({ hasTouch: true })).newPage();
  const secondPhone = phoneOf(secondPage);
  await second.openHome(secondPage);
  await signIn(secondPage, secondPhone, 'author');
  await openProfile(secondPage);
  const author = (await name(secondPage).textContent())!;
  await search(secondPhone, secondPage, '小笼包');
  // Granted beforehand, so that saving the card is not held up by a question.
  await secondPhone.permission('storage', 'granted');
  await secondPhone.open('/my/userguid');
  await secondPage.getByRole('button', { name: '保存到相册' }).tap();
  await expect(secondPage.getByText('身份卡已保存到相册')).toBeVisible();
  await secondPhone.back();
  const gallery = join(second.data, 'gallery');
  // The card is the first file in the gallery of the second client's own data folder; it is read
  // as base64 because pick takes its data in that form.
  const card = await readFile(join(gallery, (await readdir(gallery))[0]!), 'base64');

  // With the camera refused for good, the picture from the album is the way left to read the card.
  await phone.permission('camera', 'permanently_denied');
  await phone.open('/my/scan');
  await phone.pick({ name: 'card.png', type: 'image/png', data: card });
  await page.getByRole('button', { name: '从相册选择二维码' }).last().tap();
  await page.getByRole('dialog').getByRole('button', { name: '登录' }).tap();
  await openProfile(page);
  await expect(name(page)).toHaveText(author);
  // The other tab was idle during the change of account. Once it takes over, it has to show the
  // new person and not the one it knew.
  await tab.getByRole('button', { name: '在这里继续' }).tap();
  await openProfile(tab);
  await expect(name(tab)).toHaveText(author);
  await page.getByRole('button', { name: '在这里继续' }).tap();
  await atHome(page);
  // This search belongs to the account before and must not appear under the new one.
  await expectSearched(phone, page, '帐篷', 0);
  // Unlike the searches, the theme stays through the change of account.
  await expect(page.locator('html')).toHaveAttribute('data-theme', 'dark');

  // The client hears of it as soon as somebody comes back to it.
  await secondPhone.lifecycle('paused');
  await secondPhone.lifecycle('resumed');
  await secondPage.getByRole('button', { name: '使用本机账号' }).tap();
  await expect(secondPage.getByRole('dialog')).toHaveCount(0);
  await openProfile(secondPage);
  await expect(name(secondPage)).not.toHaveText(author);
  // This search was made as the author, so it may not turn up under the phone's own account.
  await expectSearched(secondPhone, secondPage, '小笼包', 0);

  // Each finds again what is theirs.
  await phone.open('/relogin');
  await top(page)
    .getByRole('button', { name: /本机账号/ })
    .tap();
  await expect(page.getByText('已切换到本机账号')).toBeVisible();
  await openProfile(page);
  await expect(name(page)).toHaveText(own);
  // The search was hidden, not deleted: back in its own account it is listed once.
  await expectSearched(phone, page, '帐篷', 1);
  // Opened afresh, the client must still be in the account just chosen.
  await client.open(page);
  await openProfile(page);
  await expect(name(page)).toHaveText(own);
  await secondPage.context().close();
  await second.close();
});

test('an invited friend reads, likes, comments and tips: each notices the other once, with the same figures', async ({
  client,
  context,
  browser,
  page,
  phone,
  service,
}) => {
  await client.openHome(page);
  // Changes nothing; it is called for the guid it answers, which later names this account when the
  // friend is the viewer.
  const { guid } = await service.changeViewer({});
  // The page reads the clipboard itself further down, which the browser allows only with this
  // permission.
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await phone.open('/my/publicity');
  await page.getByRole('button', { name: '复制推广链接' }).tap();
  await expect(page.getByText('已复制').first()).toBeVisible();
  const [link] = /http\S+/.exec(await page.evaluate(() => navigator.clipboard.readText()))!;
  const invitation = await context.newPage();
  await invitation.goto(link);
  const command = await invitation.getByText('npm start').textContent();
  // The page behind the link has to repeat the whole link in the command, in quotes so that a
  // shell leaves its special characters alone.
  expect(command).toBe(`npm start -- --invite "${link}"`);
  await invitation.close();
  await phone.home();

  // The friend's client is started with the agent taken from the link, and this is what ties it to
  // the inviter.
  const second = await client.another('--agent', new URL(link).searchParams.get('agent')!);
  const friendPage = await (await browser.newContext({ hasTouch: true })).newPage();
  const friend = phoneOf(friendPage);
  await second.openHome(friendPage);
  // Only members may comment.
  await service.changeViewer({ vip_level: 4 });
  await second.open(friendPage);

  await writePost(page, phone);
  // Names the inviter by guid, because the change just before was meant for the friend.
  await service.post('account', { guid, review: 'approved' });
  await phone.home();

  await openTab(friendPage, Tab.community);
  await friendPage.getByRole('tab', { name: '最新' }).tap();
  await friendPage.getByRole('button', { name: '江边的风', exact: true }).tap({ position: { x: 100, y: 75 } });
  const post = top(friendPage);
  await post.getByRole('button', { name: /关注/ }).first().tap();
  // Whoever changes their mind is heard of once, too.
  for (const likes of [1, 0, 1]) {
    // The three taps end with the post liked, so one like and one message about it must remain.
    await post.getByTestId('thread_fixed_like').tap();
    await expect(post.getByText(`点赞 ${likes}`)).toBeVisible();
    // Sooner it would be the second tap of a double one.
    await new Promise((later) => setTimeout(later, 350));
  }
  await post.getByTestId('thread_fixed_comment_input').tap();
  await friendPage.getByTestId('comment_modal_input').fill('纸船是你折的吗？');
  await friendPage.getByTestId('comment_modal_send').tap();
  await expect(friendPage.getByText('评论已提交审核')).toBeVisible();
  await post.getByTestId('thread_fixed_gift').tap();
  await friendPage.getByPlaceholder(/^留言会显示在评论区/).fill('买张新纸');
  await friendPage.getByRole('button', { name: '打赏 ¥6.66' }).tap();
  await expect(post.getByText('全部评论 (2)')).toBeVisible();
  await expect(post.getByText('买张新纸')).toHaveCount(1);
  await expect(post.getByText('打赏了 ¥6.66')).toHaveCount(1);
  // ¥9.90 less the tip of 6.66 leaves 3.24.
  await expectBalance(friendPage, friend, '3.24');

  await openProfile(page);
  // Seven messages: invitation, approval, follow, like, two about comments and the tip. The quoted
  // comment in the table below is the text of one of them and adds none.
  await page.getByRole('button', { name: '消息，7条未读' }).tap();
  const messages = top(page);
  for (const [text, times] of Object.entries({
    接受了你的邀请: 1,
    '《江边的风》已通过审核': 1,
    关注了你: 1,
    赞了你的动态: 1,
    评论了你的动态: 2,
    '纸船是你折的吗？': 1,
    '打赏了你 ¥6.66：买张新纸': 1,
  }))
    await expect(messages.getByText(text), text).toHaveCount(times);
  await messages
    .getByRole('button', { name: /评论了你的动态$/ })
    .first()
    .tap();
  await expect(top(page).getByText('全部评论 (2)')).toBeVisible();
  await expect(top(page).getByText('买张新纸')).toBeVisible();
  await phone.home();
  // The same 6.66 on the other side: 9.90 + 6.66 = 16.56.
  await expectBalance(page, phone, '16.56');
  for (const figure of ['获赞', '粉丝']) await expect(page.getByRole('button', { name: `1 ${figure}` })).toBeVisible();
  await phone.open('/my/agent/data');
  // Accepts the figure before or after its label, as the order in the text depends on the layout.
  await expect(top(page)).toContainText(/直推人数\s*1|1\s*直推人数/);
  await friendPage.context().close();
  await second.close();
});
