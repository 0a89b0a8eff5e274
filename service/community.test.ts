/*
 * Plays readers and authors against one running service to check the community: paging, paid
 * texts, review, reactions and the messages and balances that follow from them. Posts made here
 * stay in the shared service, so the tests look for their own by hash or by distinctive text.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type RunningService, startService } from './server';
import { device } from './testing/caller';

let service: RunningService;
beforeAll(async () => {
  service = await startService();
});
afterAll(() => service.close());

/**
 * Just the fields of a listed post that these tests read.
 */
type Row = { id: number; hash: string; unlock_price?: number; content_locked?: boolean };

it('pages a board to its end without repeating a post', async () => {
  const phone = device(service.address);
  const seen: number[] = [];
  // Ends at the first empty page. `rows` starts at 1 only to let the first request through.
  for (let last_id = 0, rows = 1; rows > 0; ) {
    // The first page is asked for with `t` and without `last_id`; later ones hand back the
    // `last_id` of the page before.
    const { data } = await phone.call('/community/list', { category: 1, ...(last_id ? { last_id } : { t: '1' }) });
    seen.push(...data.list.map((each: Row) => each.id));
    rows = data.list.length;
    // The cursor has to grow with each page that has rows, or the loop would never end. An empty
    // page is exempt.
    if (rows > 0) expect(data.last_id).toBeGreaterThan(last_id);
    last_id = data.last_id;
  }
  expect(new Set(seen).size).toBe(seen.length);
  expect(seen.length).toBeGreaterThan(30);
});

it('keeps a paid novel’s text back until it is bought', async () => {
  const phone = device(service.address);
  const list = (await phone.call('/community/list', { category: 3, charge_type: 2, t: '1' })).data.list;
  // The limit keeps the novel within what a new account can pay, as the purchase below has to
  // succeed.
  const novel = list.find((each: Row) => each.unlock_price! <= 990);
  const read = async () => (await phone.call('/community/get', { hash: novel.hash })).data.post;
  const before = await read();
  expect(before.content_locked).toBe(true);
  expect((await phone.call('/community/buy', { hash: novel.hash })).code).toBe(1);
  const after = await read();
  expect(after.content_locked).toBe(false);
  expect(after.content.length).toBeGreaterThan(before.content.length);
});

it('shows a new post after its review, and tells its author what others do', async () => {
  const author = device(service.address);
  const reader = device(service.address);
  const add = { category: 4, title: '长'.repeat(255), content: '傍晚的风真舒服', media: [], tag_ids: [1] };
  expect((await author.call('/community/add', add)).code).toBe(1);
  const [own] = (await author.call('/community/my_list', { category: 0 })).data.list;
  expect(own).toMatchObject({ title: add.title, content: add.content, verify: 0 });
  // Until its review the post is visible to its author alone; others get 501.
  expect((await reader.call('/community/get', { hash: own.hash })).code).toBe(501);

  await fetch(`${service.address}/_control/account`, {
    method: 'POST',
    body: JSON.stringify({ guid: author.identity.user_guid, review: 'approved' }),
  });
  const found = async () => (await reader.call('/community/search', { keyword: '傍晚的风', last_id: 0 })).data.list;
  expect(await found()).toMatchObject([{ hash: own.hash, ext_info: { is_like: 0, like_count: 0 } }]);

  const { hash } = own;
  // Liking twice counts once, and after taking it back one more like counts again, so the result
  // is 1 and not 2.
  for (const path of ['like', 'like', 'unlike', 'like']) await reader.call(`/community/${path}`, { hash });
  await reader.call('/community/comment_add', { post_hash: own.hash, content: '同感' });
  expect((await reader.call('/community/reward', { post_id: own.id, amount: 666 })).code).toBe(1);
  // Two comments although only one was written: the reward of 666 adds the other, which also
  // reaches the author as a message of type 5.
  expect(await found()).toMatchObject([{ ext_info: { is_like: 1, like_count: 1, comment_count: 2, reward_count: 1 } }]);
  const messages = (await author.call('/message/list', { types: [5, 2] })).data.list;
  // Newest first: reward, comment, like. The repeated likes have left a single message.
  expect(messages).toMatchObject([
    { type: 5, message: expect.stringContaining('6.66') },
    { type: 5, message: '同感' },
    { type: 2, ext_info: { post: { hash: own.hash } } },
  ]);
  expect((await author.call('/user/user_info')).data.user).toMatchObject({
    withdrawable_balance: 666,
    ext_info: { like_count: 1 },
  });

  // Taking the like back also removes its message to the author and its entry in the reader's
  // activity, where only the comment remains.
  await reader.call('/community/unlike', { hash });
  expect((await author.call('/message/list', { types: [2] })).data.list).toEqual([]);
  const { list } = (await reader.call('/community/activity')).data;
  expect(list.filter((each: { post_id: number }) => each.post_id === own.id)).toMatchObject([
    { event_type: 'comment' },
  ]);
});

it('counts no post that a missing film keeps from being published', async () => {
  const phone = device(service.address);
  // Read before and after, since the allowance must be used up only by a post that is really
  // stored.
  const left = async () => (await phone.call('/user/permission')).data.can_post;
  const before = await left();
  const media = [{ name: 'never uploaded', format: 'video' }];
  expect(await phone.call('/community/add', { category: 4, content: '看', media })).toMatchObject({
    error: '视频文件不存在，请重新上传',
  });
  expect(await left()).toBe(before);
});
