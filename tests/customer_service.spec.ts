/*
 * Plays whole conversations between a user and the customer service: asking with attachments,
 * talking, closing, and leaving while something is still being sent. The page is driven like a
 * phone, while the agent's side is played by posting to the service's `ticket` door. A ticket's id
 * is not on the screen, so it is taken from the latest request for messages, which means a talk
 * must have been opened first. Rules that delay, refuse or cut an answer create the moments in
 * which words or pictures could be lost or sent twice.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { root } from '../tools/setup.mjs';
import { type Client, expect, type PhoneHand, test } from './support/client';
import { limitHere, timeUntil } from './support/machine';
import type { ServiceDoor } from './support/service_door';
import { signIn } from './support/sign_in';

// Whole conversations
test.slow();

/**
 * Gives a file of the service's media in the form that `phone.pick` takes, its contents as base64.
 * The name is free, so one photo can be picked as several.
 */
const file = async (path: string, name: string, type: string) => ({
  name,
  type,
  data: (await readFile(`${root}/service/media/${path}`)).toString('base64'),
});

async function openService(client: Client, page: Page, phone: PhoneHand): Promise<void> {
  await client.openHome(page);
  await phone.open('/my/onlineservice');
}

/**
 * Needs the empty form on the screen. It returns only when the talk is shown, so that the next
 * step can rely on the ticket being there.
 */
async function ask(page: Page, words: string): Promise<void> {
  await page.getByRole('radio', { name: '观影' }).tap();
  await page.getByLabel('问题描述').fill(words);
  await page.getByRole('button', { name: '提交反馈' }).tap();
  await expect(page.getByText('客服会基于以下信息处理')).toBeVisible();
}

/** What the service knows the latest ticket by. */
const latestTicket = async (service: ServiceDoor): Promise<number> => {
  // Throws if no messages were asked for since the requests were last cleared.
  const [last] = (await service.requests('/im/ticket_chat_messages')).slice(-1);
  return (last!.params as { ticket_id: number }).ticket_id;
};

/**
 * Reads what is there at this moment, in the order of the page, and does not wait. Callers poll it
 * when a message is still to come.
 */
const said = (page: Page) => page.getByRole('log').locator('[data-message] p').allTextContents();

test('a question with pictures, a video and top-ups arrives whole, also after a failed upload', async ({
  client,
  finger,
  page,
  phone,
  service,
}) => {
  await client.openHome(page);
  await signIn(page, phone, 'author');
  await phone.open('/my/onlineservice');
  // Nothing has been chosen yet, so the form must answer with a hint instead of sending.
  await page.getByRole('button', { name: '提交反馈' }).tap();
  await expect(page.getByText('请选择咨询类型')).toBeVisible();

  await page.getByRole('radio', { name: '充值' }).tap();
  await page.getByText('关联充值订单').tap();
  await page.getByRole('button', { name: /¥200.00/ }).tap();
  await page.getByRole('button', { name: /¥100.00/ }).tap();
  await page.getByRole('button', { name: '确认选择 2 笔' }).tap();
  const words = '昨晚充值100元，银行已经扣款，钱包余额没有变化。';
  const description = page.getByLabel('问题描述');
  await description.tap();
  await description.fill(words);
  const top = (await description.boundingBox())!.y;
  // The finger starts 30 above the field and moves 60 further up, so it never touches the field
  // itself. Dragging the form has to end the typing.
  await finger.drag([200, top - 30], [200, top - 90]);
  await expect(description).not.toBeFocused();
  const photo = (name: string) => file('photos/boats.webp', name, 'image/webp');
  // What can't be sent takes no place.
  const moving = { name: '0.gif', type: 'image/gif', data: 'R0lG' };
  // `pick` comes before the tap, because it lays out what the next choice of files will return.
  // The GIF stands first: if it took a place, the four photos and the video would not make the 5
  // attachments counted below.
  await phone.pick([moving, ...(await Promise.all(['1.webp', '2.webp', '3.webp', '4.webp'].map(photo)))]);
  await page.getByRole('button', { name: '图片', exact: true }).tap();
  await phone.pick(await file('clips/alpine_lake.mp4', 'clip.mp4', 'video/mp4'));
  await page.getByRole('button', { name: '视频', exact: true }).tap();
  await expect(page.getByRole('button', { name: '播放视频' })).toBeVisible();

  // Only the video's upload fails, and only once. The question must not be sent without it, hence
  // no submit request yet, and the form must keep everything for the second tap.
  await service.rule({ path: '/im/ticket_video_upload', status: 500, times: 1 });
  const submit = page.getByRole('button', { name: '提交反馈' });
  await submit.tap();
  await expect(page.getByText('服务器繁忙，请稍后重试')).toBeVisible();
  expect(await service.requests('/im/ticket_submit')).toHaveLength(0);
  // The answer is lost on its way back: the ticket is there all the same, and only once.
  await service.rule({ path: '/im/ticket_submit', cut: true, times: 1 });
  await submit.tap();

  const feedback = page.getByRole('region', { name: '原始反馈' });
  await expect(feedback).toContainText(words);
  await expect(feedback).toContainText('关联充值订单 2 笔');
  // Of the two orders one is folded away, so the ¥100.00 can be seen only after this tap.
  await feedback.getByRole('button', { name: '查看其余 1 笔' }).tap();
  await expect(feedback).toContainText('¥100.00');
  await expect(feedback).toContainText('附件 5');
  await expect(feedback.getByRole('button', { name: '查看图片' })).toHaveCount(4);
  // The cut answer must not lead to a second submit, which could open a second ticket.
  expect(await service.requests('/im/ticket_submit')).toHaveLength(1);
  await feedback.getByRole('button', { name: '播放视频' }).tap();
  // A time above zero proves that the video really plays, not just that a player has opened.
  await expect
    .poll(() =>
      page.locator('video').evaluateAll((all) => all.some((one) => (one as HTMLVideoElement).currentTime > 0)),
    )
    .toBe(true);
  await page.getByRole('button', { name: '关闭' }).tap();
  await phone.back();
  await expect(page.getByText('活跃 1/3')).toBeVisible();
});

test('a talk keeps its order through a lost connection, and the reader keeps their place', { tag: '@alone' }, async ({
  client,
  finger,
  page,
  phone,
  service,
}) => {
  // The service is started anew with `--remember`, since the ticket has to outlive the restart
  // further down.
  await client.stopService();
  await client.startService('--remember');
  await openService(client, page, phone);
  await ask(page, '视频播放到一半没有声音');
  const ticket_id = await latestTicket(service);
  const agent = (message: string) => service.post('ticket', { ticket_id, message });
  await expect.poll(() => said(page)).toHaveLength(1);

  const input = page.getByTestId('talk_input');
  await input.fill('换了耳机也一样');
  await service.rule({ path: '/im/ticket_chat_send', delay: 300, times: 1 });
  // The answer is held for 300 ms, so the second tap falls while the first message is still on its
  // way. The sentence must go out once, which the last line of the test counts.
  await finger.tapTwice(page.getByRole('button', { name: '发送' }));
  await expect.poll(() => said(page)).toHaveLength(3);
  const advice = '请把系统音量调大试试';
  // The time runs from the agent's post until the words can be seen on the open page.
  expect(await timeUntil(page.getByText(advice), () => agent(advice))).toBeLessThan(limitHere(1000));

  const kept = () => readFile(join(client.data, 'service/world.json'), 'utf8').catch(() => '');
  // Stopping the service before the advice is in its file could lose it. Until the file exists the
  // read gives an empty text, and the poll goes on.
  await expect.poll(kept).toContain(advice);
  await client.stopService();
  await client.startService('--remember');
  // The page was not reloaded, so this arrives only if the talk has found its connection again.
  await agent('刚才断线了，请问还在吗？');
  await expect(page.getByText('刚才断线了，请问还在吗？')).toBeVisible();
  expect((await said(page)).filter((each) => each === '换了耳机也一样')).toHaveLength(1);
});

test('old messages load above what is being read, and new ones pull nobody down', async ({
  client,
  finger,
  page,
  phone,
  service,
}) => {
  await openService(client, page, phone);
  await ask(page, '视频播放到一半没有声音');
  const ticket_id = await latestTicket(service);
  const agent = (message: string) => service.post('ticket', { ticket_id, message });
  // The talk is closed while the agent writes, so the 35 messages are met when it is opened again,
  // not one by one.
  await phone.back();
  // Each post is awaited before the next, which keeps the numbers in order.
  for (let at = 1; at <= 35; at++) await agent(`第 ${at} 条`);
  await page.getByText('视频播放到一半没有声音').tap();
  await expect(page.getByText('第 35 条')).toBeInViewport();
  // The talk opens at its end with only the latest messages. The tenth is not merely out of sight
  // but not loaded yet.
  await expect(page.getByText('第 10 条')).toHaveCount(0);
  // Older messages are held for a minute, so the place of the 17th can be measured before anything
  // is added above it.
  await service.rule({ path: '/im/ticket_chat_messages', delay: 60_000 });
  const read = page.getByText('第 17 条');
  // A talk that has just opened may still be on its way to its end.
  await finger.scrollTo(read, -1600);
  await expect(page.getByText('第 10 条')).toHaveCount(0);
  const place = async () => Math.round((await read.boundingBox())!.y);
  const before = await place();
  // Now the older ones may come. They add height above the 17th message, and without a correction
  // of the scrolling it would be pushed down.
  await service.clearRules();
  await expect(page.getByText('第 10 条')).toHaveCount(1);
  await expect.poll(place).toBe(before);
  // The reader is far from the end, so the new message must only be announced; the button then
  // leads to it.
  await agent('有结果了，请看一下余额');
  await page.getByRole('button', { name: '新消息' }).tap();
  await expect(page.getByText('有结果了，请看一下余额')).toBeInViewport();
});

test('three open tickets are the limit, and closed ones stand last', async ({ client, page, phone, service }) => {
  await openService(client, page, phone);
  for (const words of ['第一个问题在这里', '第二个问题在这里', '第三个问题在这里']) {
    await ask(page, words);
    await phone.back();
  }
  // With three tickets open the button no longer submits, but explains why there is no fourth.
  await page.getByRole('button', { name: '反馈通道已占用' }).tap();
  await page.getByRole('button', { name: '知道了' }).tap();

  // The count below has to begin with the opening of this talk. `latestTicket` needs a request
  // after this point too, and the poll makes sure that there is one.
  await service.clearRequests();
  await page.getByText('第三个问题在这里').tap();
  // Once when it opens, and once more whenever new messages can arrive (again).
  await expect.poll(async () => (await service.requests('/im/ticket_chat_messages')).length).toBeGreaterThan(1);
  // The ticket is closed behind the open page's back, so the page learns of it when the next
  // message is refused. The words must stay readable as unsent.
  await service.post('ticket', { ticket_id: await latestTicket(service), close: true });
  await page.getByTestId('talk_input').fill('还有一个问题');
  await page.getByRole('button', { name: '发送' }).tap();
  await expect(page.getByText('该问题已处理完成，会话已关闭')).toBeVisible();
  await expect(page.getByText('未发送：还有一个问题')).toBeVisible();
  await phone.back();
  // A closed ticket gives its place back: three less one.
  await expect(page.getByText('活跃 2/3')).toBeVisible();
  await page.getByText('查看历史工单').tap();
  const cards = page.getByRole('button', { name: /^单号/ });
  await expect(cards).toHaveCount(3);
  // The third question is the newest, yet it stands last because it is closed.
  await expect(cards.last()).toContainText('已完结');
  await expect(page.getByText('暂无更多数据')).toBeVisible();
  // What can't be sent any more keeps nobody here.
  await phone.back();
  await expect(cards.first()).toBeVisible();
  await phone.back();
  await expect(page.locator('[data-entry="/my/onlineservice"]')).toHaveCount(0);
});

test('pictures go on being sent whatever is looked at meanwhile', async ({ client, page, phone, service }) => {
  await openService(client, page, phone);
  await ask(page, '视频播放到一半没有声音');
  const photo = (name: string) => file('photos/boats.webp', name, 'image/webp');
  const broken = { name: '坏图.jpg', type: 'image/jpeg', data: 'AAAA' };
  await service.rule({ path: '/im/ticket_upload', delay: 500 });
  // This rule was set later and is met first, for one request. So the first picture is refused
  // after 1.5 seconds, and the others pass after half a second each.
  await service.rule({ path: '/im/ticket_upload', delay: 1500, code: 0, error: '系统繁忙', times: 1 });
  await phone.pick([await photo('1.webp'), broken, await photo('2.webp'), await photo('3.webp')]);
  await page.getByLabel('图片', { exact: true }).tap();
  await expect(page.getByText('无法读取图片: 坏图.jpg')).toBeVisible();
  // Leaving only makes sense once the first upload has begun.
  await expect.poll(async () => (await service.requests('/im/ticket_upload')).length).toBe(1);
  await phone.back();
  await expect(page.getByText('活跃 1/3')).toBeVisible();
  await phone.back();
  await expect(page.getByText('离开后会继续发送')).toBeVisible();
  await expect(page.getByText('在线客服', { exact: true })).toHaveCount(0);
  const arrived = async () => (await service.requests('/im/ticket_chat_send')).length;
  await expect(page.getByText('发给客服的图片有1张发送失败：系统繁忙')).toBeVisible();
  // Four were picked: the broken one was dropped at once and one was refused, which leaves two.
  // Sending again makes it three.
  expect(await arrived()).toBe(2);
  await page.getByRole('button', { name: '重新发送' }).tap();
  await expect.poll(arrived).toBe(3);
});

test('a question that is left while it is sent arrives, and a refused one comes back', async ({
  client,
  page,
  phone,
  service,
}) => {
  await openService(client, page, phone);
  // Submits a question with a picture and goes back while the button still says 提交中. It needs
  // uploads to be slow, or the form would be gone before the step back.
  const leave = async (words: string) => {
    await page.getByRole('radio', { name: '观影' }).tap();
    await page.getByLabel('问题描述').fill(words);
    await phone.pick([await file('photos/boats.webp', '1.webp', 'image/webp')]);
    await page.getByRole('button', { name: '图片', exact: true }).tap();
    await page.getByRole('button', { name: '提交反馈' }).tap();
    await expect(page.getByRole('button', { name: '提交中...' })).toBeVisible();
    await phone.back();
    await expect(page.getByText('在线客服', { exact: true })).toHaveCount(0);
  };
  // Without `times` the delay holds for both questions of this test.
  await service.rule({ path: '/im/ticket_upload', delay: 1500 });
  await leave('画面卡住了，重启也没有用');
  await expect(page.getByText('提交工单成功')).toBeVisible();
  await service.rule({ path: '/im/ticket_submit', code: 0, error: '系统维护中', times: 1 });
  await phone.open('/my/onlineservice');
  await expect(page.getByText('活跃 1/3')).toBeVisible();
  await leave('第二个问题也写在这里');
  // The form is gone by now, so the refusal must show outside it and offer the words for copying.
  await expect(page.getByText('提交工单失败：系统维护中')).toBeVisible();
  await expect(page.getByRole('button', { name: '复制内容' })).toBeVisible();
});

test('a chat on another site is over once it has been left', async ({ client, page, phone }) => {
  await client.openHome(page);
  const chats = page.locator('iframe[src*="/chat?"]');
  await phone.open('/my/webcustomer');
  await expect(chats).toHaveCount(1);
  await phone.back();
  // Hidden elements are counted too, so zero means that the frame has been taken out of the page
  // and its site no longer runs.
  await expect(chats).toHaveCount(0);
});
