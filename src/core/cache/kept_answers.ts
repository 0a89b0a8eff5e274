import { phone } from '@/platform/phone';
import { ServerConfig } from '../globals/server_config';
import { SessionStore } from '../globals/session_store';
import { changes, type Matter } from '../state/changes';

interface KeptOptions<Key, Value> {
  /** Asks the service; fails when it gives nothing usable. */
  load: (key: Key) => Promise<Value>;
  /** How long an answer serves, in milliseconds. */
  usableFor: (key: Key) => number;
  /** What the answer tells of: when that changes, it serves no longer. */
  shows?: (key: Key) => readonly Matter[];
  /** Another account or server begins with nothing. */
  scope?: () => string;
  now?: () => number;
}

/** What belongs to one account on one server. */
class Session<Key, Value> {
  readonly answers = new Map<Key, { value: Value; receivedAt: number; changes: number }>();
  readonly loading = new Map<Key, Promise<Value>>();

  constructor(readonly scope: string) {}
}

const scopeOfViewer = () => `${ServerConfig.baseUrl}|${SessionStore.localData.user_guid}`;

/** Answers that serve for a while, with one request at a time for each. */
export class KeptAnswers<Key, Value> {
  private latest = new Session<Key, Value>('');
  private readonly options: Required<KeptOptions<Key, Value>>;

  constructor(options: KeptOptions<Key, Value>) {
    this.options = { scope: scopeOfViewer, now: () => phone.now(), shows: () => [], ...options };
  }

  /** The answer at hand with its age, if any. */
  read(key: Key): { value: Value; age: number } | undefined {
    const { answers } = this.session;
    const answer = answers.get(key);
    const age = answer ? this.options.now() - answer.receivedAt : 0;
    const isSo = answer?.changes === this.changesOf(key);
    if (answer && isSo && age >= 0 && age < this.options.usableFor(key)) return { value: answer.value, age };
    answers.delete(key);
    return undefined;
  }

  /** Asks anew, or joins a request that is on its way. */
  refresh(key: Key): Promise<Value> {
    const session = this.session;
    let loading = session.loading.get(key);
    if (!loading) {
      loading = this.load(key, session).finally(() => session.loading.delete(key));
      session.loading.set(key, loading);
    }
    return loading;
  }

  async get(key: Key): Promise<Value> {
    return this.read(key)?.value ?? this.refresh(key);
  }

  forget(key: Key): void {
    this.session.answers.delete(key);
  }

  private async load(key: Key, session: Session<Key, Value>): Promise<Value> {
    const changes = this.changesOf(key);
    const value = await this.options.load(key);
    if (this.session !== session) throw new Error('Another account or server is in use');
    session.answers.set(key, { value, receivedAt: this.options.now(), changes });
    return value;
  }

  private changesOf(key: Key): number {
    return changes.count(this.options.shows(key));
  }

  private get session(): Session<Key, Value> {
    const scope = this.options.scope();
    if (this.latest.scope !== scope) this.latest = new Session(scope);
    return this.latest;
  }
}
