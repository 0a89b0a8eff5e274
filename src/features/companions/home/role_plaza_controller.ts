/*
 * Keeps the public roles that can be browsed, page by page, together with the two filters that
 * narrow them. The list's load reads the filters from the state each time it runs, so choose sets
 * them first and restarts the list afterwards. The first page to arrive also shows that the
 * service answers again, and then the options and the access plans are asked for if they are still
 * lacking.
 */
import { Store } from '@/core/state/notifier';
import { CompanionRepository } from '@/data/repositories/companion_repository';
import type { AIOption, AIRole } from '@/domain/models/companion';
import { PagedList } from '@/kit/paged/paged_list';
import { aiAccess } from '../access/ai_access';

interface PlazaState {
  /** By name; each name once. */
  tags: readonly string[];
  relationships: readonly string[];
  tag: string | undefined;
  relationship: string | undefined;
}

const namesOf = (options: readonly AIOption[] = []): string[] => [...new Set(options.map(({ name }) => name))];

/** The public roles, by what they are like and what they are to the person. */
export class RolePlazaController extends Store<PlazaState> {
  readonly roles = new PagedList<AIRole>({
    load: async (lastId) => {
      const { tag, relationship } = this.state;
      const page = await CompanionRepository.plaza(lastId, tag, relationship);
      // A failed page leaves through here, before completeAround, so options and plans are not
      // asked for while the service is still failing.
      if (!page.isSuccess) return { failure: page.error || '网络异常，请稍后重试' };
      if (lastId === undefined) this.completeAround();
      const { roles, hasMore } = page.data;
      // The id of the last role is where the next page begins; undefined ends the list, also when
      // hasMore is true but the page came empty.
      return { items: roles, next: hasMore ? roles.at(-1)?.id : undefined };
    },
    key: ({ id }) => id,
    shows: ['companions'],
  });

  constructor() {
    super({ tags: [], relationships: [], tag: undefined, relationship: undefined });
  }

  /** What could not be had while the service did not answer. */
  private completeAround(): void {
    if (this.state.tags.length === 0) void this.loadOptions();
    const { failed, loading, plans } = aiAccess.state;
    if (failed || (!loading && plans.length === 0)) void aiAccess.refresh();
  }

  async loadOptions(): Promise<void> {
    const { data: options } = await CompanionRepository.options();
    // Without options the tags stay empty, which makes the next successful first page ask again.
    if (!options) return;
    this.set({
      tags: namesOf(options.get('personality_tag') ?? options.get('personality')),
      relationships: namesOf(options.get('relationship')),
    });
  }

  choose(change: Pick<Partial<PlazaState>, 'tag' | 'relationship'>): void {
    this.set(change);
    void this.roles.restart();
  }
}
