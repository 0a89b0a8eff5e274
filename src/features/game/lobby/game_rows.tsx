/*
 * Draws the lobby's rows of game cards: hot categories first, then the games played on this
 * device, then the other categories. Categories come from the loaded home data, while the played
 * row follows the local history store and redraws when that changes. A press goes to the
 * controller or its flow, and the flow's wanted value comes back to mark the card that is being
 * opened. Row gives a strip its heading and movement, and GameCard draws one game without knowing
 * which row it is in.
 */
import { Crown, Flame, Gift, History, type LucideIcon, Play, Tag, Trophy } from 'lucide-react';
import { type CSSProperties, type ReactNode, useRef } from 'react';
import { LocalHistoryStore } from '@/core/globals/local_history_store';
import { useValue } from '@/core/state/use_store';
import { useWatched } from '@/core/state/watched';
import { stringHash } from '@/core/utils/string_hash';
import type { GameHomeData } from '@/data/repositories/game_repository';
import type { Game, GameCategory } from '@/domain/models/game';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { Icon } from '@/kit/widgets/icon';
import { Later } from '@/kit/widgets/later';
import { Words } from '@/kit/widgets/rows';
import { Spinner } from '@/kit/widgets/spinner';
import styles from './game_page.module.css';
import type { GamePageController } from './game_page_controller';
import { useSteps } from './use_steps';

const mostRecent = 10;
const hot = '热门';
const recent = '最近玩过';

/**
 * Keyed by the trimmed title, so a category with spaces around its name still finds its look.
 */
const fixedLooks: Record<string, { icon: LucideIcon; hue: string }> = {
  [hot]: { icon: Flame, hue: '#F04142' },
  [recent]: { icon: History, hue: '#2F86E6' },
};
const looks = [
  { icon: Crown, hue: '#E8860C' },
  { icon: Play, hue: '#7A5AE0' },
  { icon: Tag, hue: '#16A37B' },
  { icon: Trophy, hue: '#D9536F' },
  { icon: Gift, hue: '#2F86E6' },
];

/**
 * The same test picks the rows at the top, leaves them out at the bottom and decides which ones
 * move by themselves.
 */
const isHot = ({ name }: GameCategory) => name.trim() === hot;

/** The rows of the lobby: what is hot, what was played last, and then a row for each category. */
export function GameRows({ home, controller }: { home: GameHomeData; controller: GamePageController }) {
  // Categories with an id below 1 and those without games get no row, so no heading stands over an
  // empty strip.
  const shown = home.categories.filter(({ id, games }) => id >= 1 && games.length > 0);
  const played = useWatched(LocalHistoryStore, ({ gameHistoryList }) => gameHistoryList).slice(0, mostRecent);
  // Cards compare it by identity with objects from home. A played game that has left the list is
  // looked up as undefined, so that row first checks that something is wanted at all; otherwise
  // such cards would look busy while nothing is.
  const wanted = useValue(controller.flow.wanted);
  const play = (game: Game) => void controller.flow.play(game);
  // Card keys join id and url, so two entries with one id stay apart as long as their urls differ.
  const row = (category: GameCategory) => (
    <Row key={category.id} title={category.name} image={category.image_url} moves={isHot(category)}>
      {category.games.map((game) => (
        <GameCard
          key={`${game.id}:${game.url}`}
          name={game.name}
          image={game.image_url}
          busy={game === wanted}
          onPress={() => play(game)}
        />
      ))}
    </Row>
  );
  return (
    <>
      {shown.filter(isHot).map(row)}
      {played.length > 0 && (
        <Row title={recent}>
          {played.map(({ game_id, image_url }) => (
            <GameCard
              key={game_id}
              name={home.games.find(({ id }) => id === game_id)?.name ?? '已下架'}
              image={image_url}
              again
              busy={wanted !== undefined && wanted === home.games.find(({ id }) => id === game_id)}
              onPress={() => controller.playAgain(game_id)}
            />
          ))}
        </Row>
      )}
      <Later>{shown.filter((category) => !isHot(category)).map(row)}</Later>
    </>
  );
}

interface RowProps {
  title: string;
  image?: string;
  /** Steps on by itself while it is seen. */
  moves?: boolean;
  children: ReactNode;
}

function Row({ title, image = '', moves = false, children }: RowProps) {
  const strip = useRef<HTMLDivElement>(null);
  // Called for still rows too, because the hook also lets a mouse drag the strip; moves decides
  // just the timed steps.
  useSteps(strip, moves);
  const name = title.trim();
  // The hash ties a look to the name, so a category keeps its colour when the order changes. A
  // negative hash would give a negative remainder and no look, hence Math.abs: -7 becomes 7, and 7
  // % 5 picks entry 2, the Tag.
  const { icon, hue } = fixedLooks[name] ?? looks[Math.abs(stringHash(name)) % looks.length]!;
  return (
    <section className={styles.band} aria-label={name}>
      <h2>
        <span style={{ '--hue': hue } as CSSProperties}>
          {image.trim() === '' ? <Icon of={icon} size={13} /> : <KxCachedImage path={image} fit="contain" />}
        </span>
        <Words>{name}</Words>
      </h2>
      <div ref={strip} className={styles.row} data-no-swipe>
        {children}
      </div>
    </section>
  );
}

const GameCard = ({
  name,
  image,
  again,
  busy,
  onPress,
}: {
  name: string;
  image: string;
  /**
   * Set for the played row, where the card carries the label 继续.
   */
  again?: boolean;
  /** The service is asked about it. */
  busy: boolean;
  onPress: () => void;
}) => (
  <button type="button" className={styles.game} aria-busy={busy} onClick={onPress}>
    <KxCachedImage path={image} placeholder="gameIcon" />
    {again && <span className={styles.again}>继续</span>}
    {busy && (
      <span className={styles.waits}>
        <Spinner size={28} />
      </span>
    )}
    <b>{name}</b>
  </button>
);
