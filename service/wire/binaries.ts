import type { IncomingMessage, ServerResponse } from 'node:http';
import { makePackage } from './update_package';

const MIB = 1 << 20;

/** What clients measure their line with. */
const speedTest = Buffer.alloc(MIB, 'yunfan ');

/** Large enough to watch its progress; it holds nothing to run. */
const update = Buffer.alloc(4 * MIB, 'yunfan ');

function find(path: string, signingKey: string): Buffer | undefined {
  if (/^\/speed\/\d$/.test(path)) return speedTest;
  const [, name, version] = path.match(/^\/build\/([\w.-]+)\/([\w.-]+)\/update_0\.apk$/) ?? [];
  return name && version ? makePackage(`com.${name}.android`, version, update, signingKey) : undefined;
}

/** False when the path is none of these files. */
export function serveBinary(
  request: IncomingMessage,
  response: ServerResponse,
  path: string,
  signingKey: string,
): boolean {
  const bytes = find(path, signingKey);
  if (!bytes) return false;
  response.writeHead(200, { 'content-type': 'application/octet-stream', 'content-length': bytes.length });
  response.end(request.method === 'HEAD' ? undefined : bytes);
  return true;
}
