/*
 * Finds the addresses of a name within a time limit. A plain name is looked up through the
 * system's resolver, while an http or https address is connected to, and the address that answered
 * is the result. Failures come out as a PlatformFailure, either connect_timeout or connection.
 */
import { lookup } from 'node:dns/promises';
import { connect } from 'node:net';
import { PlatformFailure } from '../contract/failure';
import type { NameResolver } from '../contract/system';

const find = async (name: string): Promise<string[]> =>
  /^https?:/.test(name) ? [await reach(new URL(name))] : (await lookup(name, { all: true })).map((one) => one.address);

/** A machine's own names are always known, whatever has become of the server behind them. */
function reach({ protocol, hostname, port }: URL): Promise<string> {
  return new Promise((resolve, reject) => {
    const socket = connect({
      host: hostname.replace(/^\[|\]$/g, ''),
      port: Number(port) || (protocol === 'https:' ? 443 : 80),
    }).unref();
    socket.once('error', reject);
    socket.once('connect', () => {
      // Read before the socket is destroyed, because afterwards it no longer knows its remote
      // address.
      resolve(socket.remoteAddress ?? hostname);
      socket.destroy();
    });
  });
}

export const nameResolver: NameResolver = {
  async lookup(name, timeout) {
    let timer: NodeJS.Timeout | undefined;
    const limit = new Promise<never>((_, reject) => {
      timer = setTimeout(
        () => reject(new PlatformFailure('connect_timeout', `No answer for ${name} within ${timeout} ms`)),
        timeout,
      );
    });
    try {
      // The race stops only the waiting: a search that loses runs on by itself, and its late
      // result is ignored.
      return await Promise.race([find(name), limit]);
    } catch (error) {
      throw error instanceof PlatformFailure ? error : new PlatformFailure('connection', (error as Error).message);
    } finally {
      clearTimeout(timer);
    }
  },
};
