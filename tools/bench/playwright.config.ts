/*
 * Runs the benchmarks on top of the scenarios' Playwright settings, one at a time in a single
 * worker, so that they do not compete for the machine. Chromium's web security is off, so pages
 * can read from other origins.
 */
import { defineConfig } from '@playwright/test';
import scenarios from '../../playwright.config';

export default defineConfig(scenarios, {
  testDir: '.',
  testMatch: '**/*.bench.ts',
  tsconfig: '../../tsconfig.test.json',
  globalSetup: '../../tests/support/build_client.ts',
  outputDir: '../../test-results/bench',
  fullyParallel: false,
  workers: 1,
  timeout: 180_000,
  reporter: './table.ts',
  use: {
    screenshot: 'off',
    launchOptions: {
      ...scenarios.use?.launchOptions,
      args: [...(scenarios.use?.launchOptions?.args ?? []), '--disable-web-security'],
    },
  },
});
