import type { User } from '@/domain/models/user';
import { phone } from '@/platform/phone';
import { Bloc } from './bloc';

export class UserState {
  /** Who was signed in here last, also after they were signed out; 0 while nobody was. */
  readonly lastId: number;

  constructor(
    readonly user?: User,
    readonly isLogin = false,
    lastId = 0,
  ) {
    this.lastId = user?.id ?? lastId;
  }

  /** A membership that has begun and not ended. */
  get isVip(): boolean {
    return this.user !== undefined && this.user.vip_level >= 1 && this.user.vip_time > phone.now();
  }

  equals(other: UserState): boolean {
    return this.user === other.user && this.isLogin === other.isLogin;
  }
}

const highestLevel = 4;

/** Whether the person has a membership of the highest level that has not ended. */
export const isHighestLevelMember = (user: User | undefined): boolean =>
  user !== undefined && user.vip_level >= highestLevel && user.vip_time > phone.now();

/** Whoever is updated is signed in; without a user the one before stays. */
export class UpdateUser {
  constructor(readonly user?: User) {}
}

export class UpdateUserLoginState {
  constructor(readonly isLogin: boolean) {}
}

export class ClearUser {}

type UserEvent = UpdateUser | UpdateUserLoginState | ClearUser;

export class UserBloc extends Bloc<UserState, UserEvent> {
  constructor() {
    super(new UserState());
  }

  get isLogin(): boolean {
    return this.state.isLogin;
  }

  get currentUser(): User | undefined {
    return this.state.user;
  }

  get userId(): number {
    return this.state.user?.id ?? 0;
  }

  get isVip(): boolean {
    return this.state.isVip;
  }

  protected override reduce({ user, lastId }: UserState, event: UserEvent): UserState {
    if (event instanceof UpdateUser) return new UserState(event.user ?? user, true, lastId);
    if (event instanceof UpdateUserLoginState && event.isLogin) return new UserState(user, true, lastId);
    return new UserState(undefined, false, lastId);
  }
}
