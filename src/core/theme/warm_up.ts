import { wait } from '@/core/utils/wait';

const weights = [400, 600];
const sizes = [10, 11, 12, 13, 14, 15, 16, 17, 18, 20, 22, 24, 26];
/** Each kind brings a style sheet or a layout of its own. */
const elements = ['input', 'textarea', 'progress', 'svg', 'video'];

const whenIdle = (): Promise<unknown> =>
  // Safari has none.
  typeof requestIdleCallback === 'function' ? new Promise((go) => requestIdleCallback(go)) : wait(50);

/**
 * The first text of a size, the first field and the first film cost the browser some milliseconds each, which on a
 * slow phone would hold up the page that brings them. Here they are met one at a time, while nothing else happens.
 */
export async function warmUp(): Promise<void> {
  const lines = weights.flatMap((weight) =>
    sizes.map((size) => {
      const line = document.createElement('div');
      line.textContent = '云1';
      line.style.font = `${weight} ${size}px / 1 var(--font)`;
      return line;
    }),
  );
  for (const thing of [...lines, ...elements.map((name) => document.createElement(name))]) {
    await whenIdle();
    thing.style.cssText += 'position: absolute; visibility: hidden; contain: layout';
    document.body.append(thing);
    thing.getBoundingClientRect();
    thing.remove();
  }
}
