/*
 * Feeds small JSON objects to the AI drama readers and checks what comes back, from single loose
 * values up to details, offers and histories. A reader gives a record, gives undefined when the id
 * is unusable, or throws `AiDramaApiException` when a whole answer is of no use. The bases `drama`
 * and `offer` are valid by themselves, so a case shows the effect of the keys it changes. Where
 * `toMatchObject` is used, fields that a case leaves out are not checked.
 */
import { describe, expect, test } from 'vitest';
import type { JsonObject } from '../../parse';
import { AiDramaAdPlacements } from './ads';
import { AiDramaApiException, AiDramaBuyInfo, AiDramaComment, AiDramaPlayInfo, aiDramaResponseData } from './answers';
import { AiDramaBannerItem } from './banner';
import { AiDramaChannel } from './channel';
import { AiDramaDetail, AiDramaEpisode } from './detail';
import { AiDrama, AiDramaAuthor, AiDramaPage } from './drama';
import { AiDramaJson } from './json';
import { AiDramaBuyRecord, AiDramaHistory } from './records';

/**
 * The id 1 keeps `tryParse` from giving undefined, which the `!` relies on; a case that passes its
 * own id replaces it.
 */
const drama = (json: object) => AiDrama.tryParse({ id: 1, ...json })!;

// Fractions are cut and not rounded, and a negative number stays negative, so the records have to
// turn away ids below 1 themselves.
test.each([
  [' 12 ', 12],
  [12.9, 12],
  ['7.8', 7],
  ['-3', -3],
  ['0x10', 0],
  ['', 0],
  [true, 0],
  [Number.POSITIVE_INFINITY, 0],
])('%j is read as the number %i', (value, number) => expect(AiDramaJson.toInt(value)).toBe(number));

test.each([
  [[1, '1', 'TRUE ', true], true],
  [[0, '0', 'yes', null], false],
])('%j all mean %s', (values, truth) => {
  for (const value of values) expect(AiDramaJson.toBool(value)).toBe(truth);
});

describe('a drama', () => {
  test('without an id is left out of its list', () => {
    expect(AiDrama.parseList([{ id: 0 }, { id: '-3' }, { id: 'abc' }, {}, 5, { id: '4' }])).toMatchObject([{ id: 4 }]);
  });

  // Conflicting keys show which one wins: `finish_status` 0 outweighs `is_finished` true. A plain
  // `cover` also sets `hasPayMode`, which `cover_v` does not.
  test.each([
    [
      { cover: 'a', cover_v: 'b' },
      { cover: 'a', coverHorizontal: 'a', hasPayMode: true },
    ],
    [{ cover_v: 'b' }, { cover: 'b', coverHorizontal: '', hasPayMode: false }],
    [{ finish_status: 0, is_finished: true }, { isFinished: false }],
    [{ is_finished: true }, { isFinished: true }],
    [{ badges: ['new', 'hot', 'new', 'HOT', 5, 'constructor'] }, { badges: ['new', 'hot'] }],
    [{ tags: ['都市', { id: 3, name: '悬疑' }, { id: 0, name: '无' }] }, { tags: ['都市', '悬疑', '无'] }],
  ])('%j', (json, fields) => expect(drama(json)).toMatchObject(fields));

  test.each([
    [{ finish_status: 1, total_episodes: 80 }, '全80集'],
    [{ cover: 'a', episode_count: 12 }, '已上线12集'],
    [{ episode_updated: 12 }, '更新至12集'],
  ])('%j has the line %s', (json, line) => expect(AiDrama.episodeCountLabel(drama(json))).toBe(line));

  test.each([
    [{ pay_mode: 1 }, true],
    [{ cover: 'a' }, true],
    [{}, false],
    [{ pay_mode: 3 }, false],
  ])('%j is sold: %s', (json, paid) => expect(AiDrama.isPaid(drama(json))).toBe(paid));

  test('has an author only when somebody can be named', () => {
    expect(AiDramaAuthor.isAvailable(drama({ author: { user_id: 5, user_name: '  ' } }).author)).toBe(false);
    expect(AiDramaAuthor.isAvailable(drama({ author: { user_id: 5, user_name: '暖暖' } }).author)).toBe(true);
  });
});

test('episodes stand in order, the first of each number; the newer key says what is open', () => {
  // Number 3 comes first and again as id 9, which is dropped as the later one; number 0 is no
  // episode at all.
  const list = [
    { id: 3, episode_no: 3, is_unlocked: false, is_buy: true },
    { id: 1, episode_no: 1, is_buy: false },
    { id: 9, episode_no: 3 },
    { id: 2, episode_no: 2, is_free: true },
    { id: 4, episode_no: 0 },
  ];
  const episodes = AiDramaEpisode.parseList(list);
  // Episode 3 has `is_unlocked` false, which overrides `is_buy` true. Episode 2 counts as flagged
  // through `is_free` alone.
  expect(episodes.map(({ id, isBuy, hasAccessFlags }) => [id, isBuy, hasAccessFlags])).toEqual([
    [1, false, false],
    [2, false, true],
    [3, false, true],
  ]);
  // Without flags episode 1 is free by its number, episode 2 is marked free, and episode 3 is
  // flagged but neither free nor unlocked, so it has a price.
  expect(episodes.map(AiDramaEpisode.isPriced)).toEqual([false, false, true]);
});

test('a detail takes marks and the place to go on from its own keys, and is nothing without its drama', () => {
  expect(AiDramaDetail.tryParse({ drama: { id: 0 }, episodes: [{ id: 1, episode_no: 1 }] })).toBeUndefined();
  // With no `history` key the place comes from `resume`, and its position -4 is raised to 0.
  const resume = { episode_no: 8, position: -4 };
  expect(AiDramaDetail.tryParse({ drama: { id: 7, is_like: 1 }, is_like: 0, resume })).toMatchObject({
    drama: { isLike: false, isFavorite: false },
    resume: { episodeNo: 8, progressSec: 0 },
  });
});

// The id is tried before the number: id 2 wins over number 1, the unknown id 99 falls back to
// number 3, and number 9 finds nothing.
test.each([
  [{ episode_id: 2, episode_no: 1 }, 2],
  [{ episode_id: 99, episode_no: 3 }, 3],
  [{ episode_no: 9 }, undefined],
])('%j goes on at episode %s', (history, number) => {
  const episodes = [1, 2, 3].map((id) => ({ id, episode_no: id }));
  const detail = AiDramaDetail.tryParse({ drama: { id: 7 }, episodes, history })!;
  expect(AiDramaDetail.resumeEpisode(detail)?.episodeNo).toBe(number);
  // 0 lies before the first episode and gives index 0; 99 lies past the last and gives index 2.
  expect([0, 2, 99].map((wanted) => AiDramaDetail.indexOf(detail, wanted))).toEqual([0, 1, 2]);
});

test('advertisements stand once in each place, and only those that are to be shown', () => {
  const ad = {
    id: 1,
    show: true,
    status: 0,
    advertisement_type: 1,
    image_url: 'a',
    display_position: 'ai_drama_banner',
  };
  // Each entry breaks one condition for being shown and leaves the others met.
  const hidden = [{ show: false }, { status: 1 }, { image_url: ' ' }, { advertisement_type: 2 }];
  const feed = { display_position: 'ai_drama_recommend_page' };
  // The padded position is trimmed and so repeats id 1 in the banner place. The third has that id
  // too but stays, because duplicates are dropped per place.
  const ads = [ad, { ...ad, display_position: ' ai_drama_banner ' }, { ...ad, ...feed }];
  // Hidden entries get ids from 2 on; with id 1 they could vanish as duplicates and the test would
  // pass without the filter.
  const answer = { code: 1, data: { ads: [...ads, ...hidden.map((each, at) => ({ ...ad, id: at + 2, ...each }))] } };
  const { bannerAds, feedAds } = AiDramaAdPlacements.fromResponse(answer)!;
  expect([bannerAds.length, feedAds.length]).toEqual([1, 1]);
});

test('a list that is none is an empty page; a channel stands once', () => {
  expect(AiDramaPage.parse([{ id: 1 }], AiDrama.tryParse)).toEqual({ list: [], total: 0, hasMore: false });
  // The second entry of id 2 has no name and loses to the first.
  const channels = AiDramaChannel.parseList({ list: [{ id: 2, name: 'a' }, { id: 2 }, { id: 3, is_default: 1 }] });
  expect(channels).toEqual([
    { id: 2, name: 'a', isDefault: false },
    { id: 3, name: '', isDefault: true },
  ]);
});

const episode = { id: 4, episode_no: 4 };
/**
 * A complete offer that is accepted, so a refusal below comes from the one key that was changed.
 */
const offer = { mode: 1, episode, you_price: 80, price: 100, balance_enough: true, you_discount: 0.8 };
const success = (data: unknown) => ({ code: 1, data });

/**
 * A code from the service is passed on, as -4 is; without one, or when a successful answer has
 * unusable data, the code is `noAnswer`, -66. `locked: 0` is refused because the flag must be a
 * real boolean, and 'abc' as a discount becomes NaN, which fails both range checks.
 */
const refusals: [read: (answer: JsonObject) => unknown, answer: JsonObject, code: number, error: string][] = [
  [aiDramaResponseData, { code: 1 }, -66, '返回数据异常'],
  [aiDramaResponseData, { code: -4 }, -4, '请求失败，请稍后重试'],
  [aiDramaResponseData, { error: '断网' }, -66, '断网'],
  [AiDramaPlayInfo.fromResponse, success({ episode, locked: 0 }), -66, '播放数据异常'],
  [AiDramaPlayInfo.fromResponse, success({ episode, locked: false }), -66, '没有播放地址'],
  ...[{ you_discount: 0 }, { you_discount: 1.5 }, { you_discount: 'abc' }, { you_price: '80' }, { mode: 3 }].map(
    (wrong): (typeof refusals)[0] => [
      AiDramaBuyInfo.fromResponse,
      success({ ...offer, ...wrong }),
      -66,
      '购买信息异常，请重试',
    ],
  ),
];
test.each(refusals)('%o refuses %j', (read, answer, code, error) => {
  expect(() => read(answer)).toThrow(AiDramaApiException);
  // `code` is compared as well as the text, since callers can tell refusals apart by it.
  expect(() => read(answer)).toThrow(expect.objectContaining({ code, error }));
});

test('a locked film has no address, and a discount has its words', () => {
  expect(AiDramaPlayInfo.fromResponse(success({ episode, locked: true, hash: 'a' }))).toMatchObject({ hash: '' });
  // 0.85 times 10 gives 8.5, and 0.8 gives "8.0", which `Number` shortens to 8. A missing discount
  // is read as 1.
  const labels = [0.8, 0.85, 1, undefined].map((you_discount) =>
    AiDramaBuyInfo.discountLabel(AiDramaBuyInfo.fromResponse(success({ ...offer, you_discount }))),
  );
  expect(labels).toEqual(['会员8折', '会员8.5折', '实付价', '实付价']);
});

test('comments name somebody in every case', () => {
  // No `commit_user` at all means the account is gone; one without a name gets the general word.
  const names = [{}, { commit_user: {} }, { commit_user: { username: '麦子' } }].map(
    (json) => AiDramaComment.tryParse({ id: 1, ...json })!.username,
  );
  expect(names).toEqual(['用户已注销', '用户', '麦子']);
});

test('records read both kinds of time, the newer first', () => {
  const history = (json: object) => AiDramaHistory.tryParse({ drama: { id: 1, episode_count: 12 }, ...json })!;
  // Milliseconds are cut to whole seconds, so the trailing 999 does not round up.
  expect(history({ update_time: 1_700_000_000_999, updated_at: 5 }).updatedSeconds).toBe(1_700_000_000);
  // A null `update_time` still takes precedence, giving 0 and not the 5 of `updated_at`.
  expect(history({ update_time: null, updated_at: 5 }).updatedSeconds).toBe(0);
  expect(AiDramaHistory.progressLabel(history({ episode_no: 0 }))).toBe('看到第1集 / 共12集');
  const bought = (json: object) =>
    AiDramaBuyRecord.boughtLabel(AiDramaBuyRecord.tryParse({ drama: { id: 1 }, ...json })!);
  expect([bought({ bought_count: 5 }), bought({ is_whole_bought: '1' })]).toEqual(['已购5集', '已购整部']);
});

test('a recommended drama takes what it lacks from its detail: tags, author and price', () => {
  // The second entry of drama 1 is dropped as a repeat, and drama 2 because its cover is blank.
  const items = AiDramaBannerItem.parseList([
    { drama_id: 1, cover: 'a', tags: ['江湖'] },
    { drama_id: 1, cover: 'b' },
    { drama_id: 2, cover: ' ' },
    { drama_id: 3, cover: 'c' },
  ]);
  expect(items.map(({ drama }) => [drama.id, drama.cover])).toEqual([
    [1, 'a'],
    [3, 'c'],
  ]);
  const detail = drama({ pay_mode: 2, tags: ['科幻'], author: { user_id: 2, user_name: '阿岚' } });
  const cards = items.map((item) => AiDramaBannerItem.toCardDrama(item, detail));
  // The first entry keeps its own tags; the one for drama 3 came without and takes those of the
  // detail.
  expect(cards.map(({ tags }) => tags)).toEqual([['江湖'], ['科幻']]);
  expect(cards.map(AiDrama.isPaid)).toEqual([true, true]);
  // Without a detail no price is known, and the entry's cover is handed on as `cover_v` and
  // `cover_h`, so it does not make the drama count as sold.
  expect(AiDrama.isPaid(AiDramaBannerItem.toCardDrama(items[0]!))).toBe(false);
});
