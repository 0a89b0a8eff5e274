/*
 * Numbers the groups of long videos by their place in one list, so moving a name changes its id.
 */
import type { Category } from '../types';

const names = ['风光', '旅行', '美食', '音乐', '科普', '手艺', '萌宠', '运动', '游戏', '动画'] as const;

export type CategoryName = (typeof names)[number];

/** Groups of long videos. */
export const categories: Category[] = names.map((name, index) => ({ id: index + 1, name }));

export const categoryId = (name: CategoryName): number => names.indexOf(name) + 1;
