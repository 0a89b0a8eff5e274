/*
 * Opening the client must give its title, a loopback root address and a record array.
 */
import { expect, test } from './support/client';

test('one address opens the client', async ({ client, page, phone }) => {
  await client.open(page);
  await expect(page).toHaveTitle('云帆');
  await expect(page).toHaveURL(/^http:\/\/127\.0\.0\.1:\d+\/$/);
  expect(await phone.record()).toEqual(expect.any(Array));
});
