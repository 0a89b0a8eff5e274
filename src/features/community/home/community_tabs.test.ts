/*
 * Checks where boards land among the fixed tabs for a mixed catalogue, for a name with spaces
 * around it, and for an empty catalogue. Ids start at 1 because communityTabs drops lower ones.
 */
import { expect, it } from 'vitest';
import { CommunityCategory } from '@/domain/models/community';
import { communityTabs } from './community_tabs';

it.each([
  [['推荐', '最新', '小说', '同城', '其他'], '关注 推荐 热门 最新 小说 交流 发现 同城 其他'],
  [['同城', '连载小说', ' 推荐 '], '关注  推荐  热门 连载小说 交流 发现 同城'],
  [[], '关注 热门 交流 发现'],
])('the boards stand among the fixed tabs', (names, tabs) => {
  const boards = names.map((name, at) => CommunityCategory.of({ id: at + 1, name }));
  expect(
    communityTabs(boards)
      .map(({ name }) => name)
      .join(' '),
  ).toBe(tabs);
});
