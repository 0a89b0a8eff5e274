/*
 * Runs the preloader against a fake web view and a fake HTTP host, so nothing is loaded from a
 * network. The fake `createWebView` keeps the options it was given in `events`, and a test plays
 * the page's arrival by calling `loadStop` on them. Each test starts with a new preloader and
 * cleared call counts.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ServerConfig } from '@/core/globals/server_config';
import { composeSettings } from '@/platform/contract/settings';
import type { EmbeddedWebView, WebViewOptions } from '@/platform/contract/web_view';
import { host } from '@/platform/host';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { installSettings } from '@/platform/settings';
import { LivePreloader } from './live_preloader';

vi.mock('@/platform/host', () => ({ host: { http: { request: vi.fn(async () => ({ status: 200 })) } } }));

const view = { load: vi.fn(), dispose: vi.fn() };
/**
 * Belongs to the view created last; set only once a preload has started.
 */
let events: WebViewOptions;
let preloader: LivePreloader;

beforeEach(() => {
  vi.clearAllMocks();
  installSettings(composeSettings({}, 'http://127.0.0.1:1'));
  const createWebView = (options: WebViewOptions) => {
    events = options;
    return view as unknown as EmbeddedWebView;
  };
  installPhone(Object.assign(createPhone(), { createWebView }));
  ServerConfig.baseUrl = 'http://127.0.0.1:1';
  // A preloader remembers its preload, so one shared between tests would not load again.
  preloader = new LivePreloader();
});

test('the application is loaded once, as soon as there is a server', async () => {
  ServerConfig.baseUrl = '';
  await preloader.startPreload();
  expect(view.load).not.toHaveBeenCalled();
  ServerConfig.baseUrl = 'http://127.0.0.1:1';
  // The second call gets the promise of the first, hence one load and one warming request.
  const loading = [preloader.startPreload(), preloader.startPreload()];
  expect([view.load, vi.mocked(host.http.request)].map((call) => call.mock.calls.length)).toEqual([1, 1]);
  events.loadStop!('');
  await Promise.all(loading);
});

test('the page waits for it only so long, and takes its place', async () => {
  void preloader.startPreload();
  // `loadStop` is never called here, so it is the 20 ms that end the wait.
  await preloader.finish(20);
  expect(view.dispose).toHaveBeenCalledTimes(1);
  // Who opens the page before anything was loaded ahead waits for nothing.
  const began = performance.now();
  const late = new LivePreloader();
  await late.finish(5_000);
  expect(performance.now() - began).toBeLessThan(1_000);
  // `finish` has left a settled preload behind, so this starts nothing, and the one load counted
  // is that of the first preloader.
  await late.startPreload();
  expect(view.load).toHaveBeenCalledTimes(1);
});

test('whoever goes on to something else gets the line; what was given up can start again', async () => {
  const stay = new AbortController();
  const preload = preloader.startPreload(stay.signal);
  stay.abort();
  // Giving up settles the promise with false instead of leaving its caller waiting.
  expect(await preload).toBe(false);
  expect(view.dispose).toHaveBeenCalledTimes(1);
  const again = preloader.startPreload();
  expect(view.load).toHaveBeenCalledTimes(2);
  events.loadStop!('');
  expect(await again).toBe(true);
});
