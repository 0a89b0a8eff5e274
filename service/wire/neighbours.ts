import { timingSafeEqual } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import type { Socket } from 'node:net';
import { setImmediate } from 'node:timers/promises';

const known = new WeakMap<Socket, Promise<boolean>>();
let reading: Promise<string> | undefined;

/** Linux tells here whose a connection is. The list is long: those that come together are looked up together. */
function connections(): Promise<string> {
  reading ??= setImmediate().then(() => {
    reading = undefined;
    return readFile('/proc/net/tcp', 'latin1').catch(() => '');
  });
  return reading;
}

/** As the list writes it: `0100007F:1F90` for 127.0.0.1:8080. */
function written(address = '', port = 0): string {
  const bytes = Buffer.from([...address.split('.').map(Number).reverse(), port >> 8, port]);
  return bytes.toString('hex', 0, 4).concat(':', bytes.toString('hex', 4)).toUpperCase();
}

async function find(socket: Socket, tries = 3): Promise<boolean> {
  const here = written(socket.localAddress, socket.localPort);
  const there = written(socket.remoteAddress, socket.remotePort);
  const list = await connections();
  // Without this very service it is no such list.
  if (!list.includes(` ${here} 00000000:0000 0A `)) return false;
  const user = list.split(` ${there} ${here} 01 `)[1]?.trim().split(/\s+/)[3];
  // It is read in pieces, and may miss one while others come and go.
  if (user === undefined && tries > 1) return find(socket, tries - 1);
  return user !== '0' && user !== String(process.getuid?.());
}

function brings({ headers }: IncomingMessage, key: string): boolean {
  const [given, wanted] = [Buffer.from(headers.authorization ?? ''), Buffer.from(`Bearer ${key}`)];
  return given.length === wanted.length && timingSafeEqual(given, wanted);
}

/**
 * True for a request of another user of this computer. The one who rules it is none: everything here is theirs
 * anyway. The key spares the client's own host the long list.
 */
export async function isNeighbour(request: IncomingMessage, key: string): Promise<boolean> {
  if (brings(request, key)) return false;
  const { socket } = request;
  let answer = known.get(socket);
  if (!answer) {
    answer = find(socket);
    known.set(socket, answer);
  }
  return answer;
}
