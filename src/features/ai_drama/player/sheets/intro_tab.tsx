import { useEffect, useState } from 'react';
import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import { AiDramaBannerItem } from '@/domain/models/ai_drama/banner';
import type { AiDrama } from '@/domain/models/ai_drama/drama';
import { AiDramaJson } from '@/domain/models/ai_drama/json';
import { Spinner } from '@/kit/widgets/spinner';
import { DramaCard } from '@/shared/dramas/drama_card';
import styles from './intro_tab.module.css';

interface AiDramaIntroTabProps {
  drama: AiDrama;
  onOpenDrama: (dramaId: number) => void;
}

async function recommended(): Promise<AiDrama[]> {
  const { code, data } = await AiDramaApiRepository.getHomeBanners();
  if (code !== 1) return [];
  return AiDramaBannerItem.parseList(AiDramaJson.toMap(data)?.list).map(({ drama }) => drama);
}

/** What a drama is about, and others that its viewers may like. */
export function AiDramaIntroTab({ drama, onOpenDrama }: AiDramaIntroTabProps) {
  const [dramas, setDramas] = useState<AiDrama[]>();
  useEffect(() => void recommended().then(setDramas), []);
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
