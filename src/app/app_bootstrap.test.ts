/*
 * Runs the start, the initializer and the lifecycle monitor against one in-process client and one
 * phone, and checks the harmless-error filter and the environment reader on plain values. Client
 * and phone are set up once and shared by the tests, and the singletons keep their state from one
 * test to the next. Only the spies are undone after each test.
 */
import { renderToString } from 'react-dom/server';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { Application } from '@/core/foundation/event_bus';
import { AppLifecycleChangedEvent } from '@/core/foundation/events';
import { defaultSettings } from '@/platform/contract/settings';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { DownloadQueueService } from '@/shared/downloads/download_queue_service';
import { type InProcess, startInProcess } from '../../tests/support/in_process';
import { AppBootstrap } from './app_bootstrap';
import { isHarmless } from './app_error_handler';
import { AppInitializationResult, AppInitializer } from './app_initializer';
import { AppLifecycleMonitor } from './app_lifecycle_monitor';
import { AppModules } from './di/app_modules';
import { AppEnvironmentConfig } from './reserved/app_environment';
import { AppRouter } from './router/app_router';

let client: InProcess;
/**
 * Held here because the lifecycle test moves this same phone by hand after it has been installed.
 */
const phone = createPhone();
beforeAll(async () => {
  client = await startInProcess();
  installPhone(phone);
});
afterAll(() => client.close());
afterEach(() => vi.restoreAllMocks());

test('a start that fails says why', async () => {
  // Install throws before the client's own view is shown, so the failure view is the one and only
  // call of `show`.
  vi.spyOn(AppRouter, 'install').mockImplementation(() => {
    throw new Error('no way to any page');
  });
  const show = vi.fn();
  await new AppBootstrap(Date.now(), show).start();
  expect(show).toHaveBeenCalledOnce();
  // What `show` received is a React element, so it has to be rendered before its text can be
  // searched.
  const shown = renderToString(show.mock.lastCall![0]);
  expect(shown).toContain('启动失败');
  expect(shown).toContain('no way to any page');
});

test('the initializer registers what it found, and finds the same again', async () => {
  const first = await AppInitializer.instance.initialize();
  expect(first.guid).toMatch(/^[0-9a-f]{32}$/);
  expect(AppModules.instance.resolve(AppInitializationResult)).toBe(first);
  // Equal and not identical: each run builds a new result, but the second finds the guid that the
  // first one stored.
  expect(await AppInitializer.instance.initialize()).toEqual(first);
});

test('downloads wait while the client is away, and everybody hears of each change', async () => {
  const pause = vi.spyOn(DownloadQueueService.instance, 'pauseAllForBackground');
  const resume = vi.spyOn(DownloadQueueService.instance, 'resumeAfterBackground');
  const heard = vi.fn();
  const stop = Application.eventBus.on(AppLifecycleChangedEvent, heard);
  AppLifecycleMonitor.start();
  phone.moveTo('paused');
  phone.moveTo('resumed');
  // Gives callbacks that are already queued a turn before the listener is taken away.
  await Promise.resolve();
  stop();
  // The states passed on the way only switch preloading, so each move reaches the download queue
  // once.
  expect([pause.mock.calls.length, resume.mock.calls.length]).toEqual([1, 1]);
  // Two moves give six events, because the states between are announced as well as the two that
  // were asked for.
  expect(heard).toHaveBeenCalledTimes(6);
});

// A row of the filter counts only when all its words are found: the second text lacks the storage
// path and the fourth names another plugin.
test.each([
  ['No host specified in URI file:///storage/x', true],
  ['No host specified in URI', false],
  ['MissingPluginException(screen_brightness)', true],
  ['MissingPluginException(camera)', false],
])('%s is harmless: %s', (text, harmless) => {
  expect(isHarmless(new Error(text))).toBe(harmless);
});

test.each([
  [{ stage: 'PROD' }, { stage: 'production' }],
  [{ stage: 'elsewhere' }, { stage: 'test' }],
  [{ backupDomains: [' a , ,b ', ' '] }, { backupDomains: ['a', 'b'] }],
  [{ certificates: 'Pinned' }, { certificatePolicy: 'pinned' }],
  [{ certificates: '' }, { certificatePolicy: 'strict' }],
])('the environment %o reads as %o', (given, read) => {
  // Each row gives only the field it is about and the defaults fill in the rest; the cast admits
  // values such as 'elsewhere'.
  const environment = { ...defaultSettings.environment, ...given } as typeof defaultSettings.environment;
  expect(new AppEnvironmentConfig(environment)).toMatchObject(read);
});
