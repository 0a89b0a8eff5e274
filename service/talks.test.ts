/*
 * Tests the conversations: with AI companions, in support tickets and in a live room. Each test
 * signs in with a fresh device, so they can share one service without seeing each other's
 * companions or tickets; the restart test runs its own on a temporary directory. Calls go through
 * the encrypted caller, while chats, ticket streams and the live room are fetched directly, and
 * streams are read with `frames`. Several steps depend on those before them, such as the trial
 * that opens the chat.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type RunningService, startService } from './server';
import { device } from './testing/caller';

let service: RunningService;
beforeAll(async () => {
  service = await startService();
});
afterAll(() => service.close());

/** Reads "|"-ended frames until one satisfies the caller. */
async function frames(reply: Response, isLast: (frame: Record<string, unknown>) => boolean) {
  const found: Record<string, unknown>[] = [];
  // Holds the unfinished end of the last chunk. "aaa|bb" yields the frame "aaa" and keeps "bb"
  // until its "|" arrives. Base64 and "|" are ASCII, so no character is split between chunks.
  let text = '';
  for await (const chunk of reply.body!) {
    text += Buffer.from(chunk).toString();
    const parts = text.split('|');
    text = parts.pop()!;
    found.push(...parts.map((each) => JSON.parse(Buffer.from(each, 'base64').toString())));
    // Leaving the loop cancels the stream, which may otherwise stay open. If it ends without a
    // match, the frames found so far are returned and the caller's expectations decide.
    if (found.some(isLast)) break;
  }
  return found;
}

/**
 * A complete form with a permitted age; tests replace the one field they are about.
 */
const role = { avatar: '/upload/a.jpg', nickname: '阿宁', gender: '女', age: '28', relationship: '朋友' };

it('keeps companions grown-up, in the form as in free text', async () => {
  const phone = device(service.address);
  const refusal = { error: '角色年龄须满18岁', msg: '角色年龄须满18岁' };
  expect(await phone.call('/ai/role_save', { ...role, age: '17' })).toMatchObject(refusal);
  // The age field still says 28 here, so it is the text that gets the form refused.
  expect(await phone.call('/ai/role_save', { ...role, introduction: '今年 16 岁，读高中' })).toMatchObject(refusal);
  // Numbers in a text are not ages by themselves: three years of friendship and two cats must
  // pass.
  expect((await phone.call('/ai/role_save', { ...role, story_background: '认识三年，养了 2 只猫' })).code).toBe(1);
});

it('keeps the choices behind a companion when a form comes without any', async () => {
  const phone = device(service.address);
  const { list } = (await phone.call('/ai/option_list')).data;
  // Looks ids up by name, so the test does not depend on their numbers.
  const idOf = (name: string) => list.find((each: { name: string }) => each.name === name).id;
  // Ids of 3, 9 and 14 would be sent as "3|9|14".
  const option_ids = ['女', '28-32', '旅伴'].map(idOf).join('|');
  const { role_id } = (await phone.call('/ai/role_save', { avatar: '/upload/a.jpg', nickname: '阿宁', option_ids }))
    .data;
  // The role_id makes this a change of the same companion. The form has no option_ids, and the
  // earlier ones must survive while the introduction is replaced.
  await phone.call('/ai/role_save', { ...role, role_id, introduction: '爱走远路' });
  const [saved] = (await phone.call('/ai/role_list')).data.list;
  expect(saved).toMatchObject({ introduction: '爱走远路', option_ids });
});

it('forgets a companion that was removed, also among the collected ones', async () => {
  const phone = device(service.address);
  const { role_id } = (await phone.call('/ai/role_save', role)).data;
  // Collected first, so that the removal has an entry to clear from that list too.
  await phone.call('/ai/role_collect', { role_id });
  await phone.call('/ai/role_delete', { role_id });
  expect(await phone.call('/ai/role_collect_list')).toMatchObject({ code: 1, data: { list: [] } });
});

it('streams a companion’s answer and remembers it, for those with access', async () => {
  const phone = device(service.address);
  const { role_id } = (await phone.call('/ai/role_save', role)).data;
  // The chat is plain JSON, and the guid header alone tells who speaks. An empty session_id asks
  // for a new session.
  const say = (message: string) =>
    fetch(`${service.address}/ai/chat`, {
      method: 'POST',
      headers: { guid: phone.identity.user_guid, 'content-type': 'application/json' },
      body: JSON.stringify({ role_id, session_id: '', message }),
    });
  const refused = await say('你好');
  // Comes before the trial is started, to show that the chat is closed without it.
  expect([refused.status, await refused.json()]).toEqual([402, { error: '请先开通AI聊天权益' }]);

  expect((await phone.call('/ai/start_trial')).data.access).toMatchObject({
    has_access: true,
    access_type: 'free_trial',
  });
  const answer = await frames(await say('你好'), (each) => each.type === 'done');
  // The answer arrives in pieces. Frames without content, such as the first, add nothing.
  const said = answer.map((each) => each.content ?? '').join('');
  expect(answer[0]).toEqual({ type: 'init', session_id: expect.any(String) });
  // The session was opened by the service, so its id is known from the first frame alone.
  const history = await phone.call('/ai/chat_history', { role_id, session_id: answer[0]!.session_id, page: 1 });
  // Arrays must agree in length, so this also shows that the refused message was not kept.
  expect(history.data.list).toMatchObject([
    { role: 'user', content: '你好' },
    { role: 'assistant', content: said },
  ]);
  expect((await phone.call('/ai/session_list')).data.list).toMatchObject([{ role_id, sessions: [{ content: said }] }]);

  // The companion belongs to the other device; its id alone opens neither the history nor the
  // removal.
  const stranger = device(service.address);
  expect((await stranger.call('/ai/chat_history', { role_id, page: 1 })).code).toBe(-1);
  expect((await stranger.call('/ai/role_delete', { role_id })).code).toBe(-1);
});

it('tells a ticket’s messages as they come, to its owner alone', async () => {
  const phone = device(service.address);
  const submit = () => phone.call('/im/ticket_submit', { category: 4, description: '播放时没有声音' });
  const { ticket } = (await submit()).data;
  const join = (who: ReturnType<typeof device>) =>
    fetch(`${service.address}/im/ticket_chat_join`, {
      method: 'POST',
      headers: { ...who.headers('0123456789ab4def'), 'content-type': 'application/json' },
      body: JSON.stringify({ ticket_id: ticket.id }),
    });
  expect((await join(device(service.address))).status).toBe(403);

  // Joins before anything is sent, because the test is about messages that arrive while the stream
  // is open.
  const stream = await join(phone);
  await phone.call('/im/ticket_chat_send', { ticket_id: ticket.id, message_type: 1, content: '换了耳机也一样' });
  // `body` is spread last, so a ticket_id in it replaces the one of the first ticket.
  const control = (body: object) =>
    fetch(`${service.address}/_control/ticket`, {
      method: 'POST',
      body: JSON.stringify({ ticket_id: ticket.id, ...body }),
    });
  await control({ message: '请把系统音量调大试试' });
  // Reads up to the support's message, the last one expected; the stream itself stays open for
  // more.
  const texts = await frames(stream, (each) => JSON.stringify(each).includes('系统音量'));
  // The empty object accepts whatever the opening frame says. Sender 1 is the user and 2 the
  // support.
  expect(texts).toMatchObject([
    {},
    { cmd: 'ticket_message', message: { sender_type: 1, content: '换了耳机也一样' } },
    { cmd: 'ticket_message', message: { sender_type: 2, content: '请把系统音量调大试试' } },
  ]);
  const unread = async () => (await phone.call('/im/ticket_unread_count')).data.unread_count;
  // The support's message went to a ticket whose stream was joined, so it does not count as
  // unread. The second ticket has no listener, and its message does.
  expect(await unread()).toBe(0);
  const { ticket: other } = (await submit()).data;
  await control({ ticket_id: other.id, message: '没有人在看这一句' });
  expect(await unread()).toBe(1);
  await control({ ticket_id: other.id, close: true });

  await control({ close: true });
  const late = await phone.call('/im/ticket_chat_send', { ticket_id: ticket.id, message_type: 1, content: '在吗' });
  expect(late.error).toContain('已完结');
  // Both earlier tickets are closed and no longer count, so three more fit and the fourth is
  // refused.
  await Promise.all([submit(), submit(), submit()]);
  expect((await submit()).error).toContain('最多提交3个工单');
});

it('lets everybody in a live room read what one of them says, once they have an account', async () => {
  const phone = device(service.address);
  // Gives the device its account, without which the room does not let it speak.
  await phone.call('/user/user_info');
  // With an empty `said` it posts no text and just reads the lines.
  const room = async (said: object, guid = '') => {
    const reply = await fetch(`${service.address}/live.html?guid=${guid}`, {
      method: 'POST',
      headers: { origin: service.address },
      body: JSON.stringify({ room: 2, ...said }),
    });
    return reply.json();
  };
  expect(await room({ text: '面好了吗？' })).toEqual({ error: '登录后就能发言' });
  await room({ text: '面好了吗？' }, phone.identity.user_guid);
  const { lines } = await room({});
  // Exactly one: the attempt without an account left no line. Filtering by text leaves room for
  // what others say there.
  expect(lines.map(({ text }: { text: string }) => text).filter((text: string) => text === '面好了吗？')).toHaveLength(
    1,
  );
});

it('finds every talk again after a restart, the latest first', async () => {
  const dataDirectory = mkdtempSync(join(tmpdir(), 'service-'));
  // Takes a free port at each start, so the address has to be read anew after the restart.
  const start = () => startService({ dataDirectory, remembers: true });
  let own = await start();
  const { identity, call } = device(own.address);
  const { list } = (await call('/ai/role_plaza_list')).data;
  await call('/ai/start_trial');
  // Each message opens a session, so the second companion gets two and the first one. The last
  // talk was with the second, which therefore leads the list.
  for (const { id: role_id } of [list[1], list[0], list[1]]) {
    const reply = await fetch(`${own.address}/ai/chat`, {
      method: 'POST',
      headers: { guid: identity.user_guid, 'content-type': 'application/json' },
      body: JSON.stringify({ role_id, session_id: '', message: '晚安' }),
    });
    // Reads the answer to its end, so that one talk is complete before the next begins.
    await reply.text();
  }
  const { ticket } = (await call('/im/ticket_submit', { category: 4, description: '播放时没有声音' })).data;
  // The default is worked out at each call: after the restart it is a caller with the new address
  // and the old identity. The `call` from above still points to the first service.
  const kept = async (phone = device(own.address, identity)) => [
    (await phone.call('/ai/session_list')).data.list,
    (await phone.call('/ai/access_info')).data.access.free_trial_until,
    (await phone.call('/im/ticket_chat_messages', { ticket_id: ticket.id })).data.ticket.description,
  ];
  const before = await kept();
  expect(before[0]).toMatchObject([{ role_id: list[1].id, sessions: [{}, {}] }, { role_id: list[0].id }]);
  // Closing waits for the memory, so what is to be found again has been handed over before the
  // second start.
  await own.close();
  own = await start();
  expect(await kept()).toEqual(before);
  await own.close();
  // Comes after the close, when the service no longer uses the directory.
  rmSync(dataDirectory, { recursive: true });
});
