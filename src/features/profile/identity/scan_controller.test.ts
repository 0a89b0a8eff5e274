/*
 * Runs the scanner against a service in the same process, with the camera, the canvas and the QR
 * reader replaced. What the reader "sees" is a variable, so the card can lie still in front of the
 * camera for the whole test.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { SessionStore } from '@/core/globals/session_store';
import { navigator } from '@/core/router/navigator';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { installPhone } from '@/platform/phone';
import { device } from '../../../../service/testing/caller';
import { installBlankPages } from '../../../../tests/support/blank_pages';
import { type InProcess, phoneThatRestarts, signIn, startInProcess } from '../../../../tests/support/in_process';
import { IdentityCardQrPayload } from './identity_card_qr_payload';
import { ScanController } from './scan_controller';

/**
 * The mock reads this at each look, not when it is set up, so the test can fill it in later.
 */
let card = '';
vi.mock('@/kit/qr/read_qr', () => ({ readQr: async () => card }));

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  const camera = { close() {}, torch() {} };
  installPhone(Object.assign(phoneThatRestarts(), { openCamera: async () => camera }));
  installBlankPages();
  vi.stubGlobal(
    'OffscreenCanvas',
    class {
      /**
       * The picture may be empty because the mocked reader ignores what it is given.
       */
      getContext = () => ({ drawImage() {}, getImageData() {} });
    },
  );
});
afterAll(async () => {
  vi.unstubAllGlobals();
  await client.close();
});
afterEach(() => vi.restoreAllMocks());

test('a card held still is read again after it was refused, and leads to its account', async () => {
  await signIn();
  const other = device(client.service);
  const { user } = (await other.call('/user/user_info')).data;
  const { qr_login_signature } = (await other.call('/user/identity_card')).data;
  card = new IdentityCardQrPayload(user.guid, qr_login_signature).encode();
  vi.spyOn(KxDialog, 'ask').mockResolvedValue(true);
  const data = { user: { ...user, guid: '' }, token: 'new' };
  // Both prepared answers hold for one request: one reports success with an empty guid, the other
  // is an error.
  await client.door.rule({ path: '/user/user_info', code: 1, data, times: 1 });
  await client.door.rule({ path: '/user/user_info', code: -1, error: '请稍后重试', times: 1 });

  navigator.reset('/my/scan');
  const scanner = new ScanController(navigator.top!, undefined);
  // A width other than 0 is needed, or each look would end before reading.
  await scanner.start({ videoWidth: 8, videoHeight: 8 } as HTMLVideoElement);
  await vi.waitFor(() => expect(scanner.state.refusal).toBe('登录失败，请稍后重试'), 5000);
  // A refusal holds the same code back for 3500 ms, and the next look comes up to 250 ms later, so
  // this wait has to be longer than that.
  await vi.waitFor(() => expect(navigator.top!.name).toBe('/index'), 8000);
  scanner.dispose();
  expect(SessionStore.localData.user_guid).toBe(user.guid);
});
