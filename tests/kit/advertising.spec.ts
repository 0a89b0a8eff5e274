/*
 * Feeds the advertising page with notices and advertisements through service rules, then checks
 * what is shown and what is reported back. A rule has to be set before the page opens, since the
 * page asks for its data then. The second test also reads the recorded requests to count views and
 * clicks.
 */
import { expect, test } from './kit';

const notice = (id: number, title: string, content: string, display_type = 1) => ({ id, title, content, display_type });

test('a strip of notices shows them all, then one', async ({ page, open, service }) => {
  const notices = [notice(1, '', '周末手作周'), notice(2, '社区公约', '好好说话'), notice(3, '弹窗', '', 2)];
  await service.rule({ path: '/announcement/list', data: { 4: notices } });
  await open('advertising');
  // The first notice has no title, so its content stands in; ten blanks part it from the next, and
  // the third, of display type 2, is left out. The event is dispatched directly because a tap
  // would wait for the strip to hold still.
  await page.getByRole('button', { name: `周末手作周${' '.repeat(10)}社区公约` }).dispatchEvent('click');
  const list = page.getByRole('dialog');
  await expect(list.getByRole('listitem')).toHaveText(['周末手作周', '社区公约']);
  await list.getByText('社区公约').tap();
  await expect(page.getByRole('dialog').getByText('好好说话')).toBeVisible();
  await page.getByRole('button', { name: '我知道了' }).tap();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(page.getByRole('button', { name: '充值后会员立即生效' })).toBeDisabled();
});

test('advertisements that take turns are each seen once', async ({ page, open, finger, service }) => {
  // They wait for the finger then.
  await page.emulateMedia({ reducedMotion: 'reduce' });
  const place = { display_position: 'recommend_page_top_large_image', image_url: 'data/none.f1d' };
  const ad = (id: number, name: string) => ({ id, name, ...place });
  await service.rule({ path: '/ad/list', data: { ads: [ad(1, '看海'), ad(2, '登山'), ad(3, '夜市')] } });
  await open('advertising');
  const turns = page.getByTestId('turns');
  // Until its code has come, a strip does not follow the finger.
  await expect(turns.locator('.swiper-initialized')).toHaveCount(1);
  // Starting at the first, each drag to the left moves one on, and after the third it wraps round.
  for (const name of ['登山', '夜市', '看海', '登山']) {
    const { y } = (await turns.boundingBox())!;
    await finger.drag([330, y + 60], [60, y + 60]);
    await expect(turns.getByRole('button', { name })).toBeInViewport({ ratio: 0.9 });
  }
  await turns.getByRole('button', { name: '登山' }).tap();
  const reports = async () =>
    (await service.requests('/ad/report')).map(({ params }) => Object.values(params as object).join(' '));
  await expect.poll(reports).toContain('2 click android');
  const ofTurns = (await reports()).filter((report) => report.includes('view'));
  // The fourth is that of the single one below.
  expect(ofTurns).toHaveLength(4);
  // Two of the three came into view again during the drags without a new report. Four reports with
  // three different texts mean that the single one repeats one of them.
  expect(new Set(ofTurns).size).toBe(3);
});
