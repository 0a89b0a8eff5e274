import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

export default defineConfig({
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  test: {
    include: ['src/**/*.test.{ts,tsx}', 'service/**/*.test.ts', 'tests/**/*.test.ts'],
    globalSetup: ['tests/support/build_host.ts'],
    setupFiles: ['tests/support/tell_all.ts'],
    // What the client says while a test runs helps when that test fails.
    silent: 'passed-only',
    css: false,
    // A limit is there to end what hangs: on a machine with much other work everything takes several times as long.
    testTimeout: 60_000,
    retry: process.env.CI ? 1 : 0,
  },
});
