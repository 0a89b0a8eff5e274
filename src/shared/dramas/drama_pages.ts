import type { Matter } from '@/core/state/changes';
import type { ApiAnswer } from '@/domain/api_answer';
import { AiDrama, AiDramaPage } from '@/domain/models/ai_drama/drama';
import type { JsonObject } from '@/domain/parse';
import { PagedList } from '@/kit/paged/paged_list';

interface DramaPagesOptions<T> {
  fetchPage: (page: number) => Promise<ApiAnswer>;
  parseItem: (entry: JsonObject) => T | undefined;
  keyOf: (item: T) => string | number;
  shows?: readonly Matter[];
  onPageLoaded?: (page: AiDramaPage<T>) => void;
}

/**
 * A numbered list of the AI dramas' service, for an `AiDramaPagedView`. Where rows were removed the following ones
 * have moved up into pages that were already loaded: those are looked through again, so that none is skipped.
 */
export function dramaPages<T>({
  fetchPage,
  parseItem,
  keyOf,
  shows,
  onPageLoaded,
}: DramaPagesOptions<T>): PagedList<T> {
  let pageSize = 1;
  /** What has come so far, also what was removed since the last page. */
  let arrived: (string | number)[] = [];
  const list: PagedList<T> = new PagedList<T>({
    key: keyOf,
    shows,
    async load(wanted = 1) {
      const items: T[] = [];
      const listed = wanted === 1 ? [] : list.state.items.map(keyOf);
      const removed = wanted === 1 ? 0 : arrived.filter((key) => !listed.includes(key)).length;
      for (let number = Math.max(1, wanted - Math.ceil(removed / pageSize)); ; number++) {
        const { code, data, error } = await fetchPage(number);
        if (code !== 1) return { failure: error || '未知原因' };
        const page = AiDramaPage.parse(data, parseItem);
        pageSize = Math.max(pageSize, page.list.length);
        onPageLoaded?.(page);
        items.push(...page.list);
        if (page.hasMore && number < wanted) continue;
        arrived = [...listed, ...items.map(keyOf)];
        return { items, next: page.hasMore ? number + 1 : undefined, goesOn: page.hasMore };
      }
    },
  });
  return list;
}

/** Pages of dramas themselves. */
export const pagesOfDramas = (
  fetchPage: (page: number) => Promise<ApiAnswer>,
  onPageLoaded?: (page: AiDramaPage<AiDrama>) => void,
): PagedList<AiDrama> => dramaPages({ fetchPage, parseItem: AiDrama.tryParse, keyOf: ({ id }) => id, onPageLoaded });
