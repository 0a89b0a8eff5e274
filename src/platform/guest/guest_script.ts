import type { ClientMessage, GuestFacts, GuestMessage } from './messages';

type OpenArguments = [method: string, url: string | URL, wait?: boolean, name?: string, password?: string];

/**
 * Runs first in every embedded page. Gives it what an application's web view has and a frame has not: dialogs that
 * wait, windows, handlers of the client, and a history of its own.
 */
const facts: GuestFacts = JSON.parse(document.currentScript!.dataset.facts!);
document.currentScript!.remove();
// A frame inside of the embedded page is that page's own affair.
if (window.parent === window.top) start();

function start(): void {
  const client = window.parent;
  const view = window.name;
  const channel = new MessageChannel();
  const say = (message: GuestMessage) => channel.port1.postMessage(message);
  client.postMessage({ guest: view }, '*', [channel.port2]);

  const realAddress = (url: string | URL) => {
    const full = new URL(url, document.baseURI).href;
    return facts.site && full.startsWith(`${location.origin}/`)
      ? facts.site + full.slice(location.origin.length)
      : full;
  };

  /** Holds the script until the client has answered. */
  const ask = (kind: string, text: string, value = ''): unknown => {
    const request = new XMLHttpRequest();
    request.open('POST', `${location.origin}/_guest/ask`, false);
    try {
      request.send(JSON.stringify({ view, kind, text, value }));
      return JSON.parse(request.responseText);
    } catch {
      return null;
    }
  };

  const define = (target: object, name: string, descriptor: PropertyDescriptor) =>
    Object.defineProperty(target, name, { configurable: true, ...descriptor });

  // ---------- The page believes to stand alone ----------

  let ownName = '';
  define(window, 'name', {
    get: () => ownName,
    set: (name) => {
      ownName = String(name);
    },
  });
  define(window, 'parent', { value: window, writable: true });
  if (facts.userAgent) define(navigator, 'userAgent', { get: () => facts.userAgent });

  // Cookies of a frame must say that they may be sent from one.
  const cookie = Object.getOwnPropertyDescriptor(Document.prototype, 'cookie')!;
  define(document, 'cookie', {
    get: () => cookie.get!.call(document),
    set: (text: string) =>
      cookie.set!.call(
        document,
        `${text.replace(/;\s*(domain|samesite)=[^;]*|;\s*(secure|partitioned)\b/gi, '')}; SameSite=None; Secure; Partitioned`,
      ),
  });

  const ownAddress = (url: string) =>
    facts.site && (url === facts.site || url.startsWith(`${facts.site}/`))
      ? location.origin + url.slice(facts.site.length)
      : url;
  const { fetch } = window;
  window.fetch = (input, init) =>
    fetch(typeof input === 'string' || input instanceof URL ? ownAddress(String(input)) : input, init);
  const { open } = XMLHttpRequest.prototype;
  XMLHttpRequest.prototype.open = function (this: XMLHttpRequest, ...[method, url, wait, ...who]: OpenArguments) {
    open.call(this, method, ownAddress(String(url)), wait ?? true, ...who);
  } as typeof open;

  // ---------- Dialogs and windows ----------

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
    link.target = '_self';
    if (target === '_top' || target === '_parent') return;
    event.preventDefault();
    window.open(link.href);
  });
  window.addEventListener('submit', ({ target }) => {
    if (target instanceof HTMLFormElement && target.target) target.target = '_self';
  });

  // ---------- Going elsewhere ----------

  // The phone's back gesture belongs to the client, so nothing here may leave a step in the browser's own history.
  const steps: { state: unknown; url: string }[] = [];
  const step = () => steps.push({ state: history.state, url: location.href });
  const replaceState = history.replaceState.bind(history);
  history.pushState = (state, unused, url) => {
    step();
    replaceState(state, unused, url);
  };
  history.back = () => {
    const last = steps.pop();
    if (!last) return say({ kind: 'previous' });
    replaceState(last.state, '', last.url);
    window.dispatchEvent(new PopStateEvent('popstate', { state: last.state }));
  };
  history.go = (delta = 0) => {
    if (delta === 0) location.reload();
    if (delta < 0) history.back();
  };

  /** Where the client has let the page go; some engines tell of it only in a later turn. */
  let allowed = '';
  const pass = (address: string, go: () => void) => {
    allowed = address;
    go();
  };
  window.navigation?.addEventListener('navigate', (event) => {
    const { url, sameDocument } = event.destination;
    if (url === allowed) {
      allowed = '';
      return;
    }
    if (!event.cancelable || event.navigationType === 'reload' || event.downloadRequest !== null) return;
    if (sameDocument) {
      if (event.navigationType !== 'push') return;
      event.preventDefault();
      step();
      return pass(url, () => location.replace(url));
    }
    event.preventDefault();
    const address = ask('navigate', realAddress(url), event.navigationType);
    if (typeof address !== 'string') return;
    const { formData } = event;
    // Not from within the event, whose navigation is just being given up.
    setTimeout(() => pass(address, () => (formData ? submit(address, formData) : location.replace(address))));
  });

  function submit(address: string, data: FormData): void {
    const form = document.createElement('form');
    form.method = 'post';
    form.action = address;
    form.hidden = true;
    for (const [name, value] of data) {
      const field = document.createElement('input');
      field.name = name;
      if (typeof value === 'string') field.value = value;
      else {
        const files = new DataTransfer();
        files.items.add(value);
        field.type = 'file';
        field.files = files.files;
        form.enctype = 'multipart/form-data';
      }
      form.append(field);
    }
    document.documentElement.append(form);
    form.submit();
  }

  // ---------- The client's handlers and scripts ----------

  // Called by another name it runs in the page's scope, not in this one.
  // biome-ignore lint/security/noGlobalEval: running the client's scripts in the page is what a web view does
  const run = window.eval;
  let calls = 0;
  const waiting = new Map<number, { resolve: (value: unknown) => void; reject: (error: Error) => void }>();
  define(window, 'lumacast', {
    value: {
      callHandler: (name: string, ...values: unknown[]) =>
        new Promise((resolve, reject) => {
          waiting.set(++calls, { resolve, reject });
          say({ kind: 'call', id: calls, name: String(name), values: JSON.parse(JSON.stringify(values)) });
        }),
    },
  });
  channel.port1.onmessage = async ({ data }: MessageEvent<ClientMessage>) => {
    if (data.kind === 'result') {
      const call = waiting.get(data.id);
      waiting.delete(data.id);
      if (data.error === undefined) call?.resolve(data.value);
      else call?.reject(new Error(data.error));
      return;
    }
    try {
      const value = await run(data.script);
      say({ kind: 'result', id: data.id, value: value === undefined ? undefined : JSON.parse(JSON.stringify(value)) });
    } catch (error) {
      say({ kind: 'result', id: data.id, error: String(error) });
    }
  };

  // ---------- What the client is told ----------

  for (const level of ['debug', 'log', 'info', 'warn', 'error'] as const) {
    const original = console[level].bind(console);
    console[level] = (...values: unknown[]) => {
      original(...values);
      say({ kind: 'console', level: level === 'log' ? 'info' : level, text: values.map(inWords).join(' ') });
    };
  }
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
    window.removeEventListener('load', onPart, true);
    watchTitle();
    say({ kind: 'progress', percent: 100 });
    say({ kind: 'stop', url: realAddress(location.href) });
  });
}

function inWords(value: unknown): string {
  if (typeof value !== 'object' || value === null || value instanceof Error) return String(value);
  try {
    return JSON.stringify(value) ?? String(value);
  } catch {
    return String(value);
  }
}
