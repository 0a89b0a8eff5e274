import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { cssConstants } from './tools/css_constants.mjs';

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url));

export default defineConfig({
  plugins: [react(), cssConstants()],
  resolve: { alias: { '@': here('./src') } },
  publicDir: 'assets',
  server: { watch: { ignored: ['**/.data/**', '**/.cache/**', '**/dist/**', '**/test-results/**'] } },
  build: {
    outDir: 'dist/page',
    emptyOutDir: true,
    target: 'es2023',
    assetsDir: '_code',
    sourcemap: true,
    // The start carries these lists for every page that it can lead to; scripts find their own parts quickly enough.
    modulePreload: {
      resolveDependencies: (_, parts, { hostType }) =>
        hostType === 'html' ? parts : parts.filter((part) => part.endsWith('.css')),
    },
    // What a start shows comes in two files: some ninety small ones cost it more time than their bytes.
    rolldownOptions: {
      output: {
        codeSplitting: {
          groups: [
            { name: 'start', tags: ['$initial'], priority: 1 },
            {
              name: 'home',
              test: /[\\/]features[\\/](home[\\/]index_page|long_video[\\/]home[\\/]long_video_page)\.tsx$/,
            },
          ],
        },
      },
    },
    // Large parts such as the video tools load when they are first used; the benchmark weighs what comes at once.
    chunkSizeWarningLimit: 2000,
  },
});
