import { lookup } from 'node:dns/promises';
import { PlatformFailure } from '../contract/failure';
import type { NameResolver } from '../contract/system';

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
      return (await Promise.race([lookup(name, { all: true }), limit])).map(({ address }) => address);
    } catch (error) {
      throw error instanceof PlatformFailure ? error : new PlatformFailure('connection', (error as Error).message);
    } finally {
      clearTimeout(timer);
    }
  },
};
