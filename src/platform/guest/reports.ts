/*
 * Listens to the page's window, document and console and turns what happens there into messages.
 * The console and error listeners are set before `start` is said; progress and titles follow, and
 * the window's load event ends with 100 and `stop`. A page that leads to another site says `start`
 * and then goes there, without the later listeners.
 */
import type { PageSide } from './page_side';

/** Tells the client how the page loads, what it is called and what it writes to the console. */
export function report({ facts, say, realAddress }: PageSide): void {
  for (const level of ['debug', 'log', 'info', 'warn', 'error'] as const) {
    const original = console[level].bind(console);
    console[level] = (...values: unknown[]) => {
      original(...values);
      say({ kind: 'console', level: level === 'log' ? 'info' : level, text: values.map(inWords).join(' ') });
    };
  }
  // Failed pictures and scripts do not bubble, so only a capturing listener hears them; script
  // errors have the window as target.
  window.addEventListener(
    'error',
    (event) => {
      const source = event.target;
      if (source instanceof HTMLElement) {
        const url =
          (source as HTMLImageElement).currentSrc || source.getAttribute('src') || source.getAttribute('href');
        if (url) say({ kind: 'missing', url: realAddress(url) });
      } else say({ kind: 'console', level: 'error', text: `Uncaught ${event.message}` });
    },
    true,
  );
  window.addEventListener('unhandledrejection', ({ reason }) =>
    say({ kind: 'console', level: 'error', text: `Uncaught (in promise) ${reason}` }),
  );
  // Runs in the bubbling phase, after the page's own handlers had their chance to prevent it.
  window.addEventListener('keydown', (event) => {
    if (event.key === 'Escape' && !event.defaultPrevented && !event.isComposing) say({ kind: 'back' });
  });

  say({ kind: 'start', url: realAddress(location.href), status: facts.status, error: facts.error });
  if (facts.redirect) {
    location.replace(facts.redirect);
    return;
  }

  let title = '';
  const watchTitle = () => {
    if (document.title === title) return;
    title = document.title;
    say({ kind: 'title', title });
  };
  new MutationObserver(watchTitle).observe(document, { subtree: true, childList: true, characterData: true });

  let arrived = 0;
  const progress = () => {
    // The parts that are known so far: the number grows while the page is read.
    const parts = document.querySelectorAll('img, script[src], link[rel=stylesheet]').length;
    const read = document.readyState === 'loading' ? 20 : 40;
    // With 3 of 4 parts arrived after parsing, 40 + 55 * 0.75 gives 81. It stays at 95 or below,
    // so 100 comes only from the load event.
    say({ kind: 'progress', percent: Math.round(read + 55 * Math.min(1, arrived / Math.max(1, parts))) });
  };
  const onPart = (event: Event) => {
    if (event.target === document || event.target === window) return;
    arrived++;
    progress();
  };
  window.addEventListener('load', onPart, true);
  document.addEventListener('DOMContentLoaded', progress);
  window.addEventListener('load', () => {
    // Pictures that load later must not pull the number back below 100.
    window.removeEventListener('load', onPart, true);
    watchTitle();
    say({ kind: 'progress', percent: 100 });
    say({ kind: 'stop', url: realAddress(location.href) });
  });
}

function inWords(value: unknown): string {
  // An Error would become "{}" as JSON, without its message.
  if (typeof value !== 'object' || value === null || value instanceof Error) return String(value);
  try {
    return JSON.stringify(value) ?? String(value);
  } catch {
    // Reached for values that JSON refuses, such as an object that contains itself.
    return String(value);
  }
}
