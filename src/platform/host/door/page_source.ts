import { readFile } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { join, normalize, sep } from 'node:path';
import type { Duplex } from 'node:stream';
import { PlatformFailure } from '../../contract/failure';
import { serveFile } from './serve_file';

/** Where the page comes from: the built files, or vite while someone works on them. */
export interface PageSource {
  index(): Promise<string>;
  serve(request: IncomingMessage, response: ServerResponse, path: string): Promise<void>;
  /** Sockets other than the link's. */
  upgrade?(request: IncomingMessage, socket: Duplex, head: Buffer): void;
  close?(): Promise<void>;
}

export function builtPage(directory: string): PageSource {
  return {
    index: () => readFile(join(directory, 'index.html'), 'utf8'),
    async serve(request, response, path) {
      const place = normalize(join(directory, path));
      if (!place.startsWith(directory + sep)) throw new PlatformFailure('refused', 'Outside of the page');
      await serveFile(request, response, place, {
        'cache-control': path.startsWith('/_code/') ? 'max-age=31536000, immutable' : 'max-age=60',
      });
    },
  };
}

/** The sources as they stand; the open page follows each change. */
export async function livePage(root: string): Promise<PageSource> {
  const { createServer: createVite } = await import('vite');
  // Never listens: it only passes on the sockets that the door has let in.
  const sockets = createServer();
  const vite = await createVite({
    root,
    appType: 'custom',
    server: { middlewareMode: true, ws: { server: sockets } },
  });
  return {
    index: async () => vite.transformIndexHtml('/', await readFile(join(root, 'index.html'), 'utf8')),
    serve: (request, response) =>
      new Promise((resolve, reject) => {
        response.once('close', resolve);
        vite.middlewares(request, response, (error: unknown) => {
          if (error) return reject(error);
          response.writeHead(404).end();
        });
      }),
    upgrade: (request, socket, head) => void sockets.emit('upgrade', request, socket, head),
    close: () => vite.close(),
  };
}
