/*
 * Walks through the app's pages in three sizes of window and reports buttons and pages that reach
 * beyond the edge. The test prepares arguments for the routes, then hands walk to the page, where
 * it opens, measures and leaves one route after another. What it finds comes back as lines of
 * text, so an empty list is a pass. Memory is read after each round and compared between the last
 * two.
 */
import { expect, test } from '../support/client';
import { argumentsFor } from '../support/route_arguments';
import { UnwatchedPage } from '../support/unwatched_page';

/** They are gone through by every other scenario, or belong to somebody else's site. */
const left = new Set(['/', '/ad', '/index', '/index2', '/web', '/my/webcustomer', '/live']);

/**
 * What walk is given crosses into the page, so it is plain data: the set of routes to leave out
 * travels as an array.
 */
interface Walk {
  theme: string;
  given: Record<string, unknown>;
  left: string[];
}

/** Opens and leaves every page; answers what reaches beyond the phone's edge. */
async function walk({ theme, given, left }: Walk): Promise<string[]> {
  // From here on the code runs inside the page. It can't reach the constants or imports of the
  // module, which is why its helpers are declared within it.
  const phone = window.phone!;
  const wait = (milliseconds: number) => new Promise((done) => setTimeout(done, milliseconds));
  // Climbs from the element towards the page and stops below it, so a page that is itself too wide
  // excuses nothing. The one pixel allows for rounding.
  const scrolls = (element: Element | null, page: Element): boolean =>
    !!element &&
    element !== page &&
    (element.scrollWidth > element.clientWidth + 1 || scrolls(element.parentElement, page));
  // Here the page itself counts too, since pages may scroll downwards. Being taller than its frame
  // is not enough: the style must let the element scroll.
  const rolls = (element: Element, page: Element): boolean =>
    (element.scrollHeight > element.clientHeight + 1 && /auto|scroll/.test(getComputedStyle(element).overflowY)) ||
    (element !== page && rolls(element.parentElement!, page));
  // To the right, only a button that straddles the edge is cut off. With the edge at 320, one from
  // 300 to 330 counts, while one from 325 to 355 lies wholly outside and does not. Below, anything
  // past the edge counts unless an ancestor scrolls.
  const isCutOff = (button: Element, page: Element) => {
    const edge = page.getBoundingClientRect();
    const { left, right, bottom, width } = button.getBoundingClientRect();
    if (width === 0 || !button.checkVisibility() || button.closest('[inert]')) return false;
    const crosses = left < edge.right - 1 && right > edge.right + 1;
    // Rows that scroll sideways go on beyond the edge.
    return (
      (crosses && !scrolls(button.parentElement, page)) ||
      (bottom > edge.bottom + 1 && !rolls(button.parentElement!, page))
    );
  };
  const pageOf = (name: string) => document.querySelector(`[data-entry="${name}"][data-current]`);
  // A route that has led elsewhere has no current page under its name and yields nothing.
  const look = (name: string): string[] => {
    const page = pageOf(name);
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
    // Its code may still be on its way.
    for (let tries = 0; pageOf(name)?.textContent === '' && tries < 50; tries++) await wait(50);
    // The wait for code above ends after at most 50 × 50 ms, the one for movement below after 10 ×
    // 300 ms. What still sticks out then is recorded.
    await wait(150);
    // What is on its way in may reach beyond the edge for a moment.
    for (let tries = 0; look(name).length > 0 && tries < 10; tries++) await wait(300);
    found.push(...look(name));
    phone.home();
    await wait(50);
  }
  return found;
}

test('three times through all pages, on small, large and lying phones: nothing is cut off, and the memory stays level', {
  tag: '@alone',
}, async ({ client, browser, service }) => {
  test.setTimeout(600_000);
  const page = await UnwatchedPage.open(browser, client.address);
  const isHome = () => document.querySelector('[data-testid="home"]') !== null;
  // A call that fails while the page is still loading counts as not yet home, so the poll goes on.
  await expect.poll(() => page.run(isHome, null).catch(() => false)).toBe(true);
  const given = await argumentsFor(service);
  const memory: number[] = [];
  for (const [width, height, theme] of [
    [320, 640, 'light'],
    [430, 932, 'dark'],
    [852, 393, 'light'],
  ] as const) {
    await page.resize(width, height);
    expect(await page.run(walk, { theme, given, left: [...left] }), `at ${width} × ${height}`).toEqual([]);
    memory.push(await page.memory());
  }
  // The first round also loads the code of the pages, so its figure is left out of the comparison
  // and appears only in the message.
  expect(memory[2]! - memory[1]!, memory.join(', ')).toBeLessThan(25);
});
