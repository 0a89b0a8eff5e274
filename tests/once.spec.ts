import type { Page } from '@playwright/test';
import type { PhoneHand } from './support/client';
import { expect, test } from './support/client';
import { expectBalance, top } from './support/purse';
import type { ServiceDoor } from './support/service_door';

test.use({ settings: { missions: { limit: 30_000, patience: 2000 } } });

const path = '/game/balance_transfer_to_game';

/** ¥50 leave for a game, and the service takes its time. */
async function transferSlowly(page: Page, phone: PhoneHand, service: ServiceDoor): Promise<void> {
  await service.changeViewer({ add_money: 20_000, phone: '13900002468' });
  await service.rule({ path, delay: 8000, times: 1 });
  await phone.open('/my/moneyconvert');
  await page.getByRole('button', { name: '转入游戏' }).click();
  await top(page).getByLabel('转入金额').fill('50');
  await top(page).getByRole('button', { name: '确认转入' }).click();
  await expect(page.getByText('正在提交...')).toBeVisible();
  await expect.poll(() => service.requests(path)).toHaveLength(1);
}

const told = (page: Page) => page.getByText('¥50.00 转入游戏成功');

test('a payment that takes long goes on by itself, and its end is told wherever the person is', async ({
  client,
  page,
  phone,
  service,
}) => {
  test.slow();
  await client.openHome(page);
  await transferSlowly(page, phone, service);
  await expect(page.getByText('正在确认，请勿重复提交')).toBeVisible();
  await page.getByRole('button', { name: '确定', exact: true }).click();
  await top(page).getByRole('button', { name: '确认转入' }).click();
  await expect(page.getByText('正在确认，请勿重复提交')).toBeVisible();
  await page.getByRole('button', { name: '确定', exact: true }).click();
  await phone.open('/my/setting');
  await expect(told(page)).toBeVisible({ timeout: 15_000 });
  await expect(page.getByText('正在确认')).toHaveCount(0);
  await page.getByRole('button', { name: '确定', exact: true }).click();
  expect(await service.requests(path)).toHaveLength(1);
  await expectBalance(page, phone, '159.90');
});

for (const [what, interrupt] of [
  ['page', async () => {}],
  [
    'host',
    async (client: { stopHost(): Promise<void>; startHost(): Promise<void> }) => {
      await client.stopHost();
      await client.startHost();
    },
  ],
] as const)
  test(`a payment during which the ${what} dies is not lost, and not paid again`, async ({
    client,
    page,
    phone,
    service,
  }) => {
    test.slow();
    await client.openHome(page);
    await transferSlowly(page, phone, service);
    await page.goto('about:blank');
    await interrupt(client);
    await client.openHome(page);
    await expect(told(page)).toBeVisible({ timeout: 45_000 });
    await page.getByRole('button', { name: '确定', exact: true }).click();
    expect(await service.requests(path)).toHaveLength(1);
    await expectBalance(page, phone, '159.90');
  });
