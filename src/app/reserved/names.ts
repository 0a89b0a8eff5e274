/*
 * Declares classes that are empty or that wrap a repository given to their constructor. Just the
 * two game classes have behaviour: their `call` hands over to the repository and returns what it
 * returns.
 */
import type { GameRepository } from '@/data/repositories/game_repository';
import type { ThreadListRepository } from '@/data/repositories/thread_list_repository';
import type { Game } from '@/domain/models/game';

/** Names that the registry holds and that add nothing of their own. */

export class RemoteConfigService {}
export class ApiClient {}
export class RequestContext {}
export class ApiCacheStore {}
export class LegacyDataMigrator {}
export class MethodChannelBridge {}

/**
 * These repositories have no members, so to TypeScript they are one and the same type and it does
 * not notice a mix-up.
 */
class BaseRepository {}
export class VideoRepository extends BaseRepository {}
export class UserRepository extends BaseRepository {}
export class CommunityRepository extends BaseRepository {}

class OverThreads {
  constructor(readonly repository: ThreadListRepository) {}
}
export class LoadThreadListPageUseCase extends OverThreads {}
export class LoadFollowUsersUseCase extends OverThreads {}
export class GetCachedThreadListUseCase extends OverThreads {}

class OverGames {
  constructor(protected readonly repository: GameRepository) {}
}
export class LoadGameHomeUseCase extends OverGames {
  /**
   * An arrow function in a field keeps its `this` when `call` is passed on by itself.
   */
  call = () => this.repository.fetchHomeData();
}
export class ResolveGameEnterUrlUseCase extends OverGames {
  call = (game: Game) => this.repository.fetchEnterUrl(game);
}
