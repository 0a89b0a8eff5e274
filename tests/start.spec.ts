/*
 * Follows the client's start to the home shell, undisturbed and when the service is away, the
 * session has ended, the host dies or a stored preference is damaged. Service rules are set before
 * the page opens, because the start sends its requests by itself. A stopped service or host
 * returns at its old address, so an open page can reach it again.
 */
import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { barOrder, homeTabs } from '@/core/router/home_tabs';
import { pictureOf } from '../service/content';
import { expect, test } from './support/client';
import { homeTab, Tab } from './support/home_tab';

test('a start says what it does and ends at the home shell', async ({ client, page, service }) => {
  // Without the delays both texts could be gone before an assertion looks for them.
  await service.rule({ path: '/status', delay: 1200 });
  await service.rule({ path: '/config', delay: 1200 });
  await client.open(page);
  await expect(page.getByText('连接服务器...')).toBeVisible();
  await expect(page.getByText('加载数据...')).toBeVisible();
  await expect(page.getByTestId('home')).toBeVisible();
  // Each pattern is bound only at its end, so a button may hold other text before its label. Given
  // as a list, they also fix the number and order of the buttons.
  const names = barOrder.map((tab) => new RegExp(`${homeTabs[tab].label}$`));
  await expect(page.getByRole('navigation').getByRole('button')).toHaveText(names);
});

test('an advertisement counts down, and opens the page that it names', async ({ client, page, service }) => {
  const splash = [{ id: 1, image_url: pictureOf('tall/lighthouse'), target_url: '/my/vip' }];
  await service.rule({ path: '/config', data: { res_server: `${client.service}/`, splash } });
  await client.open(page);
  await expect(page.getByText('5 跳过')).toBeVisible();
  await expect(page.getByText('广告', { exact: true })).toBeVisible();
  await expect(page.getByText('4 跳过')).toBeVisible();
  await page.getByLabel('查看广告').tap();
  await expect(page.getByRole('heading', { name: 'VIP购买' })).toBeVisible();
  await page.getByLabel('返回').tap();
  await expect(homeTab(page, Tab.longVideo)).toBeVisible();

  await page.reload();
  // The number is left open, since the tap may fall at any second of the count.
  await page.getByText(/跳过/).tap();
  await expect(page.getByTestId('home')).toBeVisible();
});

test('without the service there is a way to try again and a way to the downloads', async ({ client, page, phone }) => {
  await client.stopService();
  await client.open(page);
  await expect(page.getByText('线路不可用，请重试！')).toBeVisible();
  await expect(page.getByRole('heading', { name: '加载失败' })).toBeVisible();
  // Going back must not leave the failure page: its button is still needed below.
  await phone.back();
  await client.startService();
  await page.getByRole('button', { name: '重新加载' }).tap();
  await expect(page.getByTestId('home')).toBeVisible();

  await client.stopService();
  await page.reload();
  await page.getByRole('button', { name: '观看离线缓存' }).tap();
  await expect(page.getByRole('heading', { name: '下载管理' })).toBeVisible();
  await client.startService();
  await page.getByRole('button', { name: '去发现' }).tap();
  await expect(page.getByTestId('home')).toBeVisible();
});

test('a device that was signed out says so and starts again', async ({ client, page, service }) => {
  // Each path refuses only once, so the start that follows the tap gets through.
  for (const path of ['/order/payment_list', '/channel/list', '/user/user_info'])
    await service.rule({ path, code: -6, times: 1 });
  await client.open(page);
  await expect(page.getByText('账号已在其他设备登录')).toBeVisible();
  await expect(page.getByText('加载失败')).toHaveCount(0);
  await page.getByRole('button', { name: /^使用.*账号$/ }).tap();
  await expect(page.getByTestId('home')).toBeVisible();
  await expect(page.getByRole('tab', { name: '推荐' })).toHaveAttribute('aria-selected', 'true');
});

for (const moment of ['初始化...', '连接服务器...', '加载数据...']) {
  test(`a host that dies at "${moment}" and comes back costs at most a second try`, async ({
    client,
    page,
    service,
  }) => {
    const errors: string[] = [];
    // The shared fixture overlooks errors about a host that went away; this list keeps them, so
    // here they fail the test too.
    page.on('pageerror', (error) => errors.push(String(error)));
    if (moment !== '初始化...') await service.rule({ path: '/status', delay: 600, times: 1 });
    await service.rule({ path: '/config', delay: 600, times: 1 });
    // A fast start shows it more briefly than anybody can ask for it.
    const reached = new Promise<void>((resolve) => void page.exposeFunction('reached', resolve));
    // Runs before the page's own scripts, so even the first text is noticed. It watches the
    // document because there may be no body yet.
    await page.addInitScript((moment) => {
      const look = () => {
        if (!document.body?.textContent.includes(moment)) return;
        screen.disconnect();
        (window as unknown as { reached(): void }).reached();
      };
      const screen = new MutationObserver(look);
      // Text may also change inside a node that stays, which childList alone would not report.
      screen.observe(document, { childList: true, subtree: true, characterData: true });
    }, moment);
    // Waiting for the load event could let the moment pass before the host is stopped.
    await page.goto(client.address, { waitUntil: 'commit' });
    await reached;
    await client.stopHost();
    await client.startHost();
    const [home, retry] = [page.getByTestId('home'), page.getByRole('button', { name: '重新加载' })];
    await expect(home.or(retry)).toBeVisible();
    if (await retry.isVisible()) await retry.tap();
    await expect(home).toBeVisible();
    expect(errors).toEqual([]);
  });
}

test('any one damaged preference leaves the client able to start', async ({ client, page }) => {
  test.slow();
  await client.openHome(page);
  const place = join(client.data, 'system', 'preferences.json');
  const read = async () => JSON.parse(await readFile(place, 'utf8').catch(() => '{}'));
  // The phone writes after it has answered, so a copy taken at once could lack keys that the loop
  // has to damage.
  await expect.poll(read).toHaveProperty('startup_config_cache_time');
  const sound = await read();
  // A fresh client may not have written these yet; values that exist stay as they are.
  for (const key of ['video_download_task', 'search_history', 'game_history', 'app_environment']) sound[key] ??= '[]';
  for (const key of Object.keys(sound)) {
    // The host is down while the file changes, so it cannot write over the damage and has to read
    // the file anew.
    await client.stopHost();
    // Each round starts from the sound copy, so exactly one value is damaged. The file itself
    // stays valid JSON; only the text stored under the key breaks off.
    await writeFile(place, JSON.stringify({ ...sound, [key]: '{"damaged' }));
    await client.startHost();
    await client.open(page);
    await expect(page.getByTestId('home'), key).toBeVisible();
  }
});
