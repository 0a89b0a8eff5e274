/*
 * Checks two rules of VideoUploadController: how a film's length decides its kind and whether it
 * may be published, and that a price is asked for before sending once the free uploads are used
 * up.
 */
import { expect, test, vi } from 'vitest';
import { SessionStore } from '@/core/globals/session_store';
import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { VideoUploadController } from './video_upload_controller';

installPhone(createPhone());
installBlankPages();
void navigator.push('/index');

// The constructor asks for the rights at once; the mock keeps that away from the service.
vi.spyOn(UserSessionService, 'updateUserPermission').mockResolvedValue(true);

// Lengths are cut to whole seconds: 14.9 counts as 14 and is too short, 360.9 as 360 and is still
// short. A length of 0 is unknown, so it passes as long.
test.each([
  [0.4, false, 'short'],
  [14.9, false, 'short'],
  [15, true, 'short'],
  [360.9, true, 'short'],
  [361, true, 'long'],
  [0, true, 'long'],
])('a film of %d seconds may be published: %s, as a %s video', (seconds, may, kind) => {
  const form = new VideoUploadController('a.mp4');
  expect(form.measure(seconds)).toBe(may);
  expect(form.state.isShort).toBe(kind === 'short');
});

test('whoever has used up what is free today is asked for a price before anything is sent', async () => {
  SessionStore.userPermission = { ...SessionStore.userPermission, can_upload_free_short: 0, can_upload_paid_short: 1 };
  const form = new VideoUploadController('a.mp4');
  const send = vi.spyOn(form.sender, 'send').mockResolvedValue(undefined);
  form.set({ title: '早晨的湖' });
  // Not awaited yet, because publish waits for the price that is chosen below.
  const asked = form.publish(navigator.top!);
  expect([navigator.top!.name, send.mock.calls.length]).toEqual(['choose', 0]);
  navigator.top!.close(2);
  await asked;
  // The first call ended with the price set and nothing sent, so publishing takes a second one.
  await form.publish(navigator.top!);
  expect([form.state.price, send.mock.calls.length]).toEqual([2, 1]);
});
