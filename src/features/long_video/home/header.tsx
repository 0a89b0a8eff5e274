/*
 * Draws the top bar with the logo, the search link and the publish button. The search hint is made
 * from the watched `hotTags` of `CatalogCache`, and publishing passes a login check before it
 * navigates.
 */
import { Plus } from 'lucide-react';
import { useMemo } from 'react';
import { CatalogCache } from '@/core/globals/catalog_cache';
import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { useWatched } from '@/core/state/watched';
import { pickAny } from '@/core/utils/pick';
import type { Tag } from '@/domain/models/tag';
import { SearchLink } from '@/kit/forms/search_bar';
import { Icon } from '@/kit/widgets/icon';
import styles from './header.module.css';

/** The most searched tag, and another one by chance. */
function searchHint([first, ...others]: readonly Tag[]): string {
  // Three tags are the least for a real hint: a, b and c give "a | b" or "a | c", while one or two
  // tags give the fixed text.
  if (!first || others.length < 2) return '搜索视频、标签';
  return `${first.tag} | ${pickAny(others)!.tag}`;
}

const publish = () => {
  if (UserSessionService.checkLogin()) void navigator.push('/upload/selectvideo');
};

/** The mark, the way to the search and the way to publish something. */
export function Header() {
  const tags = useWatched(CatalogCache, ({ hotTags }) => hotTags);
  // `pickAny` chooses by chance, so without the memo the hint could change on any render.
  const hint = useMemo(() => searchHint(tags), [tags]);
  return (
    <div className={styles.header}>
      <span className={styles.logo}>
        <img src="/images/splash/logo.png" alt="云帆" />
      </span>
      <SearchLink hint={hint} hot="热搜" className={styles.search} onPress={() => void navigator.push('/search')} />
      <button type="button" className={styles.add} aria-label="发布" onClick={publish}>
        <Icon of={Plus} size={22} />
      </button>
    </div>
  );
}
