/*
 * Drives the app through following people, first from a post to its author's page, their fans and
 * the viewer's own list, then through the panel that follows several people with one tap.
 * `service.rule` bends the service's answers: with `times` it is used up after that many requests,
 * without it it holds until `clearRules`. `service.requests` tells what was really sent, so the
 * tests check both the screen and the traffic. Pages further back are not reloaded, and have to
 * learn of a follow made elsewhere by themselves.
 */
import { creators, threads } from '../service/content';
import { expect, test } from './support/client';

test('a creator is followed once and everywhere; works, fans and follows are read to their end', async ({
  client,
  finger,
  page,
  phone,
  service,
}) => {
  // If no thread has this title, taking the fields apart throws here, before anything is opened.
  // `authorId` comes back at the end of the test, in the one request that lets the person go.
  const { id, authorId } = threads.find(({ title }) => title.includes('十个早晨'))!;
  await client.openHome(page);
  await phone.open('/thread', { post_id: id });
  const post = page.getByTestId('thread_page');
  await expect(post.getByRole('button', { name: '+ 关注' })).toBeVisible();

  // One try again brings the person and their works.
  for (const path of ['/user/user_ext_info', '/video/user'])
    await service.rule({ path, code: 0, error: '请稍后再来', times: 1 });
  await post
    .getByRole('button', { name: /的主页$/ })
    .first()
    .tap();
  const creator = page.getByTestId('user_page').last();
  await creator.getByRole('alert').getByRole('button', { name: '重新加载' }).tap();
  // The rule meets one request, so the first tap shows the service's own reason and the second tap
  // on the same button succeeds.
  await service.rule({ path: '/follow/add', code: 0, error: '操作太频繁', times: 1 });
  // Names match by parts unless `exact` is set, and 已关注 contains 关注.
  const follow = creator.getByRole('button', { name: '关注', exact: true });
  await follow.tap();
  await expect(page.getByText('关注失败，操作太频繁')).toBeVisible();
  await follow.tap();
  await expect(creator.getByRole('button', { name: '已关注' }).first()).toBeVisible();

  for (const name of ['短视频', '动态', '短剧', '长视频']) {
    await creator.getByRole('tab', { name }).tap();
    await expect(creator.getByText(/暂无更多数据|暂无上传的短剧/).last()).toBeAttached();
  }

  const counter = creator.getByRole('button', { name: /粉丝$/ });
  // With 128粉丝 on the button this leaves 128, and the list of fans must then say 粉丝总数128.
  const counted = (await counter.textContent())!.replace('粉丝', '');
  await counter.tap();
  const fans = page.locator('[data-entry="/user/fans"]');
  await expect(fans).toContainText(`粉丝总数${counted}`);
  await finger.scrollTo(fans.getByText('暂无更多数据'));
  // A list that goes on asking after its last page would pass this number.
  expect((await service.requests('/user/fans')).length).toBeLessThan(5);
  await phone.back();
  await phone.back();
  await expect(post.getByRole('button', { name: '已关注' })).toBeVisible();

  // One's own list has the person, and letting go there is seen here.
  await phone.open('/user/follow');
  const follows = page.locator('[data-entry="/user/follow"]');
  await expect(follows.getByRole('heading', { name: '我关注的' })).toBeVisible();
  // A tap needs exactly one match, so this also fails if the list holds a second followed person.
  await follows.getByRole('button', { name: '已关注' }).tap();
  await expect(follows.getByRole('button', { name: '+ 关注' })).toBeVisible();
  await phone.back();
  await expect(post.getByRole('button', { name: '+ 关注' })).toBeVisible();
  expect((await service.requests('/follow/remove')).map(({ params }) => params)).toEqual([{ user_id: authorId }]);
});

test('nobody is asked to follow themselves', async ({ client, page, phone, service }) => {
  await client.openHome(page);
  // An empty change alters nothing; the call is made for the viewer's id in its answer.
  const { id } = await service.changeViewer({});
  // Four rows but two buttons: the viewer and the person with id 0 are shown and can't be
  // followed.
  const people = [
    { id, username: '自己' },
    { id: 0, username: '无名' },
    ...creators.slice(0, 2).map((one) => ({ id: one.id, username: one.name })),
  ];
  await service.rule({ path: '/user/fans', code: 1, data: { fans: people } });
  await phone.open('/user/fans');
  const fans = page.locator('[data-entry="/user/fans"]');
  await expect(fans.getByRole('article')).toHaveCount(4);
  await expect(fans.getByRole('button', { name: '+ 关注' })).toHaveCount(2);

  await service.rule({ path: '/follow/top', code: 1, data: { user: people } });
  await page.reload();
  await page.getByRole('tab', { name: '关注' }).first().tap();
  await expect(page.getByRole('button', { name: '一键关注 (2)' })).toBeVisible();
});

test('whoever was left out stays left out, and one who is followed elsewhere is seen at once', async ({
  client,
  page,
  phone,
  service,
}) => {
  await service.rule({ path: '/video/follow', code: 1, data: { list: [], last_id: 0 } });
  await client.openHome(page);
  await page.getByText('短视频', { exact: true }).first().tap();
  await page.getByRole('tab', { name: '关注' }).locator('visible=true').tap();
  const panel = page.getByTestId('recommend_follow');
  await expect(panel.getByRole('button', { name: '一键关注 (6)' })).toBeVisible();
  // The names are read before the taps, since a tap turns 不关注 into 关注 on the same button. Six
  // chosen less these two gives the 4 below.
  const [first, second] = await panel.locator('b').allTextContents();
  for (const name of [first, second]) await panel.getByRole('button', { name: `不关注${name}` }).tap();
  await panel.getByRole('button', { name: '一键关注 (4)' }).tap();
  // One request when the tab opens and one after the follow. The rule still answers with an empty
  // list, so the panel stays and must remember its choices.
  await expect.poll(async () => (await service.requests('/video/follow')).length).toBe(2);
  for (const name of [first, second])
    await expect(panel.getByRole('button', { name: `关注${name}`, exact: true })).toBeVisible();

  await service.clearRules();
  await panel.getByRole('button', { name: '查看作品' }).first().tap();
  await page.getByRole('button', { name: '关注', exact: true }).first().tap();
  await phone.back();
  await expect(panel).toHaveCount(0);
});
