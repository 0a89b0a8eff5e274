/*
 * Reads the game platform's answers into domain values, putting defaults where a field is absent.
 * Both public methods pass their answer through contentOf, which tells dataOf the extra accepted
 * codes and which exception to build for a refusal. For the home page, rows become categories
 * whose games are already filtered and sorted, and the flat game list is then gathered from those
 * categories. The repository keeps no state, but picture addresses depend on the ServerConfig in
 * force at the time of reading.
 */
import { ServerConfig } from '@/core/globals/server_config';
import { GameAPI } from '@/core/services/api/api_game';
import type { ApiAnswer } from '@/domain/api_answer';
import type { Game, GameCategory, GamePromotion } from '@/domain/models/game';
import { anyText, isObject, type JsonObject, looseInt, objectsIn } from '@/domain/parse';
import { dataOf } from '../data_of';

export interface GameHomeData {
  /** Every game of the categories, once. */
  games: readonly Game[];
  categories: readonly GameCategory[];
  promotions: readonly GamePromotion[];
  /**
   * One text for each row sent; a row without words still gives an empty string.
   */
  rollMessages: readonly string[];
}

/** Why the service gives nothing; its message is for people. */
export class GameRepositoryException extends Error {
  /**
   * The code is 0 when an accepted entry answer held no address, and -1 when the answer's code
   * could not be read as a number.
   */
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message);
  }
}

export const noEntry = '无法获取游戏入口地址';

/**
 * A real 0 is kept; the substitute is used only where looseInt finds no number.
 */
const int = (value: unknown, missing = 0) => looseInt(value) ?? missing;

/** What is not sent counts as shown. */
function isShown(value: unknown): boolean {
  if (value === undefined || value === null) return true;
  // Any number but 1 hides, so 2 hides just as 0 does.
  if (typeof value === 'number') return value === 1;
  // Case does not matter, so 'YES' shows, but the text is not trimmed and an empty one hides.
  if (typeof value === 'string') return ['true', '1', 'yes'].includes(value.toLowerCase());
  return value !== false;
}

function pictureOf(value: unknown): string {
  const path = anyText(value).trim();
  return path === '' || path.startsWith('http') ? path : ServerConfig.appConfig.res_server + path;
}

const gameOf = (row: JsonObject): Game => ({
  id: int(row.id),
  name: anyText(row.name),
  description: anyText(row.description),
  show_index: int(row.show_index),
  image_url: pictureOf(row.image_url),
  platform_code: anyText(row.platform_code),
  type: int(row.type),
  url: anyText(row.url),
  category: int(row.category),
  direction: int(row.direction),
});

/**
 * Both flags must allow a game. The place belongs to the row's relation to its category and not to
 * Game, so it is carried alongside for sorting and then dropped. Equal places subtract to 0, which
 * lets show_index decide, the higher first.
 */
const gamesOf = (value: unknown): Game[] =>
  objectsIn(value)
    .filter(({ show, relation_show }) => isShown(show) && isShown(relation_show))
    .map((row) => ({ place: int(row.relation_show_index), game: gameOf(row) }))
    .sort((a, b) => b.place - a.place || b.game.show_index - a.game.show_index)
    .map(({ game }) => game);

const categoryOf = (row: JsonObject): GameCategory => ({
  id: int(row.id),
  name: anyText(row.name),
  image_url: pictureOf(row.image_url),
  show: isShown(row.show),
  games: gamesOf(row.games),
});

/**
 * The camel-case spelling is read only where the other is absent or null; an empty string is not
 * replaced.
 */
const promotionOf = (row: JsonObject): GamePromotion => ({
  id: int(row.id),
  name: anyText(row.name),
  description: anyText(row.description),
  image_url: pictureOf(row.image_url),
  image_url_portrait: pictureOf(row.image_url_portrait),
  jump_type: int(row.jump_type),
  url: anyText(row.url),
  game_code: anyText(row.game_code ?? row.gameCode),
  platform_code: anyText(row.platform_code ?? row.platformCode),
});

/**
 * Empty parts are dropped before joining, so a message without a title starts with no stray colon.
 */
function messageOf(row: unknown): string {
  if (!isObject(row)) return anyText(row);
  return [row.title, row.content]
    .map((part) => anyText(part).trim())
    .filter((part) => part !== '')
    .join(': ');
}

/**
 * The code is made a number first, so that '200' matches the accepted 200.
 */
const contentOf = (answer: ApiAnswer<object>, failure: string): JsonObject =>
  dataOf(
    { ...answer, code: int(answer.code, -1) },
    { failure, accepted: [0, 200], fail: (text, code) => new GameRepositoryException(code, text) },
  );

/** What the game platform of the service offers. */
export class GameRepository {
  async fetchHomeData(): Promise<GameHomeData> {
    const data = contentOf(await GameAPI.getList(), '未知原因');
    // Empty rows must go before mapping: a missing show counts as shown, so {} would become a
    // visible category without a name.
    const categories = objectsIn(data.list)
      .filter((row) => Object.keys(row).length > 0)
      .map(categoryOf)
      .filter(({ show }) => show);
    const games = new Map<string, Game>();
    for (const game of categories.flatMap((category) => category.games)) {
      // The id alone does not identify a game here; the same id on another platform or with
      // another url stays a separate entry.
      const key = `${game.id}:${game.platform_code}:${game.url}`;
      if (!games.has(key)) games.set(key, game);
    }
    return {
      games: [...games.values()],
      categories,
      promotions: objectsIn(data.promotions)
        .filter((row) => Object.keys(row).length > 0)
        .map(promotionOf),
      rollMessages: (Array.isArray(data.roll) ? data.roll : []).map(messageOf),
    };
  }

  /** An address, or a whole HTML document. */
  async fetchEnterUrl({ platform_code, url }: Game): Promise<string> {
    const entry = anyText(contentOf(await GameAPI.getEnterUrl(platform_code, url), noEntry).enter_url);
    // An accepted answer can still lack the address, and the caller should get an error then, not
    // an empty string.
    if (entry === '') throw new GameRepositoryException(0, noEntry);
    return entry;
  }
}
