import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

export default defineConfig({
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  test: {
    include: ['src/**/*.test.{ts,tsx}', 'service/**/*.test.ts', 'tests/**/*.test.ts'],
    globalSetup: ['tests/support/build_host.ts'],
    css: false,
    // Some move hundreds of megabytes, on machines that have other work too.
    testTimeout: 20_000,
    retry: process.env.CI ? 1 : 0,
  },
});
