import { settings } from '@/platform/settings';

/** Nothing on the lottery's pages is real: they show what a draw would look like. */
export const sample = {
  period: '第1234期',
  prize: '示例奖品：头戴式耳机一副，仅作展示，不能真的领取',
  product: '示例奖品：头戴式耳机，白色',
  reached: 42,
  person: '不一样的男人',
  userId: 10,
  time: '2022-11-12 08:54:23',
  rows: 10,
  about: '本页是示例，展示一期活动从参与、开奖到晒单的样子。这里没有真实的奖品，按钮不会扣款，也不会产生任何订单。',
  guide:
    '新手指南（示例）：每一期活动有一件奖品和固定的参与次数，次数满了就开奖，持有幸运码的人获得奖品。本应用里的抽奖页面只作展示，不收取费用，也不发放奖品。',
  get picture(): string {
    return settings().lottery.picture;
  },
  get productPicture(): string {
    return settings().lottery.product;
  },
};
