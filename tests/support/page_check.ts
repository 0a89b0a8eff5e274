import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { Page } from '@playwright/test';

const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');

interface Finding {
  id: string;
  impact: string;
  nodes: { html: string; failureSummary: string }[];
}

/** Makes `checkPage` possible on this page. */
export const prepareChecks = (page: Page): Promise<unknown> => page.evaluate(axe);

/** Waits until a page has stood still for a moment, whatever it loads. */
export const settled = (page: Page): Promise<void> =>
  page.evaluate(
    () =>
      new Promise<void>((done) => {
        const [quiet, longest] = [200, 1200];
        const end = () => {
          observer.disconnect();
          clearTimeout(limit);
          done();
        };
        let timer = setTimeout(end, quiet);
        const limit = setTimeout(end, longest);
        const observer = new MutationObserver(() => {
          clearTimeout(timer);
          timer = setTimeout(end, quiet);
        });
        observer.observe(document.body, { childList: true, subtree: true, characterData: true });
      }),
  );

/**
 * What would be wrong for somebody on the open page: too wide for the phone, or hard to read, hear or touch. The other
 * theme differs in its colours alone.
 */
export async function checkPage(page: Page, entry: string, onlyColours = false): Promise<string[]> {
  let found = await findings(page, entry, onlyColours);
  // A busy machine may still have been drawing.
  for (let looks = 0; found.length > 0 && looks < 5; looks++) {
    await settled(page);
    found = await findings(page, entry, onlyColours);
  }
  return found;
}

const findings = (page: Page, entry: string, onlyColours: boolean): Promise<string[]> =>
  page.evaluate(
    async ([entry, onlyColours]) => {
      const element = document.querySelector<HTMLElement>(`[data-entry="${entry}"][data-current]`);
      if (!element) return [];
      // It may still be on its way in.
      const motions = document.getAnimations().filter((one) => one.effect?.getTiming().iterations !== Infinity);
      // One that stands still, such as a hidden carousel's, never ends.
      const limit = new Promise((done) => setTimeout(done, 1000));
      await Promise.race([Promise.allSettled(motions.map((one) => one.finished)), limit]);
      const found: string[] = [];
      const width = element.clientWidth;
      if (element.scrollWidth > width) found.push(`wider than the phone: ${element.scrollWidth} of ${width}`);
      const { axe } = window as unknown as { axe: { run: (...args: unknown[]) => Promise<{ violations: Finding[] }> } };
      const { violations } = await axe.run(element, {
        resultTypes: ['violations'],
        runOnly: onlyColours ? ['color-contrast'] : ['wcag2a', 'wcag2aa', 'wcag22aa'],
        iframes: false,
        elementRef: false,
      });
      for (const { id, impact, nodes } of violations) {
        if (impact !== 'serious' && impact !== 'critical') continue;
        const [first] = nodes;
        const why = first!.failureSummary.split('\n')[1]?.trim().slice(0, 200);
        found.push(`${id} (${nodes.length}): ${first!.html.slice(0, 200)} · ${why}`);
      }
      return found;
    },
    [entry, onlyColours] as const,
  );
