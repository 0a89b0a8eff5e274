/*
 * Pins down the text format of the identity card: fields survive a round trip, and unreadable
 * codes fall into the right one of two refusals.
 */
import { expect, test } from 'vitest';
import { IdentityCardQrPayload, readCard } from './identity_card_qr_payload';

test('whatever stands in the fields comes back as it was', () => {
  const payload = new IdentityCardQrPayload('a|b%c+d e', '签名*');
  expect(payload.encode()).toBe('YFN_QR_LOGIN_V1|a%7Cb%25c%2Bd%20e|%E7%AD%BE%E5%90%8D*');
  expect(IdentityCardQrPayload.tryDecode(payload.encode())).toEqual(payload);
});

// The marker is case-sensitive. A blank signature, even as %20, is invalid; a blank guid, a fourth
// part or a broken escape such as %2 is damaged.
test.each([
  ['https://example.com', 'invalid'],
  ['yfn_qr_login_v1|guid|signature', 'invalid'],
  ['YFN_QR_LOGIN_V1|guid', 'invalid'],
  ['YFN_QR_LOGIN_V1|guid|', 'invalid'],
  ['YFN_QR_LOGIN_V1|guid|%20', 'invalid'],
  ['YFN_QR_LOGIN_V1||signature', 'damaged'],
  ['YFN_QR_LOGIN_V1|guid|signature|more', 'damaged'],
  ['YFN_QR_LOGIN_V1|gu%2|signature', 'damaged'],
  ['YFN_QR_LOGIN_V1|guid|%ff', 'damaged'],
])('%s is %s', (text, reading) => {
  expect(readCard(text)).toBe(reading);
});
