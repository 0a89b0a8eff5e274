import { Flame } from 'lucide-react';
import { AiDrama } from '@/domain/models/ai_drama/drama';
import { Icon } from '@/kit/widgets/icon';
import { Mark } from '@/kit/widgets/marks';
import { CardFrame, ownTap } from '../cards/card_frame';
import { AiDramaNav } from './ai_drama_nav';
import { AiDramaAuthorRow } from './author_row';
import styles from './drama_card.module.css';
import { AiDramaPoster, DramaBadges } from './drama_poster';
import { aiDramaFormatHeat } from './drama_texts';

interface DramaCardProps {
  drama: AiDrama;
  /** Opens the player unless given. */
  onPress?: () => void;
  /** Opens the tag's page unless given. */
  onTag?: (name: string) => void;
  /** A smaller one without ground, badges and tags. */
  compact?: boolean;
  /** Among new dramas each is marked as one, and its heat says little yet. */
  markNew?: boolean;
  /** Heat and episodes at the foot of the poster; there unless the card is compact. */
  showOverlay?: boolean;
}

const badgesOf = ({ badges }: AiDrama, markNew: boolean) => {
  if (!markNew) return badges;
  return badges.includes('original') ? (['original', 'new'] as const) : (['new'] as const);
};

/** A drama in a grid: its poster leads, under it the title, tags and who made it. */
export function DramaCard({
  drama,
  onPress = () => void AiDramaNav.toPlayer(drama),
  onTag = (name) => void AiDramaNav.toTagOf(drama, name),
  compact = false,
  markNew = false,
  showOverlay = !compact,
}: DramaCardProps) {
  const { title, author, playCount } = drama;
  const tags = [...new Set(drama.tags)].slice(0, 3);
  return (
    <CardFrame label={title} onPress={onPress} className={compact ? styles.compact : styles.card}>
      <AiDramaPoster drama={drama} className={styles.poster}>
        {showOverlay && (
          <span className={styles.foot}>
            {!markNew && (
              <span>
                <Icon of={Flame} size={13} filled />
                {aiDramaFormatHeat(playCount)}
              </span>
            )}
            <span className={styles.end} data-testid="drama_card_episode_label">
              <Mark look="time">{AiDrama.episodeCountLabel(drama)}</Mark>
            </span>
          </span>
        )}
        {!compact && <DramaBadges badges={badgesOf(drama, markNew)} />}
      </AiDramaPoster>
      <h3>{title}</h3>
      {!compact && tags.length > 0 && (
        <p className={styles.tags}>
          {tags.map((tag) => (
            <button
              key={tag}
              type="button"
              aria-label={`查看${tag}短剧`}
              className={ownTap}
              data-testid={`ai_drama_tag_${drama.id}_${tag}`}
              onClick={() => onTag(tag)}
            >
              {tag}
            </button>
          ))}
        </p>
      )}
      {author && <AiDramaAuthorRow author={author} />}
    </CardFrame>
  );
}
