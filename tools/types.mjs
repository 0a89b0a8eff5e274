import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { root } from './setup.mjs';

/** The page, the host and the tests are three worlds with different globals: each is checked in its own. */
const projects = ['tsconfig.page.json', 'tsconfig.host.json', 'tsconfig.test.json'];

const results = await Promise.all(
  projects.map(
    (project) =>
      new Promise((resolve) => {
        const child = spawn(process.execPath, [join(root, 'node_modules/typescript/bin/tsc'), '-p', project], {
          cwd: root,
          stdio: 'inherit',
        });
        child.on('close', resolve);
      }),
  ),
);
process.exitCode = results.every((code) => code === 0) ? 0 : 1;
