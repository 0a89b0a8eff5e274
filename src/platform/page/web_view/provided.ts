import type { BrowserWebView } from './browser_web_view';

/** Filled by the code of embedded pages, which comes with the first page of the client that draws one. */
export const provided: { kind?: typeof BrowserWebView } = {};
