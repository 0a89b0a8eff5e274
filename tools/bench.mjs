/*
 * Readies the packages and then a browser, stops with code 2 if none is found, and otherwise runs
 * the Playwright tests of tools/bench with the arguments given here.
 */
import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { findBrowser, installBrowser, installPackages, root } from './setup.mjs';

await installPackages();
await installBrowser();
if (!findBrowser()) process.exit(2);

const runner = join(root, 'node_modules/@playwright/test/cli.js');
const args = ['test', '--config', 'tools/bench', ...process.argv.slice(2)];
spawn(process.execPath, [runner, ...args], { cwd: root, stdio: 'inherit' }).on('close', (code) => {
  // The code is null when a signal ended the run, which then counts as failed.
  process.exitCode = code ?? 1;
});
