import { useState } from 'react';
import { AiDramaApiRepository } from '@/data/repositories/ai_drama_api_repository';
import { AiDramaNav } from '@/shared/dramas/ai_drama_nav';
import { DramaGrid } from '@/shared/dramas/ai_drama_paged_view';
import { pagesOfDramas } from '@/shared/dramas/drama_pages';
import { SearchLink } from '@/shared/forms/search_bar';
import styles from './ai_drama_home_page.module.css';

/** The tab of the AI dramas. */
export function AiDramaHomePage() {
  const [list] = useState(() => pagesOfDramas(AiDramaApiRepository.getNewDramas));
  return (
    <div className={styles.page}>
      <header className={styles.top}>
        <div className={styles.header}>
          <h1>AI短剧</h1>
          <SearchLink
            hint="搜索剧名或标签"
            className={styles.search}
            testId="ai_drama_search_box"
            onPress={() => void AiDramaNav.toSearch()}
          />
        </div>
      </header>
      <DramaGrid list={list} />
    </div>
  );
}
