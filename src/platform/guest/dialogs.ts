/*
 * Replaces the page's dialog and window functions with ones that go through the client. `ask`
 * blocks the script until an answer comes, while `say` only sends and goes on. Links aimed at a
 * named or new window end in the same `window.open`.
 */
import { define, type PageSide } from './page_side';

/** Dialogs that wait, and windows that the client shows. */
export function giveDialogs({ ask, say, realAddress }: PageSide): void {
  window.alert = (message = '') => void ask('alert', String(message));
  window.confirm = (message = '') => ask('confirm', String(message)) === true;
  window.prompt = (message = '', value = '') => {
    const answer = ask('prompt', String(message), String(value));
    return typeof answer === 'string' ? answer : null;
  };
  window.open = (url = 'about:blank') => {
    const id = ask('open', url === '' ? 'about:blank' : realAddress(url));
    if (typeof id !== 'string') return null;
    const go = (to: string | URL) => say({ kind: 'window', id, url: realAddress(to) });
    // Calling either function, or assigning to `location` or its `href`, sends the same message
    // with an address; `close` sends it without one.
    const place = { assign: go, replace: go };
    define(place, 'href', { set: go });
    const opened = {
      closed: false,
      close() {
        opened.closed = true;
        say({ kind: 'window', id });
      },
      focus() {},
      blur() {},
      postMessage() {},
    };
    define(opened, 'location', { get: () => place, set: go });
    return opened as unknown as Window;
  };
  window.close = () => say({ kind: 'close' });
  window.addEventListener('click', (event) => {
    const link = event.composedPath().find((one) => one instanceof HTMLAnchorElement);
    if (!link?.href || !link.target || link.target === '_self') return;
    const { target } = link;
    // Set before the browser follows the link, so `_top` and `_parent` load in this frame and do
    // not replace the client around it.
    link.target = '_self';
    if (target === '_top' || target === '_parent') return;
    event.preventDefault();
    window.open(link.href);
  });
  window.addEventListener('submit', ({ target }) => {
    if (target instanceof HTMLFormElement && target.target) target.target = '_self';
  });
}
