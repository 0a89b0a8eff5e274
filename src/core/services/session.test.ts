/*
 * Runs the account, session and storage code in this process against a service that the tests
 * steer through client.door, with a simulated phone whose clock can be set. It covers what a day
 * allows, changing accounts, late or refused answers, and the recovery of a damaged device record.
 * The tests share the client, the phone and the global state in SessionStore, BlocObj and
 * navigator, so each new one has to set up the user or record it relies on and limit or clear its
 * rules and mocks.
 */
import { readdirSync, readFileSync, statSync, truncateSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { LocalPersistenceService } from '@/core/reserved/local_persistence_service';
import { SearchHistoryManager } from '@/core/reserved/search_history_manager';
import { LocalData } from '@/domain/models/local_data';
import { User } from '@/domain/models/user';
import { VideoModel, VideoModelExtInfo } from '@/domain/models/video';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { host } from '@/platform/host';
import type { SimulatedPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { AccountService } from '@/shared/account/account_service';
import { CommentDrafts } from '@/shared/comments/comment_drafts';
import { device } from '../../../service/testing/caller';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { type InProcess, phoneThatRestarts, startInProcess } from '../../../tests/support/in_process';
import { SessionStore } from '../globals/session_store';
import { navigator } from '../router/navigator';
import { BlocObj } from '../state/bloc_obj';
import { UpdateUnReadMessageCount } from '../state/global_bloc';
import { ClearUser, UpdateUser } from '../state/user_bloc';
import { UserAPI } from './api/api_user';
import { VideoAPI } from './api/api_video';
import { StorageService } from './storage_service';
import { UnreadCountService } from './unread_count_service';
import { UserSessionService } from './user_session_service';

let client: InProcess;
let phone: SimulatedPhone;
/**
 * Lets one timer turn pass, so that promise callbacks already due have run before a test looks at
 * the result.
 */
const settle = () => new Promise((done) => setTimeout(done));

beforeAll(async () => {
  client = await startInProcess();
  phone = phoneThatRestarts();
  installPhone(phone);
  installBlankPages();
  // Stays open beneath everything else, which is why the stack has length 1 again once a login
  // page is closed.
  void navigator.push('/index');
});
afterAll(() => client.close());

const signInAs = async (user?: User) => {
  // Puts the user straight into the state without asking the service; no user makes a visitor.
  BlocObj.user.add(user ? new UpdateUser(user) : new ClearUser());
  await settle();
};

describe('what a day allows', () => {
  const video = (id: number, more: Partial<VideoModel> = {}) => VideoModel.of({ id, ...more });
  const noon = new Date(2026, 4, 20, 12).getTime();
  // canPlay uses up the allowance, so the order counts: with three plays left, nine films in a row
  // answer 1 three times and then -1 six times.
  const free = (from: number) =>
    [0, 1, 2, 3, 4, 5, 6, 7, 8].map((each) => UserSessionService.canPlay(video(from + each)));
  const times = (one: number, none: number) => [...Array(one).fill(1), ...Array(none).fill(-1)];

  beforeEach(() => {
    // An empty record, so that plays and downloads counted by an earlier test do not carry over.
    SessionStore.localData = LocalData.of({ user_guid: 'a'.repeat(32) });
    phone.setClock(noon);
  });

  it('three free plays, eight with a phone, all of them back the next morning', async () => {
    await signInAs(User.of({ id: 5 }));
    const asked = [100, 101, 102, 103, 104].map((id) => UserSessionService.mayPlay(video(id)));
    // mayPlay only asks: five films in a row are allowed although three plays are all there is.
    expect(asked).toEqual(times(5, 0));
    expect(free(100)).toEqual(times(3, 6));
    // 100 has been played today and stays open; 103 would be a fourth film.
    expect([100, 103].map((id) => UserSessionService.mayPlay(video(id)))).toEqual([1, -1]);
    expect(UserSessionService.canPlay(video(101))).toBe(1);
    await signInAs(User.of({ id: 5, phone: '13900000001' }));
    // Three of the eight are gone, which leaves 200 to 204; 205 to 208 are refused.
    expect(free(200)).toEqual(times(5, 4));

    // Only about twelve hours later, but a new date, and the date is what counts.
    phone.setClock(new Date(2026, 4, 21, 0, 1).getTime());
    expect(UserSessionService.canPlay(video(201))).toBe(1);
    // 201 was played the day before and took nothing from the new day, so all eight are left for
    // 300 to 307.
    expect(free(300)).toEqual(times(8, 1));
    await StorageService.saveLocalData();
    expect(await client.host.modules.preferences.get('local_data')).toContain('"played_free":8');
  });

  it.each([
    ['a film of their own', User.of({ id: 5 }), { price: 500, ext_info: VideoModelExtInfo.of({ user_id: 5 }) }, 1],
    ['a film that costs money', User.of({ id: 5, vip_time: noon + 1 }), { price: 500 }, 2],
    ['a film that was bought', undefined, { price: 500, ext_info: VideoModelExtInfo.of({ is_buy: true }) }, 1],
    ['the first one of a visitor', undefined, {}, 1],
  ])('%s', async (_, user, film, answer) => {
    await signInAs(user);
    // 1 means that it plays, 2 that it has to be bought first: the member whose time has not run
    // out still gets 2 for a film with a price, while an owner or buyer gets 1.
    expect(UserSessionService.canPlay(video(1, film))).toBe(answer);
  });

  it.each([
    [undefined, 0, 0, 0],
    [0, 1, 0, 0],
    [1, 1, 2, 3],
    [2, 7, 0, 5],
    [4, 9, 9990, 9999],
  ])('downloads of level %s after %i today: %i, and %i tomorrow', async (vip_level, download_count, left, tomorrow) => {
    await signInAs(vip_level === undefined ? undefined : User.of({ id: 5, vip_level }));
    SessionStore.localData = { ...SessionStore.localData, download_lastdate: noon, download_count };
    // Level 1 has three a day, so one taken leaves two. Level 2 has five, and seven taken leave 0,
    // not -2.
    expect(UserSessionService.canDownloadCount()).toBe(left);
    // One day in milliseconds; the count belongs to the date stored with it, so the full number is
    // back. A visitor and level 0 still have none.
    phone.setClock(noon + 86_400_000);
    expect(UserSessionService.canDownloadCount()).toBe(tomorrow);
  });
});

describe('signing in', () => {
  /** Goes on as the account of another device, whose identity card is scanned. */
  const enterAnother = async () => {
    // A caller of its own at the same service, so its account and card exist without this client
    // knowing them.
    const other = device(client.service);
    const { guid, id } = (await other.call('/user/user_info')).data.user;
    const card: string = (await other.call('/user/identity_card')).data.qr_login_signature;
    const answer = await UserAPI.getInfo({ newlogin: true, userGuid: guid, qrLoginSignature: card });
    await AccountService.enter(answer, '登录成功', { qrLoginSignature: card });
    await settle();
    return { guid, id, card };
  };

  it('goes on with what was asked for, and does not ask twice', async () => {
    await signInAs();
    // Hands itself to checkLogin as what to do after the login page, so the number of its calls
    // shows whether it was repeated.
    const like = vi.fn(() => UserSessionService.checkLogin(like));
    expect(like()).toBe(false);
    expect(navigator.top?.spec).toMatchObject({ name: '/login' });
    navigator.top!.close();
    await settle();
    // Closing the page called it a second time; still nobody was signed in, but no second login
    // page was opened.
    expect([like.mock.calls.length, navigator.stack.length]).toEqual([2, 1]);

    like();
    // Signs in while the login page is open, so the repeated call finds a user and answers true.
    await signInAs(User.of({ id: 5 }));
    navigator.top!.close();
    await settle();
    expect(like.mock.results.at(-1)).toEqual({ type: 'return', value: true });
  });

  it('takes nobody for a person', async () => {
    await signInAs(User.of({ id: 5 }));
    // The answer has code 1 but a user without any data; it is rejected before it can replace the
    // one signed in.
    await expect(AccountService.enter({ code: 1, data: { user: {} } }, '登录成功')).rejects.toThrow('nobody');
    expect(BlocObj.user.userId).toBe(5);
  });

  it('changes accounts and finds the way back; no secret is left in the open', async () => {
    // Both spies keep what is logged, so that it can be searched along with the files.
    const said = vi.spyOn(console, 'warn').mockImplementation(() => {});
    const failed = vi.spyOn(console, 'error').mockImplementation(() => {});
    await AccountService.enterDeviceAccount();
    await settle();
    const own = BlocObj.user.currentUser!;

    const { guid, id, card } = await enterAnother();
    expect([BlocObj.user.userId, SessionStore.localData.login_restore_mode]).toEqual([id, 'scan']);
    expect(await AccountService.hasOtherAccount()).toBe(true);

    const { token } = BlocObj.user.currentUser!;
    const texts = [...said.mock.calls, ...failed.mock.calls].map(String);
    for (const file of readdirSync(client.data, { recursive: true, encoding: 'utf8' })) {
      const place = join(client.data, file);
      // latin1 gives every byte a character, so files that are not text can be searched too.
      if (statSync(place).isFile()) texts.push(readFileSync(place, 'latin1'));
    }
    // With a missing or shortened token the search below would prove nothing.
    expect(token).toHaveLength(32);
    for (const secret of [token, card]) expect(texts.some((text) => text.includes(secret))).toBe(false);
    // The guid does turn up, which shows that the search finds what is there.
    expect(texts.some((text) => text.includes(guid))).toBe(true);

    expect(await AccountService.enterDeviceAccount()).toBeUndefined();
    await settle();
    expect(BlocObj.user.userId).toBe(own.id);

    // The own account moves away: the device begins a new one, if its person wants that, and keeps to it.
    await client.door.post('account', { guid: own.guid, banned: true });
    // The person says no the first time and yes the second.
    const ask = vi.spyOn(KxDialog, 'ask').mockResolvedValueOnce(false).mockResolvedValueOnce(true);
    // Undefined means that the account was entered and a text is a message to show; the empty one
    // here follows the person's no, and the record keeps the old guid.
    expect(await AccountService.enterDeviceAccount()).toBe('');
    expect(SessionStore.localData.user_guid).toBe(own.guid);
    await AccountService.enterDeviceAccount();
    expect(ask).toHaveBeenCalledTimes(2);
    ask.mockRestore();
    await settle();
    const { userId } = BlocObj.user;
    // A higher id than before: the service has made a new account instead of returning to the
    // banned one.
    expect(userId).toBeGreaterThan(own.id);
    await AccountService.enterDeviceAccount();
    await settle();
    expect(BlocObj.user.userId).toBe(userId);
  });

  it('stays with its person while a full disk can not keep another one, and says so', async () => {
    await AccountService.enterDeviceAccount();
    const { guid } = await enterAnother();
    // Every write to the preferences fails from here on, as on a full disk.
    const full = vi.spyOn(host.preferences, 'set').mockRejectedValue(new Error('ENOSPC: no space left on device'));
    expect(await AccountService.enterDeviceAccount()).toBe('手机存储空间不足，请清理后重试');
    full.mockRestore();
    // Asks the service whom it takes the caller for, so the record, the state and the credentials
    // in use are shown to agree on the same account.
    const { data } = await UserAPI.getInfo();
    expect([SessionStore.localData.user_guid, BlocObj.user.userId]).toEqual([guid, (data!.user as User).id]);
    expect(await AccountService.enterDeviceAccount()).toBeUndefined();
  });

  it('leaves what belongs to the device as it is', async () => {
    await AccountService.enterDeviceAccount();
    const theirs = { theme: 'Dark', player_volume: 0.3, played_free: 2, played_videoids: [7, 8], download_count: 1 };
    // Counts hold for the day they are dated, so without today's dates they could be taken for old
    // ones.
    const today = { play_lastdate: phone.now(), download_lastdate: phone.now() };
    await StorageService.changeLocalData({ ...theirs, ...today });
    await SearchHistoryManager.addHistory('雪山');

    const { guid } = await enterAnother();
    expect(SessionStore.localData).toMatchObject({ ...theirs, user_guid: guid });
    await AccountService.enterDeviceAccount();
    // The restart and the load make the last checks read what was stored, not what is still in
    // memory.
    await client.restartHost();
    await StorageService.loadLocalData();
    expect(SessionStore.localData).toMatchObject({ ...theirs, ...today });
    expect(await LocalPersistenceService.instance.get('search_history')).toEqual(['雪山']);
  });

  it('keeps a half-written comment for whoever wrote it', async () => {
    await AccountService.enterDeviceAccount();
    CommentDrafts.keep('a film', '写到一半');
    // The draft is stored without keep being awaited, so the test waits for it before the account
    // changes.
    await expect.poll(() => client.host.modules.preferences.get('comment_drafts')).toContain('写到一半');
    await enterAnother();
    expect(CommentDrafts.of('a film')).toBe('');
    await AccountService.enterDeviceAccount();
    expect(CommentDrafts.of('a film')).toBe('写到一半');
  });

  it('goes on without rights that cannot be read', async () => {
    // A text where a boolean belongs makes the whole answer unreadable, which gives false and no
    // exception.
    await client.door.rule({ path: '/user/permission', code: 1, data: { can_post: 'yes' }, times: 1 });
    expect(await UserSessionService.updateUserPermission()).toBe(false);
  });

  it('does not take what a visitor may do for the rights of whoever has signed in', async () => {
    // The delay leaves time to change the guid while the answer is still under way; the rights in
    // it belong to the one who asked.
    await client.door.rule({ path: '/user/permission', delay: 100, times: 1 });
    const answer = UserSessionService.updateUserPermission();
    await StorageService.changeLocalData({ user_guid: 'f'.repeat(32) });
    expect(await answer).toBe(false);
    expect(SessionStore.userPermission.is_loaded).toBe(false);
  });

  it('keeps what is newer than an answer that comes late', async () => {
    await AccountService.enterDeviceAccount();
    // Holds back the first answer on each path only, so the second refresh below overtakes it.
    await client.door.rule({ path: '/user/user_info', hold: 150, times: 1 });
    await client.door.rule({ path: '/message/not_read', code: 1, data: { count: 7 }, hold: 150, times: 1 });
    // Otherwise the poll below could find a request from entering the account and go on too early.
    await client.door.clearRequests();
    const late = [UserSessionService.refreshUserInfo(), UnreadCountService.updateUnReadMessageCount()];
    // The late request has to be at the service before the level changes, or it would carry the
    // new level itself.
    await expect.poll(async () => (await client.door.requests('/user/user_info'))[0]?.device).toBeDefined();
    await client.door.changeViewer({ vip_level: 2 });
    await UserSessionService.refreshUserInfo();
    // The messages are read meanwhile.
    BlocObj.global.add(new UpdateUnReadMessageCount(0));
    await Promise.all(late);
    await settle();
    // The late answers have arrived by now, but neither the older level nor the count of 7 has
    // replaced the newer values.
    expect(BlocObj.user.currentUser?.vip_level).toBe(2);
    expect(BlocObj.global.state.unreadMsgCount).toBe(0);
  });

  it('ends by itself when any answer says so, but not when a request for somebody else was refused', async () => {
    await AccountService.enterDeviceAccount();
    // The promise below runs its function at once, so confirm closes the dialog from then on, at
    // the moment the test chooses.
    let confirm = () => {};
    const dialog = new Promise<void>((closed) => {
      confirm = closed;
    });
    const showSignedOut = vi.spyOn(UserSessionService, 'showSignedOut').mockReturnValue(dialog);
    for (const path of ['/user/user_info', '/user/login', '/video/follow', '/user/fans'])
      await client.door.rule({ path, code: -6, error: '账号已在其他设备登录' });
    // Asks about another guid, and the next line tries to sign in: -6 on these says nothing about
    // the session of this device.
    await UserAPI.getInfo({ userGuid: 'b'.repeat(32) });
    await UserAPI.login('13800000001', 'yunfan123', '');
    await settle();
    expect(showSignedOut).not.toHaveBeenCalled();
    // Two requests are refused together, yet the dialog is shown once, with the code -6.
    await Promise.all([VideoAPI.getFollow(true, 0), UserAPI.getFans(0)]);
    await settle();
    await client.door.clearRules();
    expect(showSignedOut.mock.calls).toEqual([[-6]]);
    // Signing out is checked only after the dialog has been closed.
    confirm();
    await settle();
    expect(BlocObj.user.isLogin).toBe(false);
  });
});

describe('the device record', () => {
  const restart = async () => {
    await client.restartHost();
    // Empties the memory as well, so whatever a test finds afterwards was loaded. The load answers
    // false for a record it could read or recover and true for a lost one.
    SessionStore.localData = LocalData.empty;
    return StorageService.loadLocalData();
  };

  it('loses at most the last change when its file is cut off', async () => {
    SessionStore.userPermission = { ...SessionStore.userPermission, is_loaded: true };
    await StorageService.changeLocalData({ theme: 'Dark', user_guid: 'b'.repeat(32) });
    // What the account before was allowed is not known of this one.
    expect(SessionStore.userPermission.is_loaded).toBe(false);
    await StorageService.changeLocalData({ theme: 'Light' });
    const file = join(client.data, 'system/preferences.json');
    // Cuts off half of the file right after the change to Light. What comes back is the whole
    // record before it, with Dark and the guid, not an empty one.
    truncateSync(file, Math.floor(statSync(file).size / 2));
    expect(await restart()).toBe(false);
    expect(SessionStore.localData).toMatchObject({ theme: 'Dark', user_guid: 'b'.repeat(32) });
  });

  it('moves an old plain signature to the secure store', async () => {
    // The volume is a text where a number belongs; the other fields must still be read.
    const stored = { user_guid: 'c'.repeat(32), qr_login_signature: 'plain secret', player_volume: 'loud' };
    await client.host.modules.preferences.set('local_data', JSON.stringify(stored));
    // Leaves the plain record as the only place the signature can come from.
    await client.host.modules.secureStore.remove('credential_qrLoginSignature');
    await restart();
    expect(SessionStore.localData).toMatchObject({ user_guid: 'c'.repeat(32), qr_login_signature: 'plain secret' });
    // The move goes on after the load has answered, so the plain text disappears a little later.
    await expect.poll(() => client.host.modules.preferences.get('local_data')).not.toContain('secret');
    // The record no longer holds the signature, so this time it has to come from the secure store.
    await restart();
    expect(SessionStore.localData.qr_login_signature).toBe('plain secret');
  });

  it('stays the same person when the record is lost', async () => {
    await AccountService.enterDeviceAccount();
    const { user_guid } = SessionStore.localData;
    // JSON that breaks off after the key, so no guid can be read from it.
    await client.host.modules.preferences.set('local_data', '{"user_guid":');
    expect(await restart()).toBe(true);
    // The same guid returns, so it must also be kept outside this record.
    expect(SessionStore.localData.user_guid).toBe(user_guid);
  });
});
