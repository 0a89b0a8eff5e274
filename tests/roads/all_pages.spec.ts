import { expect, test } from '../support/client';
import { argumentsFor } from '../support/route_arguments';
import { UnwatchedPage } from '../support/unwatched_page';

/** They are gone through by every other scenario, or belong to somebody else's site. */
const left = new Set(['/', '/ad', '/index', '/index2', '/web', '/my/webcustomer', '/live']);

interface Walk {
  theme: string;
  given: Record<string, unknown>;
  left: string[];
}

/** Opens and leaves every page; answers what reaches beyond the phone's edge. */
async function walk({ theme, given, left }: Walk): Promise<string[]> {
  const phone = window.phone!;
  const wait = (milliseconds: number) => new Promise((done) => setTimeout(done, milliseconds));
  const scrolls = (element: Element | null, page: Element): boolean =>
    !!element &&
    element !== page &&
    (element.scrollWidth > element.clientWidth + 1 || scrolls(element.parentElement, page));
  const isCutOff = (button: Element, page: Element) => {
    const { left, right, width } = button.getBoundingClientRect();
    const crosses = width > 0 && left < innerWidth - 1 && right > innerWidth + 1;
    // Rows that scroll sideways go on beyond the edge.
    return crosses && button.checkVisibility() && !scrolls(button.parentElement, page);
  };
  const look = (name: string): string[] => {
    const page = document.querySelector(`[data-entry="${name}"]:not([inert])`);
    if (!page) return [];
    const cut = [...page.querySelectorAll('button')].filter((button) => isCutOff(button, page));
    const isWide = page.scrollWidth > page.clientWidth;
    return [
      ...(isWide ? [`${name} is ${page.scrollWidth} wide`] : []),
      ...cut.map(({ textContent }) => `${name}: ${textContent}`),
    ];
  };

  document.documentElement.dataset.theme = theme;
  const found: string[] = [];
  for (const name of await phone.routes()) {
    if (left.includes(name)) continue;
    phone.open(name, given[name]);
    await wait(250);
    // What is on its way in may reach beyond the edge for a moment.
    for (let tries = 0; look(name).length > 0 && tries < 10; tries++) await wait(300);
    found.push(...look(name));
    phone.home();
    await wait(50);
  }
  return found;
}

test('three times through all pages, on small and large phones: nothing is cut off, and the memory stays level', {
  tag: '@alone',
}, async ({ client, browser, service }) => {
  test.setTimeout(600_000);
  const page = await UnwatchedPage.open(browser, client.address);
  const isHome = () => document.querySelector('[data-testid="home"]') !== null;
  await expect.poll(() => page.run(isHome, null).catch(() => false)).toBe(true);
  const given = await argumentsFor(service);
  const memory: number[] = [];
  for (const [width, height, theme] of [
    [320, 640, 'light'],
    [430, 932, 'dark'],
    [393, 852, 'light'],
  ] as const) {
    await page.resize(width, height);
    expect(await page.run(walk, { theme, given, left: [...left] }), `at ${width} × ${height}`).toEqual([]);
    memory.push(await page.memory());
  }
  expect(memory[2]! - memory[1]!, memory.join(', ')).toBeLessThan(25);
});
