/**
 * The pages that have not been built yet. Whoever builds one adds it to the route table and takes its line out here;
 * when this file is empty, it goes. The services that are still missing stand in `shared/not_yet.ts`.
 */

/** Route or tab → its title, and what will be there. */
export const notYetPages: Readonly<Record<string, readonly [title: string, content: string]>> = {
  '/game': ['游戏', '分类、活动和最近玩过的游戏'],
  '/game/play': ['游戏', '全屏玩游戏'],
  '/game/activities': ['游戏活动', '进行中的活动'],
  '/live': ['直播', '正在进行的直播'],
  '/lottery': ['彩票', '开奖和投注'],
  '/lottery/review/list': ['开奖记录', '往期开奖号码'],
  '/lottery/help': ['玩法说明', '规则和奖级'],
  '/my/lottery': ['我的彩票', '买过的彩票'],
};
