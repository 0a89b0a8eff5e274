/*
 * Shows what a drama is about, then cards of recommended dramas that are asked for once, when the
 * tab mounts. The list is undefined while it is on its way, which shows the spinner, and the drama
 * on view is filtered out of it. A press on a card hands that drama's id to the parent, which
 * decides what happens next.
 */
import { useEffect, useState } from 'react';
import type { AiDrama } from '@/domain/models/ai_drama/drama';
import { Spinner } from '@/kit/widgets/spinner';
import { DramaCard } from '@/shared/dramas/drama_card';
import { showRecommended } from '@/shared/dramas/recommended_dramas';
import styles from './intro_tab.module.css';

interface AiDramaIntroTabProps {
  drama: AiDrama;
  onOpenDrama: (dramaId: number) => void;
}

/** What a drama is about, and others that its viewers may like. */
export function AiDramaIntroTab({ drama, onOpenDrama }: AiDramaIntroTabProps) {
  const [dramas, setDramas] = useState<readonly AiDrama[]>();
  useEffect(() => {
    // Turns false on unmount; showRecommended gets it as a function, so it can ask at a later
    // moment whether the tab is still there.
    let isHere = true;
    // An answer of false puts an empty list in place of undefined, so the spinner gives way to a
    // heading without cards.
    void showRecommended(setDramas, () => isHere).then((isKnown) => !isKnown && setDramas([]));
    return () => {
      isHere = false;
    };
  }, []);
  return (
    <div className={styles.tab}>
      {drama.intro !== '' && <p>{drama.intro}</p>}
      {drama.tags.length > 0 && (
        <ul>
          {[...new Set(drama.tags)].map((tag) => (
            <li key={tag}>{tag}</li>
          ))}
        </ul>
      )}
      <h3>更多好剧推荐</h3>
      {dramas ? (
        <div className={styles.dramas}>
          {dramas
            .filter(({ id }) => id !== drama.id)
            .map((each) => (
              <DramaCard key={each.id} compact drama={each} onPress={() => onOpenDrama(each.id)} />
            ))}
        </div>
      ) : (
        <div className={styles.wait} role="status" aria-label="加载中">
          <Spinner brand size={24} />
        </div>
      )}
    </div>
  );
}
