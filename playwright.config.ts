import { defineConfig } from '@playwright/test';
import { findBrowser } from './tools/setup.mjs';

/** Scenarios that are about motion, or measure it. */
const moving = /tests\/(kit\/.*|short_videos|shell)\.spec\.ts$/;
const still = { contextOptions: { reducedMotion: 'reduce' } } as const;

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
  // Each keeps the pictures of what failed until it runs again.
  projects: [
    { name: 'still', testIgnore: moving, grepInvert: /@alone/, use: still, outputDir: 'test-results/still' },
    { name: 'moving', testMatch: moving, grepInvert: /@alone/, outputDir: 'test-results/moving' },
    // These read the clock or the screen's rate, so nothing else runs beside them.
    { name: 'measured', grep: /@alone/, outputDir: 'test-results/measured' },
  ],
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
