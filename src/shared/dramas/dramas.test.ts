/*
 * Tests the drama requests, lists, removals and texts against a service started in this process,
 * where rules replace single answers. One signed-in client serves all tests. Mocks, rules and
 * recorded requests are cleared after each, but nothing here resets the viewer marks or what the
 * service has stored, so a new test should choose its dramas with that in mind.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { AiDramaApiRepository, notEnabledText } from '@/core/services/api/api_ai_drama';
import { UserAPI } from '@/core/services/api/api_user';
import { BlocObj } from '@/core/state/bloc_obj';
import { UpdateUserLoginState } from '@/core/state/user_bloc';
import { marks, viewerMarks } from '@/core/state/viewer_marks';
import type { ApiAnswer } from '@/domain/api_answer';
import { ToastService } from '@/kit/toast/toast_service';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { dramas } from '../../../service/content';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { AiDramaFavoriteAction } from './drama_actions';
import { pagesOfDramas } from './drama_pages';
import { favoriteDramas, likedDramas, watchedDramas } from './drama_records';
import { aiDramaFormatHeat, aiDramaFormatTime } from './drama_texts';

let client: InProcess;
// The service has to run before `getInfo` asks it for the user; only then is the login announced
// to the rest of the app.
beforeAll(async () => {
  client = await startInProcess();
  installPhone(createPhone());
  installBlankPages();
  await UserAPI.getInfo();
  BlocObj.user.add(new UpdateUserLoginState(true));
});
// Without clearing the requests, the tests that count them would also see those of earlier tests.
afterEach(async () => {
  vi.restoreAllMocks();
  await client.door.clearRules();
  await client.door.clearRequests();
});
afterAll(() => client.close());

/**
 * The parameters of each recorded request to a path, to check both what was sent and how often.
 */
const asked = async (path: string) => (await client.door.requests(path)).map(({ params }) => params);

test('what cannot succeed is refused here and never sent', async () => {
  const { search, getModuleDramas, getTopicDramas } = AiDramaApiRepository;
  const refusals: [Promise<ApiAnswer>, number, string][] = [
    [getTopicDramas(), -10001, notEnabledText],
    [search('  ', 1), -4, '请输入关键词或选择标签'],
    [search('剧'.repeat(31), 1), -4, '关键词最多30个字符'],
    [search('', 1, 0), -4, '标签参数无效'],
    [getModuleDramas(1, 1, 0, false), -4, '频道或模块参数无效，请返回频道重试'],
  ];
  for (const [answer, code, error] of refusals) expect(await answer).toMatchObject({ code, error });
  // Past the end the answer is a success with an empty list and not a refusal, so a paged list
  // simply ends there. For a search that begins at page 501.
  for (const end of [search('雪', 501), getModuleDramas(1, 11, 1, true)])
    expect(await end).toMatchObject({ code: 1, data: { list: [], has_more: false } });
  // The wildcard takes in the paths of all the calls above.
  expect(await client.door.requests('/ai_drama/*')).toEqual([]);
});

test('the last page of a search ends it, and a search that is off says so', async () => {
  // The service claims that there is more, yet page 500 is the last one that may be asked for, so
  // the repository has to answer false. The keyword must also arrive without its blanks.
  await client.door.rule({ path: '/ai_drama/search', code: 1, data: { list: [], has_more: true }, times: 1 });
  expect(await AiDramaApiRepository.search(' 雪 ', 500)).toMatchObject({ data: { has_more: false } });
  expect(await asked('/ai_drama/search')).toEqual([{ keyword: '雪', page: 500 }]);
  await client.door.rule({ path: '/ai_drama/search', code: -999 });
  expect(await AiDramaApiRepository.search('雪', 1)).toMatchObject({ error: '搜索暂不可用，请稍后重试' });
});

test('a list reaches its end with every drama once', async () => {
  const list = pagesOfDramas(AiDramaApiRepository.getNewDramas);
  await list.refresh();
  // Expecting true each time makes a failed page fail the test instead of letting the loop run on.
  while (!list.state.ended) expect(await list.loadMore()).toBe(true);
  // Compares arrays and not sets, so a drama listed twice would show. The default sort goes by
  // text, which does no harm as both sides use it.
  expect(list.state.items.map(({ id }) => id).sort()).toEqual(dramas.map(({ id }) => id).sort());
});

test('after rows were removed the next page skips none, and they are gone for good', async () => {
  // Only dramas with an episode can be played, and playing is what puts them into the history.
  const watched = dramas.filter(({ episodes }) => episodes.length > 0).slice(0, 10);
  for (const { id, episodes } of watched) await AiDramaApiRepository.playEpisode(id, episodes[0]!.id);
  const { list, choice } = watchedDramas();
  await list.refresh();
  const [first, second] = list.state.items.map(({ drama }) => drama.id) as [number, number];
  // Removed at the service and in the list separately, so the rows behind them move up by two. If
  // pages held 4 rows, loading page 2 would find 2 removed and start at 2 - ceil(2 / 4) = page 1
  // again.
  await AiDramaApiRepository.removeMyHistory({ dramaIds: [first, second] });
  list.removeKeys(new Set([first, second]));
  while (!list.state.ended) await list.loadMore();
  const rest = watched.map(({ id }) => id).filter((id) => id !== first && id !== second);
  // The history lists the latest first, hence the reversed order of playing. Rows that come a
  // second time with a page read again must not appear twice.
  expect(list.state.items.map(({ drama }) => drama.id)).toEqual(rest.reverse());
  choice.dispose();
});

test('favourites go one by one up to the first that gets no answer', async () => {
  const ids = dramas.slice(0, 3).map(({ id }) => id);
  for (const id of ids) expect(await AiDramaFavoriteAction.update(id, true)).toBe(true);
  await client.door.rule({ path: '/ai_drama/unfavorite', code: 500 });
  // This rule is used before the one above, and only once: the first drama is let go, the second
  // meets code 500.
  await client.door.rule({ path: '/ai_drama/unfavorite', code: 1, data: { is_favorite: false }, times: 1 });
  // The second answer becomes undefined and stops the loop, so the third drama is never sent and
  // both keep their marks. That makes two requests for three ids.
  expect(await favoriteDramas().options.remove(ids)).toEqual([ids[0]]);
  expect(ids.map((id) => viewerMarks.get(marks.favouritedDrama(id)))).toEqual([false, true, true]);
  expect(await asked('/ai_drama/unfavorite')).toHaveLength(2);
});

test('a like that is taken back in the list is gone everywhere', async () => {
  const { id } = dramas[0]!;
  // Sets the mark by hand, so that its change to false can only come from the removal.
  viewerMarks.set(marks.likedDrama(id), true);
  expect(await likedDramas().options.remove([id])).toEqual([id]);
  expect(viewerMarks.get(marks.likedDrama(id))).toBe(false);
});

// For -2 the service's own words are ignored; for -4 they are shown trimmed, and blank ones give
// way to the general text.
test.each([
  [{ code: -2, error: '慢一点' }, '操作频繁，请稍后再试'],
  [{ code: -4, error: ' 已下架 ' }, '已下架'],
  [{ code: -4, error: ' ' }, '操作失败，请稍后再试'],
])('a favourite that is answered with %j', async (answer, words) => {
  // Records the words without showing a toast; `afterEach` puts the real method back.
  const said = vi.spyOn(ToastService, 'error').mockImplementation(() => {});
  await client.door.rule({ path: '/ai_drama/favorite', ...answer });
  expect(await AiDramaFavoriteAction.update(dramas[5]!.id, true)).toBeUndefined();
  expect(said.mock.calls).toEqual([[words]]);
});

test('a favourite that worked counts, also when the answer says no more', async () => {
  const { id } = dramas[6]!;
  // The answer holds no `is_favorite`, so the wanted value is returned and marked.
  await client.door.rule({ path: '/ai_drama/favorite', code: 1, data: {} });
  expect(await AiDramaFavoriteAction.update(id, true)).toBe(true);
  expect(viewerMarks.get(marks.favouritedDrama(id))).toBe(true);
});

test('heat and times in short', () => {
  expect([9999, 10_000, 12_345].map(aiDramaFormatHeat)).toEqual(['9999', '1.0万', '1.2万']);
  // Passing a fixed `now` keeps the result independent of the day the test runs. Months count from
  // 0, so 2 is March; the times below fall on the same day, the day before and in the year before.
  const now = new Date(2026, 2, 8, 12).getTime();
  const times = [new Date(2026, 2, 8, 9, 5), new Date(2026, 2, 7, 21, 40), new Date(2025, 11, 31)];
  expect(times.map((time) => aiDramaFormatTime(time.getTime() / 1000, now))).toEqual([
    '今天 09:05',
    '03-07 21:40',
    '2025-12-31',
  ]);
  expect(aiDramaFormatTime(0)).toBe('');
});
