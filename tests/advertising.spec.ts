/*
 * Opens the client on a page while the service gives prepared answers, and checks what stands in
 * front of the home shell at the start: notices, a popup picture, an offered update. The rules go
 * to the service before the client opens, because the start itself asks for these lists. Notices
 * come first and the picture waits until the last of them is closed. What the user sees is read
 * from the page, what the service hears from the requests it has recorded. The two update tests go
 * on to the downloaded package, one as far as the installation, the other to its removal from the
 * disk.
 */
import { access } from 'node:fs/promises';
import { join } from 'node:path';
import { pictureOf } from '../service/content';
import { expect, test } from './support/client';
import type { ServiceDoor } from './support/service_door';

/** The home shell opens with this advertisement and these notices. */
async function announce(service: ServiceDoor, ad: object | undefined, ...notices: object[]): Promise<void> {
  // The caller's fields are spread last and so win over the defaults. The id 51 comes back at the
  // front of the strings that reports() returns.
  const popup = { id: 51, name: '见面礼', display_position: 'popup', image_url: pictureOf('tall/presents'), ...ad };
  // Without an advertisement the rule still answers, with an empty list, so that no picture comes
  // after the notices.
  await service.rule({ path: '/ad/list', data: { ads: ad ? [popup] : [] } });
  // Ids follow the position, 61 for the first notice and 62 for the second, so two notices in one
  // call stay distinct unless a test sets its own id.
  const system = notices.map((notice, at) => ({ id: 61 + at, announcement_type: 1, ...notice }));
  await service.rule({ path: '/announcement/list', data: { 1: system } });
}

/**
 * The values are joined in the order in which the client wrote its parameters. An expected string
 * such as '51 view android' therefore fixes that order too, and a new field in the report would
 * change it.
 */
const reports = async (service: ServiceDoor) =>
  (await service.requests('/ad/report')).map(({ params }) => Object.values(params as object).join(' '));

test('the notices, the picture after them, and what the service hears of it', async ({ client, page, service }) => {
  // This notice has no title of its own, which is why the heading looked for below is the general
  // 系统公告.
  const daily = { content: '今天的消息', display_style: 2 };
  await announce(service, { jump_type: 2 }, daily, { title: '每次都有', content: '一直在' });
  await client.open(page);
  const ad = page.getByTestId('popup_ad');
  await expect(page.getByRole('heading', { name: '系统公告' })).toBeVisible();
  await expect(page.getByText('今天的消息')).toBeVisible();
  // The picture must not be there yet while a notice is still open.
  await expect(ad).toHaveCount(0);
  await page.getByRole('button', { name: '关闭公告' }).tap();
  // The dialog is chosen by its text, so the tap can only close the second notice.
  await page.getByRole('dialog').filter({ hasText: '一直在' }).getByRole('button', { name: '我知道了' }).tap();

  await expect(ad.getByText('广告')).toBeVisible();
  await ad.getByRole('button', { name: '见面礼' }).tap();
  await expect(page.getByRole('heading', { name: 'VIP购买' })).toBeVisible();
  await page.getByLabel('返回').tap();
  // The picture must still be open after the way back from the VIP page, otherwise there would be
  // no button to close.
  await page.getByRole('button', { name: '关闭广告' }).tap();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  // Reports travel on their own time, hence the poll. The list must be exactly one view and then
  // one click, so coming back to the picture may not count as another view.
  await expect.poll(() => reports(service)).toEqual(['51 view android', '51 click android']);

  await page.reload();
  await expect(page.getByRole('heading', { name: '每次都有' })).toBeVisible();
  await page.getByRole('button', { name: '我知道了' }).tap();
  await expect(ad).toBeVisible();
  // With the picture in view a single dialog is allowed, so the notice of the day, already read
  // before the reload, cannot be open as well.
  await expect(page.getByRole('dialog')).toHaveCount(1);
});

test('the button of a notice leads to the community, and the next notice follows', async ({
  client,
  page,
  service,
}) => {
  const button = { button1: true, button_title1: '去看看', button_jump_type1: 6 };
  // The doubled backslash sends a backslash and the letter n as two characters. The page has to
  // turn them into a real line break.
  await announce(service, { jump_type: 2 }, { title: '一', ...button }, { title: '二', content: '第一行\\n第二行' });
  await client.open(page);
  await page.getByRole('button', { name: '去看看' }).tap();
  await expect(page.getByTestId('home')).toHaveAttribute('data-tab', '4');
  // The second notice is still open here, so the picture has to keep waiting.
  await expect(page.getByTestId('popup_ad')).toHaveCount(0);
  // The inner text is compared because it holds line breaks as they are rendered, which the plain
  // text content need not do.
  await expect(page.getByText('第一行')).toHaveText('第一行\n第二行', { useInnerText: true });
});

test('advertisements that come late are shown in their place, and nothing moves for them', async ({
  client,
  page,
  service,
}) => {
  // The start waits for them no longer than this.
  await service.rule({ path: '/ad/list', delay: 60_000 });
  await client.openHome(page);
  const film = page.getByTestId('channel_1').getByRole('article').first();
  await expect(film).toBeVisible();
  await expect(page.getByTestId('inline_ad')).toHaveCount(0);
  // A box exists only for a visible element, so the check above must come first. The position is
  // taken before the advertisements arrive.
  const { y } = (await film.boundingBox())!;
  // Without the rule the advertisements can come long before the 60 seconds are over.
  await service.clearRules();
  await expect(page.getByTestId('inline_ad').first()).toBeVisible();
  // The comparison is exact: if the place was not kept free, the film is pushed down and the test
  // fails.
  expect((await film.boundingBox())!.y).toBe(y);
});

test('an advertisement with a script for an address opens nothing', async ({ client, page, service }) => {
  // Had the address been run, it would leave a mark on the window, which the last line looks for.
  await announce(service, { jump_type: 0, url: 'javascript:window.harmed=true' });
  await client.open(page);
  await page.getByTestId('popup_ad').getByRole('button', { name: '见面礼' }).tap();
  // Waiting for the message makes sure that the tap has been dealt with before the mark is looked
  // for.
  await expect(page.getByText('无法打开链接')).toBeVisible();
  expect(await page.evaluate(() => 'harmed' in window)).toBe(false);
});

test('of a notice in HTML only the words, their marks and sound links are left', async ({ client, page, service }) => {
  // Each forbidden piece would set the same mark if it ran. The class list mixes one name that
  // stays, ql-align-center, with one that goes, card, and the good link loses its target.
  const content = `<p class="ql-align-center card" style="position:fixed" onclick="harmed=1">你好，<b>云友</b>
    <script>harmed=1</script><img src="x" onerror="harmed=1"><iframe src="javascript:parent.harmed=1"></iframe></p>
    <form action="/"><input value="密码"></form>
    <a href="javascript:harmed=1">坏链接</a> <a href="/my/vip" target="_top">会员</a>`;
  await announce(service, undefined, { content });
  await client.open(page);
  // The text is found in the paragraph, and the step to its parent gives the element that holds
  // the whole notice.
  const words = page.getByText('你好').locator('..');
  await expect(words).toHaveText(/^\s*你好，云友\s+坏链接 会员\s*$/);
  const kept = await words.innerHTML();
  // All white space is removed before comparing, also that inside the tags, which is why the
  // expected text begins with '<pclass'.
  expect(kept.replaceAll(/\s+/g, '')).toBe(
    '<pclass="ql-align-center">你好，<b>云友</b></p><a>坏链接</a><ahref="/my/vip">会员</a>',
  );
  // This link has lost its address, so the tap leads nowhere and the notice stays open for the
  // next one.
  await page.getByText('坏链接').tap();
  await page.getByText('会员', { exact: true }).tap();
  await expect(page.getByRole('heading', { name: 'VIP购买' })).toBeVisible();
  await page.getByLabel('返回').tap();
  await expect(words).toBeVisible();
  expect(await page.evaluate(() => 'harmed' in window)).toBe(false);
});

test('a notice shows its pictures, as soon as they are there', async ({ client, page, service }) => {
  const picture = `${service.address}/${pictureOf('tall/presents')}`;
  const content = `<p>周末市集</p><img src="${picture}" alt="海报"><img src="${service.address}/missing.f1d" alt="缺图">`;
  await announce(service, undefined, { content });
  await client.open(page);
  const poster = page.getByRole('img', { name: '海报' });
  // The natural width is zero until the picture has really loaded, so a mere img element is not
  // enough.
  await expect.poll(() => poster.evaluate((img: HTMLImageElement) => img.naturalWidth)).toBeGreaterThan(0);
  await expect(page.getByRole('img', { name: '缺图' })).toHaveCount(0);
});

test('a new version is fetched and handed to the phone', async ({ client, page, phone, service }) => {
  await service.post('release', { version: '2.0.0' });
  await client.open(page);
  await expect(page.getByText('发现新版本')).toBeVisible();
  await expect(page.getByText('v2.0.0')).toBeVisible();
  // The step back must not dismiss the offer, since the update button is tapped right after it.
  await phone.back();
  await page.getByRole('button', { name: '立即更新' }).tap();
  await expect(page.getByRole('status').getByText('100%')).toBeVisible();
  await page.getByRole('button', { name: '允许' }).tap();
  await expect(page.getByText('已收到安装包')).toBeVisible();
  await expect(page.getByText('已尝试安装更新')).toBeVisible();
});

test('a version that somebody else has signed is thrown away', async ({ client, page, service }) => {
  await service.post('release', { version: '2.0.0', foreign: true });
  await client.open(page);
  await page.getByRole('button', { name: '立即更新' }).tap();
  await expect(page.getByText('下载的安装包不是云帆官方发布的，已为您删除，请勿从别处安装')).toBeVisible();
  await expect(page.getByRole('button', { name: '重新下载' })).toBeVisible();
  // After a wrong signature only a new download is offered, not the way by hand.
  await expect(page.getByRole('button', { name: '手动下载更新包' })).toHaveCount(0);
  // Looking for the file on the disk fails only when it is not there, so the rejection shows that
  // the package was really removed.
  await expect(access(join(client.data, 'external', 'update_2.0.0.apk'))).rejects.toThrow();
});
