/*
 * Starts a phone against the host that serves this page and renders two places, one above the
 * other, where an embedded web view can be put. Scenarios drive it from outside through
 * `window.stage`: `open` makes a view whose events collect in one shared list, and `show` hands a
 * view to the React state that decides which place holds it.
 */
import '@/core/theme/base.css';
import { useState } from 'react';
import { createRoot } from 'react-dom/client';
import { navigator } from '@/core/router/navigator';
import { PhoneFrame } from '@/phone/phone_frame';
import { startPhone } from '@/phone/start_phone';
import type { EmbeddedWebView, WebViewOptions } from '@/platform/contract/web_view';
import { installHost } from '@/platform/host';
import { PageLink } from '@/platform/link/page_link';
import { WebView } from '@/platform/page/web_view/web_view';

/** The phone without the client: scenarios hold its parts directly. */
const start = JSON.parse(document.getElementById('start')!.textContent!);
installHost(new PageLink(`ws://${location.host}/_host/link`).host);
const phone = startPhone(start);

/**
 * Filled in while `Stage` renders, so a call before the first render throws.
 */
let show: (view: EmbeddedWebView | undefined, place: 'upper' | 'lower') => void;

function Stage() {
  const [shown, setShown] = useState<{ view?: EmbeddedWebView; place: 'upper' | 'lower' }>({ place: 'upper' });
  show = (view, place) => setShown({ view, place });
  const { view, place } = shown;
  return (
    <div style={{ display: 'grid', gridTemplateRows: '1fr 1fr 50px', height: '100%' }}>
      {(['upper', 'lower'] as const).map((one) => (
        <section key={one} aria-label={one} style={{ display: 'grid' }}>
          {view && place === one && <WebView view={view} />}
        </section>
      ))}
      <input placeholder="说点什么" />
    </div>
  );
}

createRoot(document.getElementById('root')!).render(
  <PhoneFrame phone={phone}>
    <Stage />
  </PhoneFrame>,
);

const events: [string, unknown][] = [];
const hear = (name: string) => (value: unknown) => void events.push([name, value]);

const stage = {
  phone,
  navigator,
  events,
  show: (view: EmbeddedWebView | undefined, place: 'upper' | 'lower' = 'upper') => show(view, place),
  /** A view whose events are kept in `events`. */
  open(options: WebViewOptions = {}): EmbeddedWebView {
    // The options are spread last, so a scenario that brings its own callback replaces the
    // recording one, and that event no longer reaches `events`.
    return phone.createWebView({
      loadStart: hear('start'),
      progress: hear('progress'),
      loadStop: hear('stop'),
      loadError: hear('error'),
      httpError: hear('http'),
      console: hear('console'),
      title: hear('title'),
      ...options,
    });
  },
};

declare global {
  interface Window {
    stage: typeof stage;
    /**
     * Nothing here assigns this one; a scenario sets it before it relies on it.
     */
    view: EmbeddedWebView;
  }
}
window.stage = stage;
