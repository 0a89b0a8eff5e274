/*
 * Runs the drama operations against one real service: buying a single episode, buying a whole
 * drama, and commenting. The service is started once and shared by the tests, so each test makes
 * devices of its own and looks for a drama that suits it. Money, membership and reviews are
 * changed through the service's control address, everything else through the calls a phone makes.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type RunningService, startService } from './server';
import { device } from './testing/caller';

let service: RunningService;
beforeAll(async () => {
  service = await startService();
});
afterAll(() => service.close());

type Drama = { id: number; pay_mode: 1 | 2 };
type Episode = { id: number; episode_no: number; hash: string; price: number; is_unlocked?: boolean; is_buy?: boolean };

/**
 * Goes through the pages of new dramas until one has the wanted pay_mode and at least two episodes
 * without a hash, which is how a locked episode shows. Two are needed so that a test can buy one
 * and see that the other stays locked.
 */
async function findDrama(phone: ReturnType<typeof device>, pay_mode: 1 | 2) {
  for (let page = 1; ; page++) {
    const { list, has_more } = (await phone.call('/ai_drama/new', { page })).data;
    for (const { id } of list.filter((each: Drama) => each.pay_mode === pay_mode)) {
      const { episodes } = (await phone.call('/ai_drama/detail', { drama_id: id })).data;
      const locked = episodes.filter(({ hash }: Episode) => hash === '') as Episode[];
      if (locked.length > 1) return { drama_id: id as number, locked };
    }
    if (!has_more) throw new Error('no such drama');
  }
}

it('gives the film of an episode only to those who bought it', async () => {
  const phone = device(service.address);
  const { drama_id, locked } = await findDrama(phone, 1);
  const [first, second] = locked as [Episode, Episode];
  const play = async (episode: Episode) =>
    (await phone.call('/ai_drama/play', { drama_id, episode_id: episode.id })).data;
  expect(await play(first)).toMatchObject({ locked: true, hash: '' });

  const offer = (await phone.call('/ai_drama/buy/info', { drama_id, episode_id: first.id })).data;
  expect(offer).toMatchObject({ mode: 1, price: first.price, you_price: first.price, balance_enough: true });
  const buy = (you_price: number) => phone.call('/ai_drama/buy', { drama_id, episode_id: first.id, you_price });
  // The price sent along has to be the one on offer: one less is refused with -4, and the same
  // call with the exact price then succeeds.
  expect((await buy(first.price - 1)).code).toBe(-4);
  expect((await buy(first.price)).code).toBe(1);
  expect(await play(first)).toMatchObject({ locked: false, hash: expect.stringMatching(/^[0-9a-f]{32}$/) });
  // Mode 1 sells one episode at a time, so the next one stays locked.
  expect((await play(second)).locked).toBe(true);
  expect((await phone.call('/ai_drama/my/paid_list', { page: 1 })).data.list).toMatchObject([
    { drama: { id: drama_id }, bought_episode_count: 1, is_whole_bought: false },
  ]);
  // Playing the episode also put it into the drama's history.
  expect((await phone.call('/ai_drama/detail', { drama_id })).data.history).toMatchObject({ episode_id: first.id });
});

it('shows a new comment to its author alone until it was reviewed', async () => {
  const [author, other] = [device(service.address), device(service.address)];
  const { drama_id } = await findDrama(author, 1);
  await author.call('/ai_drama/comment/add', { drama_id, content: '等更新' });
  const newest = async (phone: typeof author) =>
    (await phone.call('/ai_drama/comment/list', { drama_id })).data.comments[0];
  expect(await newest(author)).toMatchObject({ content: '等更新', verify: 0 });
  expect(await newest(other)).not.toMatchObject({ content: '等更新' });
  await fetch(`${service.address}/_control/account`, {
    method: 'POST',
    body: JSON.stringify({ guid: author.identity.user_guid, review: 'approved' }),
  });
  expect(await newest(other)).toMatchObject({ content: '等更新', verify: 1 });
});

it('sells a whole drama at once, cheaper to members, and never without the money', async () => {
  const phone = device(service.address);
  const { drama_id, locked } = await findDrama(phone, 2);
  // Changes the account of this phone alone, found by its guid.
  const change = (more: object) =>
    fetch(`${service.address}/_control/account`, {
      method: 'POST',
      body: JSON.stringify({ guid: phone.identity.user_guid, ...more }),
    });
  const offer = async () => (await phone.call('/ai_drama/buy/info', { drama_id, episode_id: locked[0]!.id })).data;
  const before = await offer();
  expect(before).toMatchObject({ mode: 2, balance_enough: false, you_discount: 1 });
  // The price is right this time, so it is the missing money that gets the -4.
  expect((await phone.call('/ai_drama/buy', { drama_id, you_price: before.you_price })).code).toBe(-4);

  await change({ vip_level: 1, add_money: 100_000 });
  // Asked again, since the membership changes the price that has to be sent.
  const after = await offer();
  expect(after).toMatchObject({ unlock_episode_count: locked.length, balance_enough: true, you_discount: 0.8 });
  expect((await phone.call('/ai_drama/buy', { drama_id, you_price: after.you_price })).code).toBe(1);
  const { episodes, is_whole_bought } = (await phone.call('/ai_drama/detail', { drama_id })).data;
  expect(is_whole_bought).toBe(true);
  // is_buy counts just for episodes that come without is_unlocked.
  expect(episodes.every((each: Episode) => each.hash !== '' && (each.is_unlocked ?? each.is_buy))).toBe(true);
});
