import { useLayoutEffect, useRef } from 'react';
import type { EmbeddedWebView } from '../../contract/web_view';
import { BrowserWebView } from './browser_web_view';
import { provided } from './provided';

provided.kind = BrowserWebView;

/** The place of an embedded page. When it goes, the page runs on until its view is disposed. */
export function WebView({ view, className }: { view: EmbeddedWebView; className?: string }) {
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => (view instanceof BrowserWebView ? view.showIn(place.current!) : undefined), [view]);
  return <div ref={place} className={className} />;
}
