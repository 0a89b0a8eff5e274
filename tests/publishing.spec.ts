/*
 * Publishes a picture post and a priced video through the app's own screens, with a service told
 * to fail, stall or refuse on request. Both scenarios start from a reloaded home page whose viewer
 * has just been given a raised vip_level. Files are handed to the phone before the album button is
 * tapped, and rules are set before the tap that meets them. At the end the recorded requests show
 * what was really sent, and the result is opened as a viewer would see it.
 */
import { readdir, readFile } from 'node:fs/promises';
import type { FileText } from '@/phone/test_hand';
import { atHome, expect, test } from './support/client';
import { filmOf } from './support/films';

// Each sends files, the second also makes a film smaller.
test.slow();

/** Two pictures that take turns. */
const moving =
  'R0lGODlhAQABAIAAAAAAAP///yH/C05FVFNDQVBFMi4wAwEAAAAh+QQAMgAAACwAAAAAAQABAAACAkQBACH5BAAyAAAALAAAAAABAAEAAAICTAEAOw==';

/**
 * The slash at the end matters: without it, file names resolved against this URL would replace the
 * last folder instead of being added to it.
 */
const photos = new URL('../service/media/photos/', import.meta.url);

/**
 * Takes the first files in whatever order the folder lists them. Promise.all keeps the order of
 * its input, so name and data at the same place belong together. A folder with fewer files than
 * asked for gives a shorter list, and the 18/18 checks below would then fail.
 */
async function pictures(count: number): Promise<FileText[]> {
  const names = (await readdir(photos)).slice(0, count);
  const data = await Promise.all(names.map((name) => readFile(new URL(name, photos), 'base64')));
  return names.map((name, place) => ({ name, type: 'image/webp', data: data[place]! }));
}

/** Room without a use, as some cameras leave it: it makes a film worth compressing. */
function emptyBox(size: number): Buffer {
  // An MP4 box opens with its whole length in four big-endian bytes, then a type of four letters.
  // The length counts those eight bytes too, so size must be at least 8. Players skip a box of
  // type free, and the film in front of it still plays.
  const box = Buffer.alloc(size);
  box.writeUInt32BE(size);
  box.write('free', 4);
  return box;
}

// The reload comes after the change so that the page reads the viewer afresh; before it, the page
// may still hold the old level.
test.beforeEach(async ({ client, page, service }) => {
  await client.openHome(page);
  await service.changeViewer({ vip_level: 4 });
  await page.reload();
  await atHome(page);
});

test('a post with eighteen pictures is kept when it is refused, and published once', async ({
  finger,
  page,
  phone,
  service,
}) => {
  await phone.open('/thread_edit');
  const publish = page.locator('[data-entry="/thread_edit"]').getByRole('button', { name: '发布', exact: true });
  // Still empty at this point, so the tap has to end in a hint instead of a request; the count of
  // requests further down relies on that.
  await publish.tap();
  await expect(page.getByText('没有需要发布的动态内容')).toBeVisible();
  const words = page.getByRole('textbox', { name: '分享你的想法...' });
  await words.fill('五点四十，天先是灰的');
  await page.getByRole('button', { name: '表情', exact: true }).tap();
  await page.getByRole('button', { name: '赞', exact: true }).tap();

  // One more than there is room for.
  await phone.pick([{ name: '浪.gif', type: 'image/gif', data: moving }, ...(await pictures(18))]);
  await page.getByRole('button', { name: '图片', exact: true }).tap();
  await page.getByRole('button', { name: /^从相册选择/ }).tap();
  await expect(page.getByText('18/18')).toBeVisible();
  await expect(page.getByRole('button', { name: '视频', exact: true })).toBeDisabled();

  // Not awaited here, because the question has to be answered first; a back that ends only with
  // the answer would otherwise hold the test. Cancelling must keep the text and the pictures.
  const left = phone.back();
  await expect(page.getByText('确定要退出发布吗？')).toBeVisible();
  await page.getByRole('button', { name: '取消' }).tap();
  await left;

  // The board for novels asks for a title of its own, so publishing stops there. Changing to
  // another board has to leave the draft usable, now with the ordinary title field.
  await page.getByRole('button', { name: /发布板块/ }).tap();
  await page.getByRole('button', { name: '小说' }).last().tap();
  await publish.tap();
  await expect(page.getByText('请输入小说标题')).toBeVisible();
  await page.getByRole('button', { name: /发布板块/ }).tap();
  await page.getByRole('button', { name: '同城' }).last().tap();
  await page.getByLabel('请输入帖子标题').fill('在海边醒来的第二天');

  // One refused attempt: the reason is shown, the dialog confirmed, and all eighteen pictures are
  // still in the draft for the next try.
  const failsWith = async (reason: string | RegExp) => {
    await publish.tap();
    await expect(page.getByText(reason)).toBeVisible();
    await page.getByRole('button', { name: '确定' }).tap();
    await expect(page.getByText('18/18')).toBeVisible();
  };
  // One tap on publish has to use up all three failures, for the next attempt must get past the
  // uploads to meet the refusal of /community/add.
  await service.rule({ path: '/community/upload', status: 500, times: 3 });
  await failsWith('图片上传失败，请重试');
  await service.rule({ path: '/community/add', code: 0, error: '内容暂时无法发布', times: 1 });
  await failsWith('发布失败：内容暂时无法发布');
  // Pictures that take too long hold nobody.
  await service.rule({ path: '/community/upload', delay: 60_000, times: 1 });
  await publish.tap();
  await page.getByRole('button', { name: '取消发布' }).tap();
  await expect(page.getByText('发布中...')).toHaveCount(0);
  await expect(page.getByText('18/18')).toBeVisible();
  // The connection breaks once while the button is tapped twice, so both a lost answer and a hasty
  // finger could lead to a second post.
  await service.rule({ path: '/community/add', cut: true, times: 1 });
  await finger.tapTwice(publish);
  await expect(page.getByText('已提交审核')).toBeVisible();
  // Exactly two requests may be on record. Equal parameters show that the draft came through the
  // refusal, the cancelled attempt and the cut unchanged, and the empty rest that nothing was
  // posted twice.
  const [refused, added, ...more] = await service.requests('/community/add');
  expect(refused!.params).toEqual(added!.params);
  expect(added!.params).toMatchObject({ title: '在海边醒来的第二天', content: '五点四十，天先是灰的[62]' });
  expect(more).toEqual([]);

  await service.changeViewer({ review: 'approved' });
  await page.getByRole('button', { name: '查看我的动态' }).tap();
  await page.getByRole('button', { name: /^五点四十/ }).tap();
  await expect(page.getByTestId('thread_detail_title')).toHaveText('在海边醒来的第二天');
  await page.getByRole('button', { name: '图片 1，共 18 张' }).tap();
  const shown = page.locator('[data-entry="image_view"] img').first();
  await expect(shown).toBeVisible();
  // The animated picture was picked first, so it is picture 1 and the nineteenth file is the one
  // left out. Its bytes are read in the page and brought back as plain numbers. Equality with the
  // original proves that it was not re-encoded, which could have cost it its second frame.
  const bytes = await shown.evaluate(async (picture: HTMLImageElement) => {
    const file = await fetch(picture.src);
    return [...new Uint8Array(await file.arrayBuffer())];
  });
  expect(Buffer.from(bytes).toString('base64')).toBe(moving);
});

test('a video is given up half way, then published with a price and watched', async ({
  finger,
  page,
  phone,
  service,
}) => {
  await phone.open('/upload/selectvideo');
  // 10 << 20 is 10,485,760 bytes of padding. It makes the file large without making it longer, so
  // the length shown still begins with 00:2.
  const film = Buffer.concat([await filmOf('alpine_lake', 20), emptyBox(10 << 20)]);
  await phone.pick({ name: '湖.mp4', type: 'video/mp4', data: film.toString('base64') });
  await page.getByRole('button', { name: /^从相册选择/ }).tap();
  await expect(page.getByText(/^时长: 00:2/)).toBeVisible();
  await page.getByLabel('视频标题').fill('早晨的湖');
  await page.getByRole('button', { name: /添加标签/ }).tap();
  await page.getByPlaceholder('输入自定义标签').fill('湖');
  await page.getByRole('button', { name: '添加', exact: true }).tap();
  await page.getByRole('dialog').getByRole('button', { pressed: false }).first().tap();
  await page.getByRole('button', { name: '确定' }).tap();
  await page.getByRole('button', { name: /视频定价/ }).tap();
  await page.getByRole('button', { name: '2元' }).tap();

  const publish = page.getByRole('button', { name: '发布', exact: true });
  // Without a number of times the rule holds until clearRules. The star also covers
  // /video/upload_part, so the upload hangs whichever way the film is sent.
  await service.rule({ path: '/video/upload*', delay: 60_000 });
  const isPlaying = () => page.evaluate(() => [...document.querySelectorAll('video')].some((film) => !film.paused));
  await page.getByRole('button', { name: '播放', exact: true }).first().tap();
  await expect.poll(isPlaying).toBe(true);
  // Scrolls down first, so that the notice of the upload has to come into full view by itself.
  await page.getByText('温馨提示').scrollIntoViewIfNeeded();
  await publish.tap();
  await expect.poll(isPlaying).toBe(false);
  await expect(page.getByText('视频上传中...')).toBeInViewport({ ratio: 1 });
  await page.getByRole('button', { name: '上传中，取消发布' }).tap();
  await expect(publish).toBeVisible();
  // Giving up during the upload must end the whole attempt: no entry for a video may have been
  // made.
  expect(await service.requests('/video/add')).toHaveLength(0);

  await service.clearRules();
  await service.rule({ path: '/video/add', cut: true, times: 1 });
  // The second tap does not give up what the first has begun.
  await finger.tapTwice(publish);
  await expect(page.getByText('发布成功')).toBeVisible();
  // What is still as large as it was picked goes out in parts.
  expect(await service.requests('/video/upload_part')).toHaveLength(0);
  const [added] = await service.requests('/video/add');
  // The price travels in hundredths, so 2元 becomes 200.
  expect(added!.params).toMatchObject({ title: '早晨的湖', category: -1, price: 200, preview_time: 10 });
  await service.changeViewer({ review: 'approved' });
  await page.getByRole('button', { name: '我的作品' }).tap();
  await page.getByRole('tab', { name: '短视频' }).tap();
  await page.getByRole('button', { name: '早晨的湖' }).tap();
  // Takes the furthest position of any video on the page. With no video yet Math.max gives
  // -Infinity, which simply keeps the poll going; more than half a second means that it really
  // runs.
  await expect
    .poll(() =>
      page.evaluate(() => Math.max(...[...document.querySelectorAll('video')].map((video) => video.currentTime))),
    )
    .toBeGreaterThan(0.5);
});
