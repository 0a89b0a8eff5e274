import { Game, type GamePromotion, PromotionJump } from '@/domain/models/game';
import { looseInt } from '@/domain/parse';

/** A link as people write it; text without a dot or slash is the name of a page. */
export function normalizePromotionUrl(text: string): string {
  const link = text.trim();
  if (link === '' || /^(https?:\/\/|\/)/i.test(link)) return link;
  return link.startsWith('www.') || link.includes('.') ? `https://${link}` : link;
}

/** The id of a game that a link names. */
function gameIdIn(link: string): number | null {
  if (link === '') return null;
  const query = new URL(URL.canParse(link, 'http://x') ? link : '/', 'http://x').searchParams;
  for (const key of ['game', 'game_id', 'id']) {
    const id = query.has(key) ? looseInt(query.get(key)) : null;
    if (id !== null) return id;
  }
  const [, digits] = /game=(\d+)/.exec(link) ?? /\/game(?:\/play)?\/(\d+)$/.exec(link) ?? [];
  return digits === undefined ? null : Number(digits);
}

/** The game that a promotion is about, out of these unless it carries its codes. */
export function resolvePromotionGame(promotion: GamePromotion, games: readonly Game[]): Game | undefined {
  const [code, platform_code] = [promotion.game_code.trim(), promotion.platform_code.trim()];
  if (code !== '' && platform_code !== '') {
    const { name, description, image_url } = promotion;
    return { ...Game.empty, name, description, image_url, platform_code, url: code };
  }
  if (promotion.jump_type === PromotionJump.game) return undefined;
  const link = promotion.url.trim();
  const id = gameIdIn(link);
  return games.find((one) => one.id === id || (link !== '' && one.url.trim() === link));
}
