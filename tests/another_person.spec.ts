/*
 * Runs one test for each entry of a table: the author begins something on this device, then the
 * account changes, and nothing of the old business may reach the new one. Where an entry names a
 * path, its answer is held back until the change is done, so that it arrives in the wrong person's
 * time. The order matters: the request must be under way before the account changes, and the rules
 * are cleared only afterwards. In the end a single page may be open, and no unexpected write may
 * carry the next account's guid.
 */
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from '@playwright/test';
import { writes } from '@/core/services/api/writes';
import { longVideos, novels } from '../service/content';
import { LOGINS } from '../service/world/seeds/seed_logins';
import { atHome, type Client, expect, type PhoneHand, test } from './support/client';
import { filmOf } from './support/films';
import { top } from './support/purse';
import type { ServiceDoor } from './support/service_door';
import { enterCode, signIn, signInElsewhere } from './support/sign_in';

// Called at the top of the file, this triples the time limit of each test below.
test.slow();

interface Hands {
  client: Client;
  page: Page;
  phone: PhoneHand;
  service: ServiceDoor;
}

/**
 * Pages that were left may still be in the document, so the search is limited to the top one, and
 * there to the last match.
 */
const tap = (page: Page, name: string | RegExp) => top(page).getByRole('button', { name }).last().tap();

/** The ways to the account of this device, from somebody who has signed in on it. */
const ways = {
  async 切换账号({ page, phone }: Hands) {
    // This way does not wait for a sign-out: the author is still signed in when the other account
    // is chosen.
    await phone.home();
    await phone.open('/relogin');
    await tap(page, /本机账号/);
    await expect(page.getByText('已切换到本机账号')).toBeVisible();
  },
  async 使用本机账号(hands: Hands) {
    await isSignedOut(hands);
    await tap(hands.page, '使用本机账号');
    await expect(hands.page.getByText('已切换到本机账号')).toBeVisible();
  },
  async 手机号登录(hands: Hands) {
    await isSignedOut(hands);
    await tap(hands.page, '手机号登录');
    await enterCode(hands.page, '13900002468');
    await expect(hands.page.getByText('登录成功')).toBeVisible();
  },
};

async function isSignedOut({ client, page, phone }: Hands): Promise<void> {
  // The same account signs in on another device, which ends the session on this one.
  await signInElsewhere(client, LOGINS.author);
  // A client that has just started does not look yet.
  await expect(async () => {
    // Pausing and resuming are repeated as a pair, because the client notices the lost session on
    // its return. The short limit on the message leaves time for further rounds.
    await phone.lifecycle('paused');
    await phone.lifecycle('resumed');
    await expect(page.getByText('账号已在其他设备登录')).toBeVisible({ timeout: 1000 });
  }).toPass();
}

/**
 * Both must cost something, otherwise there would be no purchase to interrupt. If the content had
 * nothing with a price, the first use of the hash would throw.
 */
const chapter = novels.find(({ price }) => price > 0)!;
const film = longVideos.find(({ price }) => price > 0)!;

interface Beginning {
  /** Its answer is still under way when somebody else goes on. */
  held?: string;
  /**
   * Typed by the keys of the ways, so a misspelt way fails when types are checked.
   */
  way: keyof typeof ways;
  begin: (hands: Hands) => Promise<void>;
}

const begun: Record<string, Beginning> = {
  'a chapter that waits for the balance': {
    held: '/user/user_info',
    way: '使用本机账号',
    async begin({ page, phone }) {
      await phone.open('/novel/detail', { hash: chapter.hash });
      await tap(page, '立即付费解锁');
      await tap(page, '确认购买');
    },
  },
  'a film for which money is fetched': {
    way: '手机号登录',
    async begin({ page, phone }) {
      await phone.open('/longvideo_player', { video_hash: film.hash });
      await tap(page, '立即购买');
      await tap(page, '去充值');
      // No answer is held in this case, so the beginning itself has to wait until the recharge
      // page stands.
      await expect(page.getByTestId('balance')).toBeVisible();
    },
  },
  'an order that the first channel refuses': {
    held: '/order/create',
    way: '使用本机账号',
    async begin({ page, phone, service }) {
      await service.payments({ refusing: [1] });
      await phone.open('/my/recharge');
      await tap(page, /立即支付/);
      await tap(page, '微信');
    },
  },
  'dramas that leave the favourites': {
    held: '/ai_drama/unfavorite',
    way: '切换账号',
    async begin({ page, phone }) {
      await phone.open('/my/favorite');
      await top(page).getByRole('tab', { name: 'AI短剧' }).tap();
      await tap(page, '编辑');
      // Three boxes are ticked because the button carries their number, as in 删除(3).
      for (const at of [0, 1, 2]) await top(page).getByRole('checkbox').nth(at).check();
      await tap(page, '删除(3)');
      await page.getByRole('dialog').getByRole('button', { name: '删除' }).tap();
    },
  },
  'a film that is being sent': {
    held: '/video/upload',
    way: '使用本机账号',
    async begin({ page, phone }) {
      await phone.open('/upload/selectvideo');
      const lake = await filmOf('alpine_lake', 20);
      await phone.pick({ name: '湖.mp4', type: 'video/mp4', data: lake.toString('base64') });
      await tap(page, /^从相册选择/);
      await page.getByLabel('视频标题').fill('早晨的湖，船还没醒');
      await tap(page, '发布');
    },
  },
  'messages that are looked at': {
    held: '/message/not_read',
    way: '手机号登录',
    // Opening the page is enough, as it asks for the unread messages by itself.
    begin: ({ phone }) => phone.open('/msg'),
  },
};

for (const [what, { held, way, begin }] of Object.entries(begun)) {
  test(`${what}: nothing of it reaches whoever comes next (${way})`, async ({ client, page, phone, service }) => {
    const hands = { client, page, phone, service };
    await client.openHome(page);
    // Taken before the author signs in, so this guid belongs to the account that is on the device
    // first. The money makes sure that a stray purchase would not fail for lack of it.
    const { guid: next } = await service.changeViewer({ add_money: 1_000_000 });
    const { balance } = await service.post<{ balance: number }>('account', { phone_of: LOGINS.author });
    // Taking away exactly what was read leaves the author with nothing: a balance of 500 is
    // changed by -500. The purchases then run into the missing money.
    await service.post('account', { phone_of: LOGINS.author, add_money: -balance });
    await signIn(page, phone, 'author');
    await atHome(page);

    // Only the first answer is held. A later request to the same path is answered without delay
    // and would show up below.
    if (held) await service.rule({ path: held, delay: 60_000, times: 1 });
    // The start may already have asked for this path, so the test waits for one request more than
    // were there before.
    const before = held ? (await service.requests(held)).length : 0;
    await begin(hands);
    if (held) await expect.poll(async () => (await service.requests(held)).length).toBeGreaterThan(before);
    // From here on only requests made during or after the change of account are counted.
    await service.clearRequests();
    await ways[way](hands);
    // The late answer may come now, when somebody else is already signed in.
    await service.clearRules();
    await atHome(page);
    // That nothing happens cannot be polled for, so late reactions get a fixed time to show
    // themselves.
    await wait(1500);
    // One entry means that no page of the old business has opened above the home page.
    await expect(page.locator('[data-entry]')).toHaveCount(1);
    const theirs = (await service.requests()).filter(({ device, path }) => {
      const { user_guid } = (device ?? {}) as { user_guid?: string };
      // Reports about advertisements and the sign-in itself are writes too, but they belong to the
      // newcomer.
      return user_guid === next && path in writes && !['/ad/report', '/user/login', '/user/verify_code'].includes(path);
    });
    // Comparing the paths rather than a count makes a failure name the requests that slipped
    // through.
    expect(theirs.map(({ path }) => path)).toEqual([]);
  });
}
