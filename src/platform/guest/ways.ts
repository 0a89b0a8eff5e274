import type { PageSide } from './page_side';

/**
 * Asks the client before the page goes elsewhere. The phone's back gesture belongs to the client, so nothing here
 * may leave a step in the browser's own history: the page gets one of its own.
 */
export function watchWays({ ask, say, realAddress }: PageSide): void {
  const steps: { state: unknown; url: string; top: number }[] = [];
  const tell = () => say({ kind: 'steps', count: steps.length });
  /** A page that nobody has touched has led on by itself, and would again: nobody comes back to it. */
  let isTouched = false;
  for (const kind of ['pointerdown', 'keydown'])
    window.addEventListener(kind, ({ isTrusted }) => (isTouched ||= isTrusted), true);
  const step = () => {
    if (!isTouched) return;
    steps.push({ state: history.state, url: location.href, top: window.scrollY });
    tell();
  };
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
    window.scrollTo(0, last.top);
    tell();
  };
  history.go = (delta = 0) => {
    if (delta === 0) location.reload();
    if (delta < 0) history.back();
  };

  // A frame may keep no files, and its engine would say nothing about it.
  window.addEventListener('click', (event) => {
    const link = event.composedPath().find((one) => one instanceof HTMLAnchorElement && one.hasAttribute('download'));
    if (!link || event.defaultPrevented) return;
    event.preventDefault();
    say({ kind: 'file', url: realAddress((link as HTMLAnchorElement).href) });
  });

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
    const address = ask('navigate', realAddress(url), isTouched ? event.navigationType : 'replace');
    if (typeof address !== 'string') return;
    const { formData } = event;
    // Not from within the event, whose navigation is just being given up.
    setTimeout(() => pass(address, () => (formData ? submit(address, formData) : location.replace(address))));
  });
}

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
