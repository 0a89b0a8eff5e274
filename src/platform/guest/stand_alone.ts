import { define, type PageSide } from './page_side';

type OpenArguments = [method: string, url: string | URL, wait?: boolean, name?: string, password?: string];

/** Lets the page believe that it is no frame, and that its address is the site's. */
export function standAlone({ facts }: PageSide): void {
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
}
