import { type RecordOf, record, text, unsent, whole } from '../parse';

export interface Game {
  readonly id: number;
  readonly name: string;
  readonly description: string;
  readonly show_index: number;
  readonly image_url: string;
  readonly platform_code: string;
  readonly type: number;
  /** The platform's code of the game, an address, or a whole HTML document. */
  readonly url: string;
  readonly category: number;
  readonly direction: number;
}

export const Game = {
  empty: {
    id: 0,
    name: '',
    description: '',
    show_index: 0,
    image_url: '',
    platform_code: '',
    type: 0,
    url: '',
    category: 0,
    direction: 0,
  } satisfies Game as Game,
  hasHtmlEntry: (game: Game) => /^\s*(<!doctype html|<html)/i.test(game.url),
};

/** A section of the lobby. */
export interface GameCategory {
  readonly id: number;
  readonly name: string;
  readonly image_url: string;
  readonly show: boolean;
  readonly games: readonly Game[];
}

/** What a promotion opens. With any other number it is whatever its link names. */
export const PromotionJump = { outside: 1, inside: 2, game: 3 } as const;

export interface GamePromotion {
  readonly id: number;
  readonly name: string;
  readonly description: string;
  readonly image_url: string;
  readonly image_url_portrait: string;
  /** See `PromotionJump`. */
  readonly jump_type: number;
  readonly url: string;
  readonly game_code: string;
  readonly platform_code: string;
}

export const GamePlatform = record({ name: text, platform_code: text });
export type GamePlatform = RecordOf<typeof GamePlatform>;

/** A game played on this device. */
export const GameHistory = record(
  {
    game_id: whole,
    image_url: unsent(''), // known again once the lobby has loaded
    date: whole, // ms
  },
  { unwritten: ['image_url'] },
);
export type GameHistory = RecordOf<typeof GameHistory>;
