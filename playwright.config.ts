import { defineConfig } from '@playwright/test';
import { findBrowser } from './tools/setup.mjs';

export default defineConfig({
  testDir: 'tests',
  testMatch: '**/*.spec.ts',
  tsconfig: './tsconfig.test.json',
  globalSetup: './tests/support/build_client.ts',
  fullyParallel: true,
  workers: 6,
  // Limits end what hangs. On a machine with much other work everything takes several times as long.
  timeout: 120_000,
  // One slow moment of the machine is no fault; the report still names the scenario.
  retries: process.env.CI ? 2 : 1,
  expect: { timeout: 40_000 },
  reporter: 'list',
  use: {
    viewport: { width: 393, height: 852 },
    deviceScaleFactor: 2,
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    actionTimeout: 20_000,
    screenshot: 'only-on-failure',
    launchOptions: {
      executablePath: findBrowser(),
      args: ['--autoplay-policy=no-user-gesture-required', '--use-fake-device-for-media-stream'],
    },
  },
});
