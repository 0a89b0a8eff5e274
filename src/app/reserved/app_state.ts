/*
 * Holds state for the whole app in one store and offers smaller stores that follow a part of it or
 * of the user's state. A `Cubit` reads its part when it is made and again at each notice from its
 * source, until `close`. `AuthPermissionStateStream` carries no value and just passes the notices
 * on.
 */
import { BlocObj } from '@/core/state/bloc_obj';
import { ChangeNotifier, Store } from '@/core/state/notifier';
import type { UserState } from '@/core/state/user_bloc';

const initial = {
  config: { server: '', channel: '', version: '0.0.0', build: 0, group: '', notice: '', ads: true, updates: true },
  auth: { isLogin: false },
  messages: { unread: 0, unreadChat: 0 },
  cache: { lists: [] as readonly (readonly unknown[])[] },
  player: { speed: 1, muted: false, autoplay: true, quality: 'auto' },
  ui: { tab: 0, channel: 0, shortTab: 0, communityTab: 0, immersive: false, bottomBar: true },
};

/**
 * Taken from the initial value, so a new field is added there and nowhere else.
 */
type AppState = typeof initial;
type AppConfigState = AppState['config'];

/** One state for what belongs to no feature. Nothing changes it yet. */
export class AppStateManager extends Store<AppState> {
  static readonly instance = new AppStateManager(initial);
}

/** Repeats one part of another store until it is closed. */
abstract class Cubit<S extends object> extends Store<S> {
  private readonly stop: () => void;

  constructor(source: ChangeNotifier, read: () => S) {
    super(read());
    this.stop = source.subscribe(() => this.set(read()));
  }

  close(): void {
    // Stops listening before the store is disposed of, so that no notice from the source, which
    // may live longer, sets a disposed store.
    this.stop();
    this.dispose();
  }
}

export class ConfigCubit extends Cubit<AppConfigState> {
  constructor(manager = AppStateManager.instance) {
    super(manager, () => manager.state.config);
  }
}

export class UserCubit extends Cubit<Pick<UserState, 'user' | 'isLogin'>> {
  constructor(user = BlocObj.user) {
    super(user, () => ({ user: user.state.user, isLogin: user.state.isLogin }));
  }
}

/** Tells of every change after which the person's rights may be others. */
export class AuthPermissionStateStream extends ChangeNotifier {
  private readonly stop = AppStateManager.instance.subscribe(() => this.notify());

  constructor() {
    super();
    // The first notice waits for a microtask, so whoever subscribes right after construction still
    // gets it.
    queueMicrotask(() => this.notify());
  }

  override dispose(): void {
    this.stop();
    super.dispose();
  }
}
