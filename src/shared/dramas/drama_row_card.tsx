import { Flame } from 'lucide-react';
import type { ReactNode } from 'react';
import { AiDrama } from '@/domain/models/ai_drama/drama';
import { Icon } from '@/kit/widgets/icon';
import { CardFrame, ownTap } from '../cards/card_frame';
import { AiDramaAuthorRow } from './author_row';
import { AiDramaPoster } from './drama_poster';
import styles from './drama_row_card.module.css';
import { aiDramaFormatHeat } from './drama_texts';

interface DramaRowCardProps {
  drama: AiDrama;
  /** The last line; heat and episodes unless given. */
  meta?: ReactNode;
  /** Under the title, or beside `meta` when they share a line. */
  subtitle?: string;
  inlineMetadata?: boolean;
  /** Makes the tags buttons. */
  onTag?: (name: string) => void;
  /** False inside something that has the look of a card already. */
  framed?: boolean;
  /** Before the poster. */
  leading?: ReactNode;
  /** In place of the last line. */
  foot?: ReactNode;
  onPress?: () => void;
  testId?: string;
}

/** The first three different tags, by the words that are shown. */
function buttonTags({ tags }: AiDrama): [shown: string, name: string][] {
  const named = new Map<string, string>();
  for (const name of tags) if (name.trim() !== '' && !named.has(name.trim())) named.set(name.trim(), name);
  return [...named].slice(0, 3);
}

const Heat = ({ drama }: { drama: AiDrama }) => (
  <>
    <Icon of={Flame} size={12} filled className={styles.heat} />
    {aiDramaFormatHeat(drama.playCount)} · {AiDrama.episodeCountLabel(drama)}
  </>
);

/** One drama beside its poster, in lists of one a line. */
export function DramaRowCard({
  drama,
  meta = <Heat drama={drama} />,
  subtitle,
  inlineMetadata,
  onTag,
  framed = true,
  leading,
  foot,
  onPress,
  testId,
}: DramaRowCardProps) {
  const { id, title, author } = drama;
  const tags = onTag ? buttonTags(drama) : [];
  const second = subtitle || (onTag ? '' : drama.tags.slice(0, 3).join(' · '));
  return (
    <CardFrame
      label={title}
      onPress={onPress}
      testId={testId}
      className={`${styles.row} ${framed ? styles.framed : ''}`}
    >
      {leading}
      <AiDramaPoster drama={drama} className={styles.poster} />
      <div className={styles.words}>
        <h3>{title}</h3>
        {author && <AiDramaAuthorRow author={author} />}
        {tags.length > 0 && (
          <p className={styles.tags}>
            {tags.map(([shown, name]) => (
              <button
                key={shown}
                type="button"
                className={ownTap}
                data-testid={`ai_drama_row_tag_${id}_${shown}`}
                onClick={() => onTag?.(name)}
              >
                {shown}
              </button>
            ))}
          </p>
        )}
        {!inlineMetadata && second !== '' && <p className={styles.second}>{second}</p>}
        <p className={styles.meta}>
          {foot ?? (
            <>
              {inlineMetadata && <span>{subtitle}</span>}
              <span>{meta}</span>
            </>
          )}
        </p>
      </div>
    </CardFrame>
  );
}
