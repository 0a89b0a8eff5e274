import type { IncomingMessage, ServerResponse } from 'node:http';

const MIB = 1 << 20;

/** What clients measure their line with. */
const speedTest = Buffer.alloc(MIB, 'yunfan ');

/** Large enough to watch its progress; it opens like an archive and holds nothing to run. */
const updatePackage = Buffer.concat([Buffer.from('PK\x05\x06'), Buffer.alloc(4 * MIB, 'yunfan ')]);

function find(path: string): Buffer | undefined {
  if (/^\/speed\/\d$/.test(path)) return speedTest;
  return /^\/build\/[\w.-]+\/[\w.-]+\/update_0\.apk$/.test(path) ? updatePackage : undefined;
}

/** False when the path is none of these files. */
export function serveBinary(request: IncomingMessage, response: ServerResponse, path: string): boolean {
  const bytes = find(path);
  if (!bytes) return false;
  response.writeHead(200, { 'content-type': 'application/octet-stream', 'content-length': bytes.length });
  response.end(request.method === 'HEAD' ? undefined : bytes);
  return true;
}
