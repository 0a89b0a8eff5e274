/*
 * Runs the project's checks in sequence and sets the exit code from their combined counts. Each
 * check is a child process started by `step`, which adds to the shared `total`. Test runners leave
 * JSON reports in a temporary directory, and these are read once the runner has ended.
 */
import { spawn } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { findBrowser, installBrowser, installPackages, root } from './setup.mjs';

const results = mkdtempSync(join(tmpdir(), 'lumacast-test-'));
const total = { passed: 0, failed: 0 };

/** Runs one step to its end, with its output in one piece, and adds what it counted. */
async function step(name, [program, ...args], count, env = {}) {
  // `program` is resolved from `node_modules`, so `../tools/types.mjs` leads back to the project's
  // own script. Without `count`, exit code 0 counts as one pass; a runner that crashes before
  // writing its report yields 0 and 0, which becomes one failure.
  const began = Date.now();
  const said = [];
  const code = await new Promise((resolve) => {
    const child = spawn(process.execPath, [join(root, 'node_modules', program), ...args], {
      cwd: root,
      env: { ...process.env, ...(process.stdout.isTTY ? { FORCE_COLOR: '1' } : { NO_COLOR: '1' }), ...env },
      stdio: ['ignore', 'pipe', 'pipe'],
    });
    child.stdout.on('data', (chunk) => said.push(chunk));
    child.stderr.on('data', (chunk) => said.push(chunk));
    child.on('close', resolve);
  });
  let { passed, failed } = count?.() ?? { passed: 0, failed: 0 };
  // A runner that fails without naming a test, or that names none at all, is a failure of its own.
  if (code === 0 && passed === 0 && !count) passed = 1;
  else if (failed === 0 && (code !== 0 || passed === 0)) failed = 1;
  total.passed += passed;
  total.failed += failed;
  console.log(`\n── ${name} (${((Date.now() - began) / 1000).toFixed(1)} s)`);
  // Joined as bytes, so a character split between two chunks stays whole.
  process.stdout.write(Buffer.concat(said));
}

/**
 * Returns a function, because the report exists only after the runner has closed.
 */
const report = (name, read) => () => {
  try {
    return read(JSON.parse(readFileSync(join(results, name), 'utf8')));
  } catch {
    return { passed: 0, failed: 0 };
  }
};

function scenarios(name, ...which) {
  // `--project=still` gives `projectstill.json`, so the two scenario runs keep separate reports.
  // Flaky tests count as passed.
  const output = `${which[0].replace(/\W/g, '')}.json`;
  return step(
    name,
    ['@playwright/test/cli.js', 'test', '--reporter=line,json', ...which],
    report(output, ({ stats }) => ({ passed: stats.expected + stats.flaky, failed: stats.unexpected })),
    // Its workers choose colours of their own, and would warn of every other wish.
    {
      PLAYWRIGHT_JSON_OUTPUT_FILE: join(results, output),
      NO_COLOR: undefined,
      FORCE_COLOR: process.stdout.isTTY ? '1' : '0',
    },
  );
}

await installPackages();
// This only complains when no browser can be had, hence the check further down.
await installBrowser();

await Promise.all([
  step('types', ['../tools/types.mjs']),
  step('lint', ['@biomejs/biome/bin/biome', 'check', '--max-diagnostics=50', '.']),
]);
await step(
  'unit tests',
  ['vitest/vitest.mjs', 'run', '--reporter=dot', '--reporter=json', `--outputFile.json=${join(results, 'unit.json')}`],
  report('unit.json', ({ numPassedTests, numFailedTests }) => ({ passed: numPassedTests, failed: numFailedTests })),
);
if (findBrowser()) {
  await scenarios('browser scenarios', '--project=still', '--project=moving');
  await scenarios('measured scenarios', '--project=measured', '--workers=1');
} else {
  total.failed += 1;
  console.log('\n── browser scenarios: not run, there is no browser');
}

rmSync(results, { recursive: true, force: true });
console.log(`\n${total.passed} passed, ${total.failed} failed`);
// Setting the code instead of exiting lets pending output drain.
process.exitCode = total.failed === 0 && total.passed > 0 ? 0 : 1;
