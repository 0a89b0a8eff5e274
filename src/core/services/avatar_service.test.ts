/*
 * Checks who may change the picture and what an accepted change sends, with a client that runs in
 * the test's process. The service reads the membership from the shared user bloc, so each case
 * signs a person in and waits for the bloc before it calls the service.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { User } from '@/domain/models/user';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { BlocObj } from '../state/bloc_obj';
import { UpdateUser } from '../state/user_bloc';
import { AvatarService } from './avatar_service';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  installPhone(createPhone());
});
afterAll(() => client.close());

it('changes the avatar only for members of the fourth level whose time has not passed', async () => {
  // The pictures that come with the client.
  vi.stubGlobal('fetch', async (path: string) => new Response(path));
  const signIn = (vip_level: number, vip_time: number) =>
    BlocObj.user.add(new UpdateUser(User.of({ id: 5, vip_level, vip_time })));
  const refusal = { code: 0, error: '需要有效的4级会员才能上传头像' };
  // Each row breaks just one condition: level 3 with a minute left, then level 4 that ended a
  // millisecond ago.
  for (const [level, time] of [
    [3, Date.now() + 60_000],
    [4, Date.now() - 1],
  ] as const) {
    signIn(level, time);
    await vi.waitFor(() => expect(BlocObj.user.currentUser).toMatchObject({ vip_level: level, vip_time: time }));
    expect(await AvatarService.uploadSystemAvatar(3)).toEqual(refusal);
    expect(await AvatarService.updateAvatar('/temporary/a.jpg')).toEqual(refusal);
  }
  signIn(4, Date.now() + 60_000);
  await vi.waitFor(() => expect(BlocObj.user.currentUser?.vip_time).toBeGreaterThan(Date.now()));
  // Needs the valid member from above, since the membership is checked before the number.
  await expect(AvatarService.uploadSystemAvatar(12)).rejects.toThrow(RangeError);
  await AvatarService.uploadSystemAvatar(11);
  vi.unstubAllGlobals();
  const sent = (await client.door.requests('/user/update_avatar')).map(({ params }) => params);
  // The stubbed `fetch` answers with the path as its body, hence the encoded path. The single
  // entry also shows that the refused calls sent nothing.
  expect(sent).toEqual([{ avatar_base64: btoa('/images/avatar/11.jpg') }]);
});
