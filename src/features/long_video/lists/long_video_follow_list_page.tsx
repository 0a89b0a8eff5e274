export const LongVideoFollowListPage = () => null;
