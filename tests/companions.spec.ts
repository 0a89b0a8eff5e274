/*
 * Plays long conversations with the AI companions, from the choice of a role to the removal of a
 * talk, along with the trial, the month card and a role made by the user. Every test starts from
 * the home page. Rules that work only once break a single answer, and the same test then goes on
 * to show that the user can continue. Constants such as the last answer or a role's card are
 * looked up afresh at each use, so they follow the page as it changes.
 */
import { readFile } from 'node:fs/promises';
import type { Locator } from '@playwright/test';
import { root } from '../tools/setup.mjs';
import { expect, test } from './support/client';
import { limitHere, timeUntil } from './support/machine';
import { settled } from './support/page_check';
import { top } from './support/purse';

// Whole conversations
test.slow();

test.beforeEach(async ({ client, page }) => {
  // Done before each test, so that the routes opened below always have the home page beneath them.
  await client.openHome(page);
});

test('an answer grows as it comes, and a lost one does not end the talk', { tag: '@alone' }, async ({
  page,
  phone,
  service,
  finger,
}) => {
  await page.getByRole('button', { name: 'AI伴聊' }).tap();
  await page.getByRole('button', { name: '性格：早起' }).tap();
  await page.getByRole('button', { name: '关系：朋友' }).tap();
  await page.getByRole('button', { name: /林晚/ }).tap();
  await page.getByRole('button', { name: '开始和她聊天' }).tap();
  await page.getByRole('button', { name: '开启试用' }).tap();
  await page.getByRole('button', { name: '新建对话' }).tap();

  const input = page.getByTestId('talk_input');
  const talk = page.getByRole('log');
  // The last paragraph of the log, looked up at each use, so after every new message it is the
  // newest one.
  const answer = talk.locator('[data-message] p').last();
  // Filling replaces what is in the field, so words that came back after a failure need not be
  // removed first.
  const say = async (words: string) => {
    await input.fill(words);
    await input.press('Enter');
  };
  const beginning = answer.filter({ hasText: '家里有手冲壶就够了' });
  // Measured up to the first words of the answer, not to its end, because the text has to appear
  // while it is still coming.
  expect(await timeUntil(beginning, () => say('家里只有手冲壶，自己能做吗？'))).toBeLessThan(limitHere(1500));
  // No second message can be sent while an answer is growing. The next line then waits for its
  // closing words.
  await expect(page.getByRole('button', { name: '发送' })).toBeDisabled();
  await expect(answer).toContainText('再贴着杯沿慢慢倒。');

  await service.rule({ path: '/ai/chat', cut: true, times: 1 });
  await say('谢谢你');
  await expect(answer).toHaveText('网络异常，请重试');
  // The words that got no answer go back into the field, ready to be sent again.
  await expect(input).toHaveText('谢谢你');
  await say('晚安');
  await expect(answer).toContainText(/晚安|去休息吧/);
  await expect(page.getByRole('button', { name: '发送' })).toBeEnabled();

  // Whoever reads the newest words still sees them over the keyboard.
  await page.locator('[data-key="收起键盘"]').tap();
  await input.tap();
  await expect(page.getByTestId('soft-keyboard')).toBeVisible();
  // It has risen when nothing lies between them.
  const edge = async (of: Locator) => Math.round((await of.boundingBox())!.y);
  await expect.poll(async () => (await edge(input)) < (await edge(page.getByTestId('soft-keyboard')))).toBe(true);
  await settled(page);
  // What remains below the visible part: a height of 1800, less a view of 600 and a position of
  // 1200, gives 0, the very end.
  expect(await talk.evaluate((view) => Math.round(view.scrollHeight - view.clientHeight - view.scrollTop))).toBe(0);

  // Nobody loses what stands in the field by a step back.
  await input.fill('明天见');
  await page.getByRole('button', { name: '返回' }).tap();
  await page.getByRole('button', { name: '取消' }).tap();
  await expect(input).toHaveText('明天见');
  // With an empty field there is nothing to lose, so this time the step back leaves without
  // asking.
  await input.fill('');
  await page.getByRole('button', { name: '返回' }).tap();
  // A talk in the list is recognised by a name that ends in a time, such as 9:05.
  const session = page.getByRole('button', { name: /\d:\d\d$/ });
  // What is said while the earlier words are still on their way stands there at once.
  await service.rule({ path: '/ai/chat_history', delay: 3000, times: 1 });
  await session.tap();
  // The talk that was left may still be on its way out.
  await top(page).getByRole('button', { name: '表情' }).tap();
  await page.getByRole('button', { name: '再见', exact: true }).tap();
  await page.getByRole('button', { name: '发送' }).tap();
  await expect(talk.getByRole('img', { name: '再见' })).toBeVisible();
  // The earlier words are still held back at this point, although the new message is already
  // shown. They arrive one line later.
  await expect(talk.getByText('家里只有手冲壶，自己能做吗？')).toHaveCount(0);
  await expect(talk.getByText('家里只有手冲壶，自己能做吗？')).toHaveCount(1);
  // When the history arrives, it must not show the message just sent a second time.
  await expect(talk.getByRole('img', { name: '再见' })).toHaveCount(1);
  await expect(page.getByRole('button', { name: '发送' })).toBeEnabled();
  // The emoji go first, as the keyboard does.
  await phone.back();
  await expect(page.getByRole('region', { name: '表情' })).toHaveCount(0);
  // The first step back closed only the emoji, so it takes another one to leave the talk.
  await phone.back();
  await session.tap();
  // As it reached the companion.
  await expect(talk.getByRole('img', { name: '再见' })).toHaveCount(1);
  await phone.back();
  const [x, y] = await finger.middleOf(session);
  // A swipe of 300 pixels to the left around the middle of the row. The two pixels downwards make
  // it slightly slanted, which must not turn it into a scroll.
  await finger.drag([x + 150, y], [x - 150, y + 2], 8);
  // At once: the swipe must not swallow the touch that follows it.
  await page.getByRole('button', { name: '删除', exact: true }).tap();
  await expect(page.getByText('还没有对话')).toBeVisible();
});

test('the trial ends, and the month card is bought once although its answer is lost', async ({
  page,
  phone,
  service,
}) => {
  await phone.open('/ai/role_list');
  await expect(page.getByRole('button', { name: /金夏/ })).toBeVisible();
  await page.getByRole('button', { name: '开启免费试用' }).tap();
  await page.getByRole('button', { name: '开启试用' }).tap();
  // The trial's day is already running, so the rest may be rounded to a day or shown as 23 hours.
  await expect(page.getByText(/剩余 (1天|23小时)/)).toBeVisible();

  // The money is there beforehand, so the purchase below can fail only for the reasons the test
  // sets.
  await service.changeViewer({ end_trial: true, add_money: 10_000 });
  await page.getByRole('button', { name: /金夏/ }).tap();
  await page.getByRole('button', { name: '开始和她聊天' }).tap();
  const card = page.getByRole('dialog', { name: 'AI女友月卡' });
  const buy = card.getByRole('button', { name: '立即购买' });
  await expect(card).toContainText('¥30');
  // It costs something else for a moment: nothing is taken for which nobody was asked.
  await service.rule({ path: '/ai/access_info', stretch: true, times: 1 });
  // The first tap finds another price than the one shown and only updates the card. The second
  // finds ¥30 again and does the same. Only the third meets the price that is on the card, and
  // buys.
  await buy.tap();
  await expect(card).not.toContainText('¥30');
  await buy.tap();
  await expect(card).toContainText('¥30');
  await service.rule({ path: '/ai/open_month_card', cut: true, times: 1 });
  await buy.tap();
  await expect(page.getByText('AI 女友月卡购买成功')).toBeVisible();
  await expect(page.getByText('还没有对话')).toBeVisible();
  // One request in all: neither the two taps at a changed price nor the lost answer led to a
  // further purchase.
  expect(await service.requests('/ai/open_month_card')).toHaveLength(1);
  await phone.back();
  await phone.back();
  // Either number is accepted, because part of the first day may already have passed.
  await expect(page.getByText(/剩余 (29|30)天/)).toBeVisible();
  await page.getByRole('navigation', { name: 'AI伴聊' }).getByText('我的').tap();
  await expect(page.getByRole('region', { name: 'AI 女友畅聊会员' })).toContainText(/剩余 (29|30)天/);
});

test('a role of one’s own survives a failed upload, and can be changed and removed', async ({
  page,
  phone,
  service,
  finger,
}) => {
  await phone.open('/ai/role_list');
  await page.getByRole('navigation', { name: 'AI伴聊' }).getByText('我的').tap();
  await page.getByRole('tab', { name: '收藏' }).tap();
  await page.getByRole('button', { name: '创建角色' }).tap();
  // A real picture is used, since it goes through the cropping step before it is uploaded.
  const picture = await readFile(`${root}/service/media/photos/cat.webp`);
  await phone.pick({ name: 'cat.webp', type: 'image/webp', data: picture.toString('base64') });
  await page.getByRole('button', { name: '点击上传头像' }).tap();
  await page.getByRole('button', { name: '完成' }).tap();
  await page.getByLabel('昵称').fill('阿宁');
  // The names have to match exactly, because a short one such as 男 would otherwise also find
  // longer labels that contain it.
  for (const name of ['男', '23-27', '温柔', '朋友', '旅伴'])
    await page.getByRole('button', { name, exact: true }).tap();
  const introduction = page.getByLabel('个人简介');
  const save = page.getByRole('button', { name: '创建女友' });
  // The age is hidden in free text, where it must be noticed just as in a field of its own.
  await introduction.fill('今年16岁');
  await save.tap();
  await expect(page.getByText('角色年龄须满18岁')).toBeVisible();
  await introduction.fill('爱走远路');
  // Only one upload fails. The form keeps its entries, so saving again needs no new input.
  await service.rule({ path: '/ai/upload', status: 500, times: 1 });
  await save.tap();
  await expect(page.getByText(/头像上传失败/)).toBeVisible();
  // Neither the refused age nor the failed upload may have stored a role without its picture.
  expect(await service.requests('/ai/role_save')).toHaveLength(0);
  await save.tap();

  // It stands in the tab of one's own, whichever was open.
  const card = page.getByRole('button', { name: /阿宁/ });
  await card.tap();
  // The button says 他 because 男 was chosen above. For the companion in the first test it says 她.
  await page.getByRole('button', { name: '开始和他聊天' }).tap();
  await page.getByRole('button', { name: '开启试用' }).tap();
  await expect(page.getByText('开始和他聊天吧')).toBeVisible();
  await phone.back();
  await page.getByRole('button', { name: '编辑' }).tap();
  // The same label is found again in the form for editing, which must bring back the stored text.
  await expect(introduction).toHaveValue('爱走远路');
  await introduction.fill('也爱回家');
  await page.getByRole('button', { name: '保存修改' }).tap();
  await expect(card).toContainText('也爱回家');
  // The finger stays down until the menu with 删除角色 has appeared.
  await finger.hold(card, page.getByText('删除角色'));
  await page.getByRole('button', { name: '删除', exact: true }).tap();
  await expect(card).toHaveCount(0);

  // What is collected elsewhere stands here at once.
  await page.getByRole('tab', { name: '收藏' }).tap();
  await expect(page.getByText('暂无收藏')).toBeVisible();
  const pages = page.getByRole('navigation', { name: 'AI伴聊' });
  await pages.getByText('发现').tap();
  await page.getByRole('button', { name: /金夏/ }).tap();
  await page.getByRole('button', { name: '收藏', exact: true }).tap();
  // The changed label shows that the role is collected before the test goes back to look for it in
  // the tab.
  await expect(page.getByRole('button', { name: '取消收藏' })).toBeVisible();
  await phone.back();
  await pages.getByText('我的').tap();
  await expect(page.getByRole('button', { name: /金夏/ })).toBeVisible();
});
