import { expect, test, vi } from 'vitest';
import { UserSessionService } from '@/core/services/user_session_service';
import { VideoUploadController } from './video_upload_controller';

vi.spyOn(UserSessionService, 'updateUserPermission').mockResolvedValue(true);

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
