/*
 * Builds the kit's pages from this folder with the application's own sources under @, its assets
 * as public files and the same constants drawn from CSS.
 */
import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { cssConstants } from '../../tools/css_constants.mjs';

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url));

export default defineConfig({
  root: here('.'),
  plugins: [react(), cssConstants()],
  resolve: { alias: { '@': here('../../src') } },
  publicDir: here('../../assets'),
  build: { target: 'es2023', assetsDir: '_code', sourcemap: true, chunkSizeWarningLimit: 3000 },
});
