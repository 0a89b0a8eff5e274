/** The community's boards, by the numbers that posts carry. */
export const BOARDS = [
  { id: 1, name: '推荐', show_index: 90 },
  { id: 2, name: '最新', show_index: 80 },
  { id: 3, name: '小说', show_index: 70 },
  { id: 4, name: '同城', show_index: 60 },
  { id: 5, name: '游戏', show_index: 50 },
];

export const Board = { recommended: 1, newest: 2, novels: 3, nearby: 4, games: 5 } as const;
