import { ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { CommunityAPI } from '@/core/services/api_community';
import { LogService } from '@/core/utils/log_service';
import { Thread } from '@/domain/models/community';
import { parseList } from '@/domain/parse';

export type RankType = 'like' | 'comment' | 'reward';

const freshFor = 30_000;
const usableFor = 300_000;

type Posts = readonly Thread[];

/** The boards of one account on one server. Another account or server begins with a new one. */
class Session {
  readonly boards = new Map<RankType, { posts: Posts; receivedAt: number }>();
  readonly loading = new Map<RankType, Promise<Posts>>();

  constructor(readonly scope: string) {}
}

/** Keeps the rank boards of the community for a few minutes, with one request at a time for each. */
export class CommunityRankRepository {
  static readonly instance = new CommunityRankRepository();

  private latest = new Session('');

  constructor(
    private readonly fetch = CommunityAPI.getRank,
    private readonly scope = () => `${ServerConfig.baseUrl}|${SessionStore.localData.user_guid}`,
    private readonly now = Date.now,
  ) {}

  /** The board at hand, if any; one that is no longer fresh should be refreshed. */
  read(type: RankType): { isFresh: boolean; posts: Posts } | null {
    const { boards } = this.session;
    const board = boards.get(type);
    const age = board ? this.now() - board.receivedAt : 0;
    if (board && age >= 0 && age < usableFor) return { isFresh: age < freshFor, posts: board.posts };
    boards.delete(type);
    return null;
  }

  refresh(type: RankType): Promise<Posts> {
    const session = this.session;
    let loading = session.loading.get(type);
    if (!loading) {
      loading = this.load(type, session).finally(() => session.loading.delete(type));
      session.loading.set(type, loading);
    }
    return loading;
  }

  private async load(type: RankType, session: Session): Promise<Posts> {
    const answer = await this.fetch(type);
    if (this.session !== session) throw new Error('Community rank session changed');
    const list = answer.data?.list;
    if (answer.code !== 1 || !Array.isArray(list)) throw new Error('Invalid community rank response');
    const posts = parseList(list, Thread.fromApiPost, (reason) =>
      LogService.instance.warning(`[CommunityRank] ${reason.message}`),
    );
    session.boards.set(type, { posts, receivedAt: this.now() });
    return posts;
  }

  private get session(): Session {
    const scope = this.scope();
    if (this.latest.scope !== scope) this.latest = new Session(scope);
    return this.latest;
  }
}
