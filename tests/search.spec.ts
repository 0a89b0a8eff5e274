/*
 * Takes one person through the search page in a single long test: rankings before the first
 * search, a refused search, an empty one, two that overtake each other, the filters and the
 * history. Service rules make one chosen answer fail or come late, and the expected titles are
 * worked out from the service's own content. The steps build on each other, since the history at
 * the end shows what was searched before.
 */
import { creators, longVideos } from '../service/content';
import { expect, test } from './support/client';

test('words lead to films, a failed search to the next one, and a late answer never under another word', async ({
  client,
  page,
  phone,
  service,
}) => {
  await client.openHome(page);
  await phone.open('/search');
  const search = page.getByTestId('search_page');
  const field = search.getByPlaceholder('请输入关键词');
  const results = search.getByRole('tabpanel').first().getByRole('article');
  const find = async (words: string) => {
    await field.fill(words);
    await field.press('Enter');
  };

  // Before anything was searched: the day's best films and people.
  const rankings = search.getByRole('region', { name: '热门榜单' });
  await rankings.getByRole('listitem').first().tap();
  await expect(page.getByTestId('long_video_page')).toBeVisible();
  await phone.back();
  await rankings.getByRole('tab', { name: '明星榜' }).tap();
  await expect(rankings.getByText(/粉丝$/).first()).toBeVisible();

  // The rule is spent on 山, so the next word gets a real answer.
  await service.rule({ path: '/video/search', code: 0, error: '搜索太频繁', times: 1 });
  await find('山');
  await expect(search.getByRole('alert')).toContainText('视频加载失败：搜索太频繁');
  await find('没有这样的片子');
  await expect(search.getByText('未能搜索到“没有这样的片子”相关的内容')).toBeVisible();

  // Only one request is held up, that for 猫, so 海 overtakes it; the older answer must not replace
  // the newer results when it comes.
  await service.rule({ path: '/video/search', delay: 600, times: 1 });
  await find('猫');
  await find('海');
  const matches = longVideos.filter(({ title, tags, creatorId }) =>
    [title, ...tags, creators.find(({ id }) => id === creatorId)!.name].some((words) => words.includes('海')),
  );
  await expect(results.getByRole('heading').first()).toHaveText(matches[0]!.title);
  // sort reorders matches in place, so the check against matches[0] in content order has to come
  // first.
  const mostPlayed = matches.sort((a, b) => b.played - a.played)[0]!.title;

  await search.getByRole('button', { name: '筛选' }).tap();
  await search.getByRole('button', { name: '播放最多' }).tap();
  await search.getByRole('button', { name: '确定' }).tap();
  await expect(results.getByRole('heading').first()).toHaveText(mostPlayed);
  await search.getByRole('tab', { name: '短视频' }).tap();
  await search.getByTestId('short_video_card').nth(2).getByRole('button').first().tap();
  await expect(page.locator('[data-entry="/shortvideo_player"]')).toBeVisible();
  await phone.back();

  // The back before this one left the player; this one leaves the search page.
  await phone.back();
  // Two of them would have two of each button.
  await expect(search).toHaveCount(0);
  await phone.open('/search');
  const history = search.getByRole('region', { name: '搜索历史' });
  await expect(history.getByRole('listitem').first()).toHaveText('海');
  await history.getByRole('button', { name: '清空' }).tap();
  await page.getByRole('button', { name: '确定' }).tap();
  await expect(history).toHaveCount(0);
});
