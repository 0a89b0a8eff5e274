/*
 * Tests who may change an avatar, how drafts of name and avatar live through a review, and which
 * picture or address a person gets. It runs against a real host on a temporary directory and a
 * simulated phone whose clock can be set. Both are installed once for all tests, so what is stored
 * or set in one test stays for the next.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeAll, describe, expect, it } from 'vitest';
import { ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { LocalStorage } from '@/core/storage/local_storage';
import { AppConfig } from '@/domain/models/app_config';
import { User } from '@/domain/models/user';
import { installHost } from '@/platform/host';
import { createHost } from '@/platform/host/create_host';
import { SimulatedPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { ProfilePrivilegeHelper as helper } from './profile_privilege_helper';

const phone = new SimulatedPhone();
/**
 * Drafts and choices are stored under the user's id, so a fresh id for each person keeps tests
 * from seeing each other's entries.
 */
let ids = 100;
const person = (values: Partial<User> = {}) => User.of({ id: ++ids, username: '小云', ...values });

// Storage and clock are reached through the installed host and phone, so both must be in place
// before any test runs.
beforeAll(() => {
  installHost(createHost({ data: mkdtempSync(join(tmpdir(), 'profile-')) }).modules);
  installPhone(phone);
});

// Level and time must both hold: level 3 fails however long it lasts, and level 4 fails when its
// time ends exactly now. A 1 in the second column puts the end 1000 ms ahead.
it.each([
  [4, 0, false],
  [4, 1, true],
  [3, 9999, false],
  [9, 9999, true],
])('level %i for %i ms more may change the avatar: %s', (vip_level, more, may) => {
  phone.setClock(1_000_000);
  // A second of grace for the clock that runs on.
  const vip_time = more === 0 ? phone.now() : phone.now() + more * 1000;
  expect(helper.isHighestLevelMember(person({ vip_level, vip_time }))).toBe(may);
});

describe('a draft', () => {
  it('is shown while it is reviewed, survives a restart and goes with the review', async () => {
    const user = person();
    const pending = helper.markUsernamePending(user, '大云');
    expect(helper.displayUsername(pending)).toBe('大云');
    // The record no longer carries the name here, so it must come from the draft that the helper
    // itself keeps.
    expect(helper.displayUsername({ ...pending, pending_username: '' })).toBe('大云');
    await helper.savePendingUsername(user.id, '大云');
    await helper.warmPendingDraft(pending);
    expect(helper.hasPendingUsername(pending)).toBe(true);
    // A status other than pending ends the draft: warming drops it from memory and from the disk,
    // as the next two checks show.
    await helper.warmPendingDraft({ ...user, username_audit_status: 'approved' });
    expect(helper.hasPendingUsername({ ...pending, pending_username: '' })).toBe(false);
    expect(await LocalStorage.get(`profile_pending_username_${user.id}`)).toBeNull();
  });

  it('never gives a file of this phone as an address', async () => {
    const user = person();
    const pending = helper.markAvatarPending(user, '/temporary/new.jpg');
    // The local path is kept out of the record and of the remote preview, yet the avatar still
    // counts as pending.
    expect([pending.pending_avatar, helper.pendingRemoteAvatarPreviewSync(pending)]).toEqual(['', '']);
    expect(helper.hasPendingAvatar(pending)).toBe(true);
    const cleared = await helper.clearPendingAvatar(pending);
    expect([cleared.avatar_audit_status, helper.pendingAvatarSync(user.id)]).toEqual(['none', '']);
    // An empty path is no draft, even when it was marked as pending.
    expect(helper.hasPendingAvatar(helper.markAvatarPending(person(), ''))).toBe(false);
  });
});

describe('built-in avatars', () => {
  // The index is the absolute id modulo 12: 25 and -25 both leave 1, and 36 leaves 0. Text is
  // trimmed and may be hexadecimal, 0x19 being 25. The last id is too large for an exact number:
  // rounded, it would leave 8 in place of 9.
  it.each([
    [25, 1],
    [-25, 1],
    [36, 0],
    [' 0x19 ', 1],
    ['9007199254740993', Number(9007199254740993n % 12n)],
  ])('%j gets number %i', (id, index) => expect(helper.fallbackSystemAvatarIndex(id)).toBe(index));

  it('belong to any text', () => {
    const index = helper.fallbackSystemAvatarIndex('小云');
    expect(index).toBe(helper.fallbackSystemAvatarIndex('小云'));
    expect(helper.systemAvatarAsset(index)).toBe(`images/avatar/${index}.jpg`);
    // Indexes outside 0 to 11 fall back to picture 0. The method is handed to map without its
    // object, so it must work without `this`.
    expect([-1, 12].map(helper.systemAvatarAsset)).toEqual(['images/avatar/0.jpg', 'images/avatar/0.jpg']);
  });

  // Only 0 to 11 are valid choices, so 12 is read like text that is no number: as no choice at
  // all.
  it.each([
    ['12', undefined],
    ['a', undefined],
    ['11', 11],
  ])('a stored choice of %j is read as %s', async (stored, index) => {
    const user = person();
    await LocalStorage.save(`profile_selected_system_avatar_${user.id}`, stored);
    // The read below is synchronous, so the stored value has to be brought into memory first.
    await helper.warmPendingDraft(user);
    expect(helper.selectedSystemAvatarIndexSync(user.id)).toBe(index);
  });
});

it('names the avatar of anybody, and a changed one anew', () => {
  ServerConfig.appConfig = { ...AppConfig.empty, res_server: 'https://r.example/' };
  const plain = 'https://r.example/data/avatar/c4ca4238a0b923820dcc509a6f75849b.f1d';
  // As long as no avatar change is recorded, asking for a fresh copy adds nothing to the address.
  expect(helper.avatarUrlForUserId(1, { bustLocalCache: true })).toBe(plain);
  SessionStore.localData = { ...SessionStore.localData, avatar_update: 17 };
  expect(helper.avatarUrlForUserId(1)).toBe(plain);
  // The recorded change becomes the query, so the address differs from the cached one; callers
  // that don't ask for this keep the plain address.
  expect(helper.avatarUrlForUserId(1, { bustLocalCache: true })).toBe(`${plain}?17`);
});
