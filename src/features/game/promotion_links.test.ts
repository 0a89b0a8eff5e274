/*
 * Checks in tables how a promotion's link is tidied and which game it is taken to mean.
 */
import { expect, test } from 'vitest';
import { Game, type GamePromotion } from '@/domain/models/game';
import { normalizePromotionUrl, resolvePromotionGame } from './promotion_links';

test.each([
  [' ', ''],
  [' HTTP://a.cn ', 'HTTP://a.cn'],
  ['/my/vip', '/my/vip'],
  ['www.a', 'https://www.a'],
  ['a.cn/b', 'https://a.cn/b'],
  ['vip', 'vip'],
])('%j leads to %j', (text, link) => expect(normalizePromotionUrl(text)).toBe(link));

const plain = { game_code: '', platform_code: '', jump_type: 0 } as GamePromotion;
/**
 * The urls hold no id that a link pattern finds, so ' game 7 ' can only match by its trimmed text.
 */
const games = [7, 8].map((id) => ({ ...Game.empty, id, url: `game ${id}` }));

test.each([
  [{ url: '/game/play/7' }, 7],
  [{ url: 'https://a.cn/?game=x&id=8' }, 8],
  [{ url: '/lobby#game=8' }, 8],
  [{ url: ' game 7 ' }, 7],
  [{ url: '/game/9' }, undefined],
  [{ url: '' }, undefined],
  [{ url: '/game/7', jump_type: 3 }, undefined],
  [{ url: '/game/7', game_code: ' gems ', platform_code: 'p' }, 0],
])('a promotion with %j is about game %j', (promotion, id) => {
  // A promotion with both codes gets a new game built on Game.empty, hence id 0 though its link
  // names 7.
  expect(resolvePromotionGame({ ...plain, ...promotion }, games)?.id).toBe(id);
});
