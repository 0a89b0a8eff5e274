/*
 * Tries the editing form against a service started in the same process and a phone that the tests
 * control. Rules on `client.door` decide what the service answers, while `phone` supplies picked
 * files and permissions. Both are shared by all tests here, so rules and permissions are taken
 * back after use.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { UserAPI } from '@/core/services/api/api_user';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { type InProcess, startInProcess } from '../../../../tests/support/in_process';
import { ThreadEditController } from './thread_edit_controller';

let client: InProcess;
const phone = createPhone();
beforeAll(async () => {
  client = await startInProcess();
  installPhone(phone);
  // Comes last, as it already needs the service started above.
  await UserAPI.getInfo();
});
afterAll(() => client.close());

/**
 * The constructor starts loading the tags without handing out a promise, so the state is watched
 * instead.
 */
const loaded = (form: ThreadEditController) => vi.waitFor(() => expect(form.state.tagLoading).toBe('done'));

it('takes twenty tags, and lets go of those that the service no longer has', async () => {
  // One more than the limit of 20; the blanks around the names are there to be trimmed.
  const list = Array.from({ length: 21 }, (_, place) => ({ id: place + 1, tag_name: ` 标签${place + 1} ` }));
  await client.door.rule({
    path: '/community/tags',
    code: 1,
    data: { list: [...list, { id: 0, tag_name: '无' }, null] },
  });
  const form = new ThreadEditController();
  await loaded(form);
  expect([form.state.tags.size, form.state.tags.get(1)]).toEqual([21, '标签1']);
  // Ids 1 to 20 are taken and the press on 21 is refused.
  for (const { id } of list) form.toggleTag(id);
  expect(form.state.tagIds).toHaveLength(20);

  await client.door.clearRules();
  // A failed refresh must not cost the person the 20 chosen tags.
  await client.door.rule({ path: '/community/tags', status: 500 });
  await form.loadTags();
  expect([form.state.tagLoading, form.state.tagIds.length]).toEqual(['failed', 20]);
  await client.door.clearRules();
  // `slice(18)` leaves ids 19, 20 and 21; 21 was never chosen, so 19 and 20 remain.
  await client.door.rule({ path: '/community/tags', code: 1, data: { list: list.slice(18) } });
  await form.loadTags();
  expect(form.state.tagIds).toEqual([19, 20]);
  await client.door.clearRules();
});

it.each([
  ['a photo', (form: ThreadEditController) => form.takePhoto()],
  ['a film', (form: ThreadEditController) => form.selectVideo('camera')],
])('says that the camera is closed to %s, and leads to the settings', async (_, take) => {
  // Answers yes to the question, which is what leads on to the settings.
  const ask = vi.spyOn(KxDialog, 'ask').mockResolvedValue(true);
  phone.setPermission('camera', 'permanently_denied');
  await take(new ThreadEditController());
  await vi.waitFor(() => expect(phone.record.at(-1)?.kind).toBe('open_settings'));
  expect(ask).toHaveBeenCalledOnce();
  phone.setPermission('camera', undefined);
  ask.mockRestore();
});

it('leaves out moving pictures that are too large, and what there is no room for', async () => {
  const picture = (size: number, type = 'image/gif') => new File([new Uint8Array(size)], 'a', { type });
  const form = new ThreadEditController();
  // The first is exactly at the limit and stays, the second is one byte over and goes, and the
  // limit does not concern the PNG.
  phone.pick([picture(5_242_848), picture(5_242_849), picture(9, 'image/png')]);
  await form.selectImages();
  expect(form.state.pictures).toHaveLength(2);
  // 2 and 17 would make 19, one more than fits.
  phone.pick(Array.from({ length: 17 }, () => picture(9)));
  await form.selectImages();
  expect(form.state.pictures).toHaveLength(18);
  phone.pick([picture(9)]);
  await form.takePhoto();
  expect(form.state.pictures).toHaveLength(18);
});
