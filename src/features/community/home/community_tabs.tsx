/*
 * Merges the service's boards with the client's own tabs into one ordered list. The table of rows
 * sets the order: a fixed row yields one tab, a matching row takes the boards it accepts out of
 * those that remain, and the last row takes the rest. Each tab carries the page function of its
 * row, so whoever draws it need not know its kind.
 */
import type { ReactNode } from 'react';
import { followBoard, hotBoard } from '@/data/repositories/thread_list_repository';
import { CommunityCategory } from '@/domain/models/community';
import { isNovelCategory } from '@/domain/models/novel';
import { ActivityFeed } from '../feed/activity_feed';
import { DiscoverFeed } from '../feed/discover_feed';
import { ThreadHotListPage } from '../feed/thread_hot_list_page';
import { NovelHall } from '../novel/novel_hall';
import { ThreadListPage } from '../thread_list/thread_list_page';

type Page = (tab: CommunityCategory, lookAround: () => void) => ReactNode;

interface Row {
  /** One tab of the client's own, or all of the service's boards that no row above has taken. */
  of: { id: number; name: string } | ((board: CommunityCategory) => boolean);
  page: Page;
}

export interface CommunityTab extends CommunityCategory {
  page: Page;
}

export const discoverFeed = -5;

const posts: Page = (tab, lookAround) => <ThreadListPage category={tab} onLookAround={lookAround} />;
/**
 * Trims for the comparison alone: ' 推荐 ' fills the 推荐 row, but the tab keeps its name with the
 * spaces.
 */
const named = (name: string) => (board: CommunityCategory) => board.name.trim() === name;

/** From left to right. */
const rows: readonly Row[] = [
  { of: { id: followBoard, name: '关注' }, page: posts },
  { of: named('推荐'), page: posts },
  { of: { id: hotBoard, name: '热门' }, page: () => <ThreadHotListPage /> },
  { of: named('最新'), page: posts },
  { of: isNovelCategory, page: ({ id }) => <NovelHall board={id} /> },
  { of: { id: -4, name: '交流' }, page: () => <ActivityFeed /> },
  { of: { id: discoverFeed, name: '发现' }, page: () => <DiscoverFeed /> },
  { of: () => true, page: posts },
];

/** The service's boards, in its order, among the client's own tabs. */
export function communityTabs(catalogue: readonly CommunityCategory[]): CommunityTab[] {
  // Shrinks as the rows are walked, so a board goes to the first row that accepts it. From 推荐, 同城
  // and 小说 the tabs become 关注 推荐 热门 小说 交流 发现 同城; a row that finds no board, here 最新, leaves no
  // gap.
  let boards = catalogue.filter(({ id }) => id >= 1);
  return rows.flatMap(({ of, page }) => {
    if (typeof of === 'object') return { ...CommunityCategory.of(of), page };
    const taken = boards.filter(of);
    boards = boards.filter((board) => !taken.includes(board));
    return taken.map((board) => ({ ...board, page }));
  });
}
