/** The tab index, as events and arguments name it. The bottom bar has an order of its own. */
export const Tab = { longVideo: 0, shortVideo: 1, live: 2, game: 3, community: 4, profile: 5, drama: 6 } as const;
export type Tab = (typeof Tab)[keyof typeof Tab];

interface HomeTab {
  label: string;
  /** Its name in the route table. */
  page: string;
  icon: string;
}

export const homeTabs: Readonly<Record<Tab, HomeTab>> = {
  [Tab.longVideo]: { label: '长视频', page: 'LongVideoPage', icon: 'home' },
  [Tab.shortVideo]: { label: '短视频', page: '/shortvideo', icon: 'iv' },
  [Tab.live]: { label: '直播', page: '/live', icon: 'live' },
  [Tab.game]: { label: '游戏', page: '/game', icon: 'game' },
  [Tab.community]: { label: '社区', page: '/bbs', icon: 'commu' },
  [Tab.profile]: { label: '我的', page: '/my', icon: 'my' },
  [Tab.drama]: { label: 'AI短剧', page: 'AiDramaHomePage', icon: 'drama' },
};

export const isHomeTab = (index: unknown): index is Tab => typeof index === 'number' && Object.hasOwn(homeTabs, index);

/** The tab that shows this page; undefined for every other one. */
export const tabOf = (name: string): Tab | undefined => barOrder.find((tab) => homeTabs[tab].page === name);

/** In the bar, from left to right. */
export const barOrder: readonly Tab[] = [
  Tab.longVideo,
  Tab.drama,
  Tab.shortVideo,
  Tab.live,
  Tab.game,
  Tab.community,
  Tab.profile,
];
export const reducedBarOrder: readonly Tab[] = [Tab.longVideo, Tab.shortVideo, Tab.community, Tab.profile];
