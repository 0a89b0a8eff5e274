import type { ThreadListRepository } from '@/data/repositories/thread_list_repository';

/** Names that the registry holds and that have no behaviour of their own. */

export class RemoteConfigService {}
export class ApiClient {}
export class RequestContext {}
export class ApiCacheStore {}
export class LegacyDataMigrator {}
export class MethodChannelBridge {}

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
