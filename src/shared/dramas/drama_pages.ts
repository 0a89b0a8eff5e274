import { UserSessionService } from '@/core/services/user_session_service';
import type { ApiAnswer } from '@/domain/api_answer';
import { AiDrama, AiDramaPage } from '@/domain/models/ai_drama/drama';
import type { JsonObject } from '@/domain/parse';
import { PagedList } from '../paged/paged_list';

interface DramaPagesOptions<T> {
  fetchPage: (page: number) => Promise<ApiAnswer>;
  parseItem: (entry: JsonObject) => T | undefined;
  keyOf: (item: T) => string | number;
  onPageLoaded?: (page: AiDramaPage<T>) => void;
}

/** So many pages in a row may hold nothing that can be read. */
const mostUnreadable = 5;

/** A numbered list of the AI dramas' service, for an `AiDramaPagedView`. */
export const dramaPages = <T>({ fetchPage, parseItem, keyOf, onPageLoaded }: DramaPagesOptions<T>): PagedList<T> =>
  new PagedList<T>({
    key: keyOf,
    async load(first = 1) {
      for (let page = first; ; page++) {
        const { code, data, error } = await fetchPage(page);
        if (code !== 1) {
          UserSessionService.loginOut(code);
          return { failure: error || '未知原因' };
        }
        const parsed = AiDramaPage.parse(data, parseItem);
        onPageLoaded?.(parsed);
        const items = [...parsed.list];
        if (items.length > 0 || !parsed.hasMore || page - first >= mostUnreadable)
          return { items, next: parsed.hasMore ? page + 1 : undefined };
      }
    },
  });

/** Pages of dramas themselves. */
export const pagesOfDramas = (
  fetchPage: (page: number) => Promise<ApiAnswer>,
  onPageLoaded?: (page: AiDramaPage<AiDrama>) => void,
): PagedList<AiDrama> => dramaPages({ fetchPage, parseItem: AiDrama.tryParse, keyOf: ({ id }) => id, onPageLoaded });
