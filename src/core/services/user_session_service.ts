import { noAnswer } from '@/domain/api_answer';
import { readPerson, type User, UserPermission } from '@/domain/models/user';
import type { VideoModel } from '@/domain/models/video';
import { looseInt, looseObject } from '@/domain/parse';
import { phone } from '@/platform/phone';
import { Application } from '../foundation/event_bus';
import { LoginOutEvent, PullToRefreshPage } from '../foundation/events';
import { CatalogCache } from '../globals/catalog_cache';
import { SessionStore, sameAccount } from '../globals/session_store';
import { signedOutCodes } from '../network/request_protocol';
import { navigator } from '../router/navigator';
import { BlocObj } from '../state/bloc_obj';
import { changes, Freshness } from '../state/changes';
import { ClearUnread } from '../state/global_bloc';
import { Questions } from '../state/questions';
import { ClearUser, UpdateUser, UpdateUserLoginState } from '../state/user_bloc';
import { appLog } from '../utils/log_service';
import { wait } from '../utils/wait';
import { UserAPI } from './api/api_user';
import { countPlay, downloadsLeft, type PlayCode, playCodeOf } from './daily_quotas';
import { signInDevice } from './device_sign_in';

const refreshEvery = 300_000;
/** Between two quiet tries to sign in. */
const [firstPause, longestPause] = [3_000, 30_000];

const permissionQuestions = new Questions();

/** What the signed-in person's record tells of. */
const account = new Freshness(['money', 'membership', 'profile']);
account.asked();
/** And what they may do. */
const rights = new Freshness(['membership']);
rights.asked();

changes.subscribe(() =>
  // Whoever tells may ask by themselves.
  queueMicrotask(() => {
    if (account.isStale) void UserSessionService.refreshUserInfo().catch(() => {});
    if (rights.isStale && BlocObj.user.isLogin) void UserSessionService.updateUserPermission().catch(() => {});
  }),
);

/** Something was paid or bought where this phone did not see it: in a browser, or on another phone. */
function tellSurprises(before: User | undefined, now: User): void {
  const has = ({ balance, vip_level, vip_time }: User) => `${balance} ${vip_level} ${vip_time}`;
  if (!before || has(before) === has(now)) return;
  changes.tell();
  account.asked();
}

let hasDeclined = false;
let isAsking = false;
let signingIn: Promise<void> | undefined;
/** The account could not be reached, though nobody has signed it out. */
let isMissing = false;

let tryingAgain: Promise<void> | undefined;

async function tryAgain(): Promise<void> {
  for (let pause = firstPause; isMissing; pause = Math.min(pause * 2, longestPause)) {
    await wait(pause);
    // Somebody may have signed in by hand.
    if (BlocObj.user.isLogin) isMissing = false;
    else if (isMissing) await UserSessionService.signIn();
  }
}

/** Who is signed in on this device, and what they may do. */
export const UserSessionService = {
  /** Tells people why they were signed out and how to go on; installed at the start. */
  showSignedOut: async (_code: number): Promise<void> => {},

  /**
   * True when signed in. Otherwise the login page opens over the present one, and the callback runs when it has
   * closed, so that what was asked for can go on: `checkLogin(() => like())`. Whoever closed it without signing in
   * is not asked again by the callback.
   */
  checkLogin(loginCallback?: () => void): boolean {
    if (BlocObj.user.isLogin) return true;
    if (hasDeclined) return false;
    void navigator.push('/login', { just_close_loginsuccess: true }).then(() => {
      hasDeclined = !BlocObj.user.isLogin;
      try {
        loginCallback?.();
      } finally {
        hasDeclined = false;
      }
    });
    return false;
  },

  /** Resolves when the person who was signed out last has said how to go on; another one for each time. */
  signedOut: Promise.resolve(),

  /**
   * Says why the service has signed this device out, and how to go on; once at a time. The request layer sees to it
   * that this happens after any answer that says so.
   */
  loginOut(code: number): void {
    if (isAsking || !signedOutCodes.has(code)) return;
    isAsking = true;
    isMissing = false;
    BlocObj.user.add(new ClearUser());
    BlocObj.global.add(new ClearUnread());
    this.signedOut = this.showSignedOut(code)
      .then(
        () => Application.eventBus.fire(new PullToRefreshPage()),
        (error: unknown) => {
          appLog(`[Session] sign-out dialog failed: ${error}`);
          return wait(firstPause);
        },
      )
      .finally(() => {
        isAsking = false;
      });
  },

  /**
   * Signs the device's own account in. After a failure the client goes on without it, and it is tried again quietly;
   * an account that the service has signed out is left to the person.
   */
  signIn(): Promise<void> {
    signingIn ??= signInDevice()
      .catch((error: unknown) => {
        appLog(`用户信息加载异常: ${error}`);
        return noAnswer;
      })
      .then((code) => {
        isMissing = code !== 1 && !signedOutCodes.has(code);
        if (signedOutCodes.has(code)) this.loginOut(code);
        else if (isMissing)
          tryingAgain ??= tryAgain().finally(() => {
            tryingAgain = undefined;
          });
        else if (tryingAgain) void this.updateUserPermission().catch(() => {});
      })
      .finally(() => {
        signingIn = undefined;
      });
    return signingIn;
  },

  async refreshUserInfo(): Promise<void> {
    if (!BlocObj.user.isLogin) return isMissing ? this.signIn() : undefined;
    const tell = BlocObj.user.ask(UpdateUser);
    const isExpected = account.isStale;
    account.asked();
    const { code, data } = await UserAPI.getInfo();
    if (!BlocObj.user.isLogin) return;
    if (code !== 1 || !data?.user) return account.failed();
    try {
      const before = BlocObj.user.currentUser;
      const user = { ...readPerson(data.user), token: before?.token ?? '' };
      tell(new UpdateUser(user));
      if (!isExpected) tellSurprises(before, user);
      BlocObj.user.add(new UpdateUserLoginState(true));
      appLog('用户身份信息校验成功');
    } catch (error) {
      appLog(`用户身份信息无法读取：${error}`);
    }
  },

  async refreshUserInfoAndPermission(): Promise<void> {
    await this.refreshUserInfo();
    if (BlocObj.user.isLogin) await this.updateUserPermission();
  },

  /** Every few minutes, and whenever the client is in front again: somebody may have paid in a browser. Never returns. */
  async startRefreshUserInfo(): Promise<void> {
    phone.lifecycle.subscribe(() => {
      if (phone.lifecycle.value === 'resumed') void this.refreshUserInfo().catch(() => {});
    });
    for (;;) {
      await wait(refreshEvery);
      await this.refreshUserInfo().catch(() => {});
    }
  },

  /** False when the service does not tell; what is known then stays. */
  async updateUserPermission(): Promise<boolean> {
    const isCurrent = sameAccount();
    const counts = permissionQuestions.ask();
    rights.asked();
    const { code, data } = await UserAPI.getPermission();
    if (looseInt(code) !== 1 || !isCurrent()) return false;
    try {
      const permission = UserPermission.fromJson(looseObject(data));
      if (counts()) SessionStore.userPermission = { ...permission, is_loaded: true };
      return true;
    } catch (error) {
      appLog(`用户权限无法读取：${error}`);
      return false;
    }
  },

  /** A membership that has not ended, of whatever level. */
  isVip: (): boolean => BlocObj.user.isLogin && (BlocObj.user.currentUser?.vip_time ?? 0) > phone.now(),

  /** The name of a member level: the plans are listed from the fourth level down. */
  vipLevel(level: number): string {
    const plans = CatalogCache.pricePlans;
    return (plans.length === 4 && plans[4 - level]?.name) || 'VIP';
  },

  /** The membership in words. */
  vipInfo(): string {
    const user = BlocObj.user.currentUser;
    if (!user || user.vip_level === 0) return '尚未开通VIP';
    const name = this.vipLevel(user.vip_level);
    return user.vip_time > phone.now() ? name : `${name}已过期`;
  },

  /** Whether the viewer may watch. Asking changes nothing. */
  mayPlay: (video: VideoModel): PlayCode => playCodeOf(video, UserSessionService.isVip()),

  /** The same for a video that begins then: it takes one of the day's free plays. */
  canPlay(video: VideoModel): PlayCode {
    const code = UserSessionService.mayPlay(video);
    if (code === 1) countPlay(video, UserSessionService.isVip());
    return code;
  },

  /** How many more videos may be downloaded today. */
  canDownloadCount: (): number => downloadsLeft(),
};

Application.eventBus.on(LoginOutEvent, ({ code }) => UserSessionService.loginOut(code));
