import { expect, test } from './support/client';
import { checkPage, prepareChecks, settled } from './support/page_check';
import { argumentsFor } from './support/route_arguments';

/** They are gone through by every other scenario. */
const starts = new Set(['/', '/ad', '/index', '/index2']);
/** Pages of the home shell, which one leaves by its bar. */
const tabs = new Set(['/shortvideo', '/live', '/game', '/bbs', '/my']);
/** Their controls go by themselves; a game is left through its menu, or by two quick backs. */
const immersive = new Set(['/game/play', '/ai_drama/player']);
const shares = 4;

for (let share = 0; share < shares; share++)
  test(`every page can be opened, read and left, in both themes (${share + 1} of ${shares})`, async ({
    client,
    page,
    phone,
    service,
  }) => {
    // A hundred pages, on a machine that may have much other work.
    test.setTimeout(300_000);
    await client.openHome(page);
    await prepareChecks(page);
    const given = await argumentsFor(service);
    const names = (await phone.routes()).filter((name) => !starts.has(name));
    const problems: string[] = [];
    if (share === 0) for (const problem of await checkPage(page, '/index')) problems.push(`home: ${problem}`);
    for (const name of names.filter((_, at) => at % shares === share)) {
      await phone.open(name, given[name]);
      await settled(page);
      const own = page.locator(`[data-entry="${name}"][data-current]`);
      for (const theme of ['light', 'dark'] as const) {
        await page.evaluate((theme) => {
          document.documentElement.dataset.theme = theme;
        }, theme);
        for (const problem of await checkPage(page, name, theme === 'dark'))
          problems.push(`${name} ${theme}: ${problem}`);
      }
      // A page that needs a person, or something to show, may have led on by itself.
      const back = own.getByRole('button', { name: /^(返回|关闭|取消)$/ }).first();
      if (!tabs.has(name) && !immersive.has(name) && (await own.count()) > 0)
        await back.waitFor({ state: 'attached', timeout: 5000 }).catch(() => problems.push(`${name}: no way back`));
      await phone.home();
    }
    expect(problems).toEqual([]);
  });
