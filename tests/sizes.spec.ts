import { appendFile } from 'node:fs/promises';
import type { Locator, Page } from '@playwright/test';
import { stretched } from '../service/wire/stretch';
import { expect, test } from './support/client';
import { openTab, Tab } from './support/home_tab';
import { settled } from './support/page_check';
import { argumentsFor } from './support/route_arguments';
import { signIn } from './support/sign_in';
import { checkSizes } from './support/size_check';

/** They lead on by themselves. */
const starts = new Set(['/', '/ad', '/index', '/index2']);
const shares = 3;

/** What is cut or covered on purpose. */
const meant = [
  // The hour of an old film falls first.
  /^cut in height .* \(card > words > facts > span\)$/,
];

/** Writes what is found into this file and goes on: `SIZES=found.txt npx playwright test tests/sizes.spec.ts`. */
const list = process.env.SIZES;

/** A page's tabs but the first; lists of many are all drawn alike. */
const otherTabs = async (page: Page): Promise<Locator[]> =>
  (await page.locator('[data-entry][data-current]').last().getByRole('tab', { selected: false }).all()).slice(0, 4);

for (const [way, width, height] of [
  ['stands', 360, 640],
  ['lies', 640, 360],
] as const)
  for (let share = 0; share < shares; share++)
    test(`all pages hold long names, long lists and large sums on a phone that ${way} (${share + 1} of ${shares})`, async ({
      client,
      page,
      phone,
      service,
    }) => {
      test.setTimeout(400_000);
      await service.rule({ path: '/*', stretch: true });
      await client.openHome(page);
      const given = stretched(await argumentsFor(service)) as Record<string, unknown>;
      // Somebody with works, sales and invited friends.
      await signIn(page, phone, 'author');
      await phone.permission('camera', 'permanently_denied');
      await page.setViewportSize({ width, height });
      const names = ['/index', 'drama', ...(await phone.routes()).filter((name) => !starts.has(name))];
      const problems: string[] = [];
      for (const name of names.filter((_, at) => at % shares === share)) {
        if (name === 'drama') await openTab(page, Tab.drama);
        else if (name !== '/index') await phone.open(name, given[name]);
        await settled(page);
        const found = await checkSizes(page);
        for (const tab of await otherTabs(page)) {
          await tab.evaluate((element: HTMLElement) => element.click());
          await settled(page);
          found.push(...(await checkSizes(page)));
        }
        problems.push(
          ...new Set(
            found.filter((one) => !meant.some((kind) => kind.test(one))).map((problem) => `${name}: ${problem}`),
          ),
        );
        await phone.home();
      }
      if (list) await appendFile(list, problems.map((problem) => `${width}×${height} ${problem}\n`).join(''));
      else expect(problems).toEqual([]);
    });
