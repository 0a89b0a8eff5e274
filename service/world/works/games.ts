/*
 * Describes the mini-games and their lobby, and moves money between an account's wallet and its
 * game wallets, one for each platform. The lobby is computed afresh from the constant lists on
 * every call; only the address comes from outside. Money going out is lent by the ledger, which
 * tells how much of it is locked; that part travels with the game wallet and is handed back to the
 * ledger on return. Both directions pass through platformOf first, so an unknown platform stops
 * them before anything changes.
 */
import { Code } from '../../codes';
import { pictureOf } from '../../content';
import { Refusal } from '../../refusal';
import { EntryType } from '../money/ledger';
import type { Account } from '../people/account';

export const PLATFORMS = [
  { name: '云帆小游戏', platform_code: 'YF' },
  { name: '拾光棋牌室', platform_code: 'SG' },
  { name: '星河乐园', platform_code: 'XH' },
];

export interface Game {
  /** Names its page and its icon. */
  code: string;
  name: string;
  description: string;
  platform: string;
  /** Categories that list it. */
  groups: string[];
}

const game = (code: string, name: string, description: string, platform: string, ...groups: string[]): Game => ({
  code,
  name,
  description,
  platform,
  groups,
});

/**
 * Positions matter: a game's id in the lobby is 101 plus its index, so a game inserted in the
 * middle shifts the ids after it.
 */
export const GAMES: readonly Game[] = [
  game('snake', '贪吃小青蛇', '滑动转向，别咬到自己', 'YF', '热门', '休闲'),
  game('sudoku', '彩色数独', '每天一局，越解越静', 'YF', '热门', '益智'),
  game('gems', '宝石对对碰', '三颗相连就会消失', 'XH', '热门', '休闲'),
  game('go', '五子连珠', '和电脑下一盘', 'SG', '热门', '棋类'),
  game('tower', '叠叠高塔', '看准时机，越叠越高', 'XH', '热门', '休闲'),
  game('jigsaw', '拼图小馆', '把照片拼回来', 'YF', '热门', '益智'),
  game('blocks', '方块落落落', '填满一行就消掉', 'YF', '热门', '益智'),
  game('tiles', '图形连连看', '记住它们在哪里', 'XH', '休闲', '益智'),
];

/**
 * A category's id is its place here plus one. A game is listed only if its groups hold exactly the
 * same name.
 */
const GROUPS = ['热门', '休闲', '益智', '棋类'];

/** One without a platform opens the address that it carries; the others are asked for. */
export function lobby(address: string) {
  const list = GROUPS.map((name, at) => ({
    id: at + 1,
    name,
    description: '',
    show_index: at + 1,
    image_url: '',
    show: true,
    games: GAMES.filter((each) => each.groups.includes(name)).map((each, place) => {
      const direct = each.code === 'tiles';
      // A game keeps its id in each category but not its rank. The sudoku, at index 1, is 102
      // everywhere; among the puzzles it comes first with show_index 100, followed by 99, 98 and
      // 97.
      return {
        id: 101 + GAMES.indexOf(each),
        name: each.name,
        description: each.description,
        show_index: 100 - place,
        relation_show_index: 100 - place,
        image_url: pictureOf(`games/${each.code}`),
        platform_code: direct ? '' : each.platform,
        type: 1,
        url: direct ? gameAddress(address, each.code) : each.code,
        category: at + 1,
        direction: 0,
        show: true,
        relation_show: true,
      };
    }),
  }));
  // The extra fields are spread last, so what a banner passes there replaces the defaults.
  const promotion = (
    id: number,
    name: string,
    description: string,
    [picture, portrait]: [string, string],
    more: object,
  ) => ({
    id,
    name,
    description,
    show_index: id,
    image_url: pictureOf(`banners/${picture}`),
    image_url_portrait: pictureOf(`tall/${portrait}`),
    jump_type: 0,
    url: '',
    game_code: '',
    platform_code: '',
    show: true,
    ...more,
  });
  return {
    list,
    promotions: [
      promotion(1, '周末棋局', '和电脑下一盘五子棋', ['gamepad', 'chess-knight'], {
        jump_type: 3,
        game_code: 'go',
        platform_code: 'SG',
      }),
      promotion(2, '中秋抽奖', '示例活动，看看一期是什么样子', ['moon-eaves', 'cloud-night'], { url: '/lottery' }),
      promotion(3, '会员玩得更久', '看片也更省', ['gifts', 'presents'], { jump_type: 2, url: '/my/vip' }),
      promotion(4, '游戏怎么玩', '两分钟看懂', ['paper-hills', 'paper-cave'], {
        jump_type: 1,
        url: `${address}/help`,
      }),
      promotion(5, '中奖晒单', '示例活动里的照片墙', ['balloons', 'balloons'], { url: '/lottery/review/list' }),
      promotion(6, '新手指南', '第一次参加活动先看这里', ['lighthouse', 'lighthouse'], { url: '/lottery/help' }),
    ],
    roll: [
      { title: '公告', content: '所有游戏都用<r>演示币</r>，不涉及真实货币' },
      { title: '新上线', content: '<r>叠叠高塔</r>来了，单手就能玩' },
      { title: '提示', content: '离开前记得把余额<r>一键回收</r>到钱包' },
    ],
  };
}

/**
 * The address must not end in a slash, or the path gets two.
 */
export const gameAddress = (address: string, code: string) => `${address}/games/${code}`;

export function moveToGame(account: Account, code: string, money: number): void {
  const platform = platformOf(code);
  if (!Number.isSafeInteger(money) || money < 1) throw new Refusal(Code.wrongParameter, '转入金额无效');
  const locked = account.ledger.lend(money, `钱包 → ${platform.name}`);
  const wallet = account.gameWallets.get(code) ?? { money: 0, locked: 0 };
  // A wallet of 100 with 30 locked that receives 50, of which the ledger reports 20 locked,
  // becomes 150 with 50 locked.
  account.gameWallets.set(code, { money: wallet.money + money, locked: wallet.locked + locked });
}

export function moveFromGame(
  account: Account,
  code: string,
  money: number,
  type: EntryType = EntryType.fromGame,
): void {
  const platform = platformOf(code);
  const wallet = account.gameWallets.get(code);
  // Fractions, NaN, zero and negative amounts end here, before the wallet or the ledger is
  // touched.
  if (!Number.isSafeInteger(money) || money < 1) throw new Refusal(Code.wrongParameter, '金额有误');
  if (!wallet || wallet.money < money) throw new Refusal(Code.noMoney, '游戏余额不足');
  // Locked money goes back first. From 100 with 30 locked, taking 50 returns all 30 and leaves 50
  // with none locked; taking 20 leaves 80 with 10 locked. So locked never grows past money here.
  const locked = Math.min(wallet.locked, money);
  wallet.money -= money;
  wallet.locked -= locked;
  account.ledger.takeBack(type, money, locked, `${platform.name} → 钱包`);
}

/**
 * Throws instead of answering undefined. The empty platform_code of a game with a direct address
 * matches nothing either.
 */
export function platformOf(code: string) {
  const platform = PLATFORMS.find((each) => each.platform_code === code);
  if (!platform) throw new Refusal(Code.wrongParameter, '游戏平台不存在');
  return platform;
}
