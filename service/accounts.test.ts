/*
 * Runs the real service in-process and drives it as phones would, one simulated device after
 * another, checking sign-in, money, uploads and invitations by the codes and figures in its
 * answers. The tests share one service and thus its accounts and clock, so each works with devices
 * and phone numbers of its own. State that a client could not bring about, such as a ban or the
 * hour, is set through the `_control` paths. Amounts are whole numbers in hundredths: 1520 is
 * shown to people as ¥15.20.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type RunningService, startService } from './server';
import { device } from './testing/caller';

/**
 * Assigned in `beforeAll`, so it may be read only inside tests and helpers, not while the file
 * loads.
 */
let service: RunningService;
/**
 * Given to the service as `fixedCode`, so that tests can log in without reading a text message.
 */
const CODE = '2468';

beforeAll(async () => {
  service = await startService({ settings: { fixedCode: CODE } });
});
afterAll(() => service.close());

/**
 * Changes the service from outside any account. Await it before the next call, or that call may
 * still meet the old state.
 */
const control = (path: string, body: object) =>
  fetch(`${service.address}/_control/${path}`, { method: 'POST', body: JSON.stringify(body) });

/**
 * The code has to be requested before each login, since a login that succeeds uses it up. Resolves
 * to the whole envelope, so callers can check `code` as well as `data`.
 */
const signIn = async (phone: ReturnType<typeof device>, number: string) => {
  await phone.call('/user/verify_code', { phone: number });
  return phone.call('/user/login', { phone: number, password: '', verify_code: CODE, tid: '0', newlogin: true });
};

it('lets the newer of two devices in and sends the other away', async () => {
  const first = device(service.address);
  // The account exists before any phone number is given; signing in must attach the number to it,
  // not start another.
  const own = (await first.call('/user/user_info')).data.user;
  const signedIn = await signIn(first, '13900000001');
  expect(signedIn.data.user).toMatchObject({ id: own.id, guid: own.guid, phone: '13900000001' });

  const second = device(service.address);
  // The second device started with an account of its own; the login answers with the guid of the
  // account that holds the number.
  const { guid } = (await signIn(second, '13900000001')).data.user;
  expect(guid).toBe(own.guid);
  // Acts as the second phone after it has taken over the guid from the login: the account's guid
  // together with the device id that signed in last.
  const moved = device(service.address, { user_guid: guid, device_id: second.identity.device_id });
  expect((await moved.call('/user/user_info')).data.user.id).toBe(own.id);
  expect(await first.call('/user/user_info')).toMatchObject({ code: -6, error: '账号已在其他设备登录' });
  expect((await first.call('/video/list', { category: -1 })).code).toBe(-6);
  // Settings are still answered, as they do not depend on who asks.
  expect((await first.call('/config')).code).toBe(1);

  // A ban has a code of its own, -7, even for the device that is rightly signed in; -6 means
  // signed in elsewhere.
  await control('account', { guid, banned: true });
  expect((await moved.call('/user/user_info')).code).toBe(-7);
});

it('refuses a wrong code, and a code that was used', async () => {
  const phone = device(service.address);
  await phone.call('/user/verify_code', { phone: '13900000002' });
  // Leaves the code to each call, so that a wrong, a right and a used one go through the same
  // request.
  const login = (verify_code: string) => phone.call('/user/login', { phone: '13900000002', password: '', verify_code });
  expect(await login('000000')).toMatchObject({ code: 103, error: '验证码错误' });
  // The wrong attempt before has not used the code up; this login does, so the same code fails on
  // the next line.
  expect((await login(CODE)).code).toBe(1);
  expect((await login(CODE)).code).toBe(103);
});

it('sends a fresh code by text message', async () => {
  const texts: string[] = [];
  // A service of its own, without `fixedCode`, so the code has to be read from the message that is
  // caught here instead of being sent.
  const other = await startService({ settings: { sendText: (...message) => texts.push(message.join(' ')) } });
  const phone = device(other.address);
  await phone.call('/user/verify_code', { phone: '13900000003' });
  // The number at the start shows that the message goes to the phone that asked; the group takes
  // the four digits after 验证码.
  const verify_code = /^13900000003 .*验证码 (\d{4})，/.exec(texts.join())?.[1];
  expect((await phone.call('/user/login', { phone: '13900000003', password: '', verify_code })).code).toBe(1);
  await other.close();
});

it('signs one other device in by an identity card, and no further one', async () => {
  const owner = device(service.address);
  const { guid } = (await owner.call('/user/user_info')).data.user;
  // Asking again must give the same signature while it is unused, so a card already on show stays
  // valid.
  const issue = async () => (await owner.call('/user/identity_card')).data.qr_login_signature;
  const qr_login_signature = await issue();
  expect(await issue()).toBe(qr_login_signature);
  // Each call makes a new device that knows the guid, so only the signature decides whether it
  // gets in.
  const scanned = (signature: string) => device(service.address, { user_guid: guid, qr_login_signature: signature });

  expect((await scanned('made up').call('/user/user_info', { newlogin: true })).code).toBe(-6);
  const scanner = scanned(qr_login_signature);
  expect((await scanner.call('/user/user_info', { newlogin: true })).data.user.guid).toBe(guid);
  // The scan moves the account as a login does: the owner's device is out from now on.
  expect((await owner.call('/user/user_info')).code).toBe(-6);
  // The signature is spent for other devices, but the device that used it may repeat its request,
  // as the next line shows.
  expect((await scanned(qr_login_signature).call('/user/user_info', { newlogin: true })).code).toBe(-6);
  expect((await scanner.call('/user/user_info', { newlogin: true })).code).toBe(1);
});

it('keeps one ledger behind top-up, purchase, histories and withdrawal', async () => {
  const phone = device(service.address);
  const me = async () => (await phone.call('/user/user_info')).data.user;
  const before = await me();
  const found = (await phone.call('/video/search', { keyword: '', sort: 'default', long: true })).data.list;
  // A price above half the balance leaves too little for a second purchase. With 1000 and a film
  // at 600, 400 remain, so any other film above 400 serves as `dear`.
  const film = found.find((each: { price: number }) => each.price > before.balance / 2 && each.price <= before.balance);
  const dear = found.find(
    (each: { price: number; hash: string }) => each.price > before.balance - film.price && each.hash !== film.hash,
  );

  expect((await phone.call('/video/buy', { hash: film.hash })).code).toBe(1);
  expect(await phone.call('/video/buy', { hash: dear.hash })).toMatchObject({ code: 201, error: '余额不足，请先充值' });
  // The rest no longer covers this film either, so 204 instead of 201 shows that ownership is
  // looked at before the balance.
  expect((await phone.call('/video/buy', { hash: film.hash })).code).toBe(204);
  const after = await me();
  expect(after.balance).toBe(before.balance - film.price);
  // Withdrawable and locked money together make up the balance; a new kind of booking has to keep
  // this sum.
  expect(after.balance).toBe(after.withdrawable_balance + after.locked_balance);
  expect((await phone.call('/video/info', { hash: film.hash })).data.video.ext_info.is_buy).toBe(1);
  expect((await phone.call('/video/buy_list', { long: true })).data.records).toMatchObject([
    { pay_price: film.price, video: { hash: film.hash } },
  ]);
  const { income_order_list } = (await phone.call('/income/income_order_list')).data;
  expect(income_order_list[0]).toMatchObject({ money: film.price, from_id: 1, description: `购买视频：${film.title}` });

  // The order is paid on its page, which nobody else may press.
  const order = (await phone.call('/order/create', { plan_id: 0, payment: 1, money: 50_000 })).data;
  // Asks afresh each time, because `pay_time` stays 0 until the order has been paid.
  const status = async () => (await phone.call('/order/status', { order_number: order.order.order_number })).data.order;
  expect((await status()).pay_time).toBe(0);
  // The page's own origin is required, so a form on another site cannot pay the order.
  expect((await fetch(order.pay_url, { method: 'POST', headers: { origin: 'http://evil.example' } })).status).toBe(403);
  const press = () => fetch(order.pay_url, { method: 'POST', headers: { origin: service.address } });
  expect((await press()).status).toBe(200);
  // Pressing twice succeeds both times but must credit once: the balance checked below has grown
  // by 50,000, not 100,000.
  expect((await press()).status).toBe(200);
  expect((await status()).pay_time).toBeGreaterThan(0);
  const rich = await me();
  expect(rich).toMatchObject({ balance: after.balance + 50_000, first_pay: false, vip_level: 1 });
  expect((await phone.call('/user/audit_list')).data.records[0]).toMatchObject({
    audit_amount: 25_000,
    status: 'pending',
  });

  // Nothing leaves for the NX wallet at night, so it is noon in Beijing from here on.
  await control('clock', { now: new Date().setUTCHours(4, 0) });
  // The balance covers 40,000 after the top-up, so 201 comes from the withdrawable part, which the
  // top-up did not raise.
  expect((await phone.call('/user/withdrawal2', { money: 40_000, pay_type: 'nxpay' })).code).toBe(201);
  await phone.call('/order/open_vip', { plan: '3' });
  const free = await me();
  // Plan 3 raises the level but leaves the locked money locked. It has to come before plan 2,
  // which frees everything and would hide that.
  expect(free).toMatchObject({ vip_level: 3, withdrawable_balance: after.withdrawable_balance });
  await phone.call('/order/open_vip', { plan: '2' });
  // Read again after the purchase, so that the price of the plan does not enter the withdrawal's
  // sum.
  const freed = await me();
  expect(freed.withdrawable_balance).toBe(freed.balance);
  expect((await phone.call('/user/withdrawal2', { money: 20_000, pay_type: 'nxpay' })).code).toBe(1);
  // The fee comes out of the amount, not on top: 20,000 leave the balance, 300 are kept and 19,700
  // are paid out.
  expect((await me()).balance).toBe(freed.balance - 20_000);
  expect((await phone.call('/user/withdrawal_list', { pay_type: 'nxpay' })).data.orders).toMatchObject([
    { price: 20_000, service_fee: '300', actual_amount: 19_700, status: 0 },
  ]);
});

it('never takes a plan, an amount or an order that is not the account’s own', async () => {
  const phone = device(service.address);
  const create = (params: object) => phone.call('/order/create', params);
  expect((await create({ plan_id: 4, payment: 8, money: 3800 })).code).toBe(401);
  expect((await create({ plan_id: 0, payment: 3, money: 12_345 })).code).toBe(401);
  expect((await create({ plan_id: 0, payment: 11, money: 20_000 })).code).toBe(401);
  // The same amount passes with payment 4, so the refusal of payment 11 above is not due to the
  // amount alone.
  const { order } = (await create({ plan_id: 0, payment: 4, money: 20_000 })).data;
  // A stranger who knows the order number still gets nothing but 402.
  expect((await device(service.address).call('/order/status', { order_number: order.order_number })).code).toBe(402);
});

it('puts money into a game and all of it back', async () => {
  const phone = device(service.address);
  const me = async () => (await phone.call('/user/user_info')).data.user;
  const before = await me();
  await phone.call('/game/balance_transfer_to_game', { money: 500, platform_code: 'YF' });
  expect((await me()).balance).toBe(before.balance - 500);
  expect((await phone.call('/game/game_balance', { platform_code: 'YF' })).data.transferable).toBe('5.00');
  // One more than the 500 inside the game is refused and moves nothing, so the next call still
  // finds all 500.
  expect((await phone.call('/game/game_transfer_to_balance', { money: 501, platform_code: 'YF' })).code).toBe(201);
  expect((await phone.call('/game/game_transfer_all_to_balance')).data.total_money).toBe(500);
  // The locked part is compared too: money must not become withdrawable by a trip through a game.
  expect(await me()).toMatchObject({ balance: before.balance, locked_balance: before.locked_balance });
});

it('takes a picture, a whole video and a video in parts', async () => {
  const phone = device(service.address);
  const form = new FormData();
  form.append('file', new Blob([new Uint8Array([0xff, 0xd8, 0xff, 0xe0, 1, 2, 3])]), 'a.jpg');
  const picture = await phone.send('/community/upload', form);
  expect(picture.data.path).toMatch(/^\/upload\/[0-9a-f]{32}\.jpg$/);
  expect((await (await fetch(service.address + picture.data.path)).arrayBuffer()).byteLength).toBe(7);
  const text = new FormData();
  text.append('file', new Blob(['<svg onload=alert(1)>']), 'a.jpg');
  // Both files are called a.jpg, but this one holds SVG text, so 213 shows that the content is
  // checked and not just the name.
  expect((await phone.send('/community/upload', text)).code).toBe(213);

  expect((await phone.send('/video/upload', 'film')).data.md5).toMatch(/^[0-9a-f]{32}$/);
  // Here the md5 only names the upload that its parts belong to; a random value does, and the
  // service answers with the same one.
  const md5 = randomUUID();
  await phone.call('/video/upload_create', { md5, size: 5, chunk_size: 3, action: 'create' });
  const part = (index: number, body: string) =>
    phone.send('/video/upload_part', body, { 'file-md5': md5, 'chunk-index': String(index) });
  // Five bytes in chunks of three make parts of 3 and 2. The last is sent first, so completing
  // fails with -1 until part 0 has come, and a failed attempt loses nothing.
  expect((await part(1, 'lm')).code).toBe(1);
  expect((await phone.call('/video/upload_complete', { md5, chunk_count: 2 })).code).toBe(-1);
  expect((await part(0, 'fil')).code).toBe(1);
  expect((await phone.call('/video/upload_complete', { md5, chunk_count: 2 })).data.md5).toBe(md5);
  const publish = { title: '一', category: -1, md5, tags: ['日常'], price: 0, preview_time: 30 };
  expect((await phone.call('/video/add', publish)).code).toBe(1);
  // One upload makes one video: publishing the same md5 again gives 902, and the list below holds
  // a single entry.
  expect((await phone.call('/video/add', publish)).code).toBe(902);
  expect((await phone.call('/video/my', { long: false })).data.list).toMatchObject([{ title: '一', check: -1 }]);
});

it('counts an invited phone once, and as a paying member only when it has paid', async () => {
  const agent = device(service.address);
  const { id } = (await agent.call('/user/user_info')).data.user;
  // Gives, in order, invited, paying, earned in all, rows in the details, and rows with a
  // `vip_time`, so that totals and details are checked against each other.
  const figures = async () => {
    const { recommend_total, recommend_vip_total, all_total } = (await agent.call('/income/my')).data;
    const { list } = await agent.call('/income/details');
    const payers = list.filter((each: { vip_time: number }) => each.vip_time > 0);
    return [recommend_total, recommend_vip_total, all_total, list.length, payers.length];
  };
  // The agent's id travels in the friend's identity, and the friend's first call is enough to
  // count the invitation.
  const friend = device(service.address, { agent: String(id) });
  await friend.call('/gift/use', { key: 'YUNFAN2025' });
  expect(await figures()).toEqual([1, 0, 0, 1, 0]);
  // The same phone with a new guid, as after a reinstall, must not count as a second invitation.
  await device(service.address, { ...friend.identity, user_guid: randomUUID() }).call('/user/user_info');
  expect(await figures()).toEqual([1, 0, 0, 1, 0]);
  await control('account', { guid: friend.identity.user_guid, add_money: 10_000 });
  await friend.call('/order/open_vip', { plan: 1 });
  expect(await figures()).toEqual([1, 1, 1520, 1, 1]);
  const messages = (await agent.call('/message/list')).data.list.map((each: { message: string }) => each.message);
  // Newest first, and exactly three: the second account on the friend's phone brought no further
  // message.
  expect(messages).toEqual([
    expect.stringContaining('推广返利 ¥15.20 已到钱包'),
    expect.stringContaining('接受了你的邀请'),
    expect.stringContaining('欢迎来到云帆'),
  ]);
});
