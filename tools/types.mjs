import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { root } from './setup.mjs';

/** The page, the host and the tests are three worlds with different globals: each is checked in its own. */
const projects = ['tsconfig.page.json', 'tsconfig.host.json', 'tsconfig.test.json'];

const results = await Promise.all(
  projects.map(
    (project) =>
      new Promise((resolve) => {
        // What was checked before and has not changed is not checked again.
        const kept = ['--incremental', '--tsBuildInfoFile', join(root, '.cache', 'types', `${project}.tsbuildinfo`)];
        const compiler = join(root, 'node_modules/typescript/bin/tsc');
        const child = spawn(process.execPath, [compiler, '-p', project, ...kept], { cwd: root, stdio: 'inherit' });
        child.on('close', resolve);
      }),
  ),
);
process.exitCode = results.every((code) => code === 0) ? 0 : 1;
