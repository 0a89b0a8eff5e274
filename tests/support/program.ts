import { type ChildProcess, spawn } from 'node:child_process';
import { root } from '../../tools/setup.mjs';

/** One of the client's built programs, running until it is ended. */
export interface Program {
  /** What the program said of itself when it began to listen. */
  said: { address: string; port?: number };
  process: ChildProcess;
  /** Ends it at once, as a crash would, and resolves when it is gone. */
  kill(): Promise<void>;
}

export function startProgram(name: 'host' | 'service', args: string[]): Promise<Program> {
  const child = spawn(process.execPath, ['--enable-source-maps', `dist/${name}/main.js`, ...args], {
    cwd: root,
    stdio: ['ignore', 'pipe', 'inherit', 'ipc'],
  });
  const gone = new Promise<void>((resolve) => child.on('close', () => resolve()));
  return new Promise((resolve, reject) => {
    let text = '';
    child.stdout!.on('data', (chunk) => {
      text += chunk;
      const line = text.match(/^\{"address".*\}$/m)?.[0];
      if (!line) return;
      child.stdout!.removeAllListeners('data').resume();
      resolve({
        said: JSON.parse(line),
        process: child,
        kill: () => {
          child.kill('SIGKILL');
          return gone;
        },
      });
    });
    child.on('close', (code) => reject(new Error(`The ${name} ended with ${code} before it listened`)));
  });
}
