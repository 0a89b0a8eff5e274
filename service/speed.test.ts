import { afterAll, beforeAll, expect, it } from 'vitest';
import { longVideos } from './content';
import { type RunningService, startService } from './server';
import { device } from './testing/caller';

let service: RunningService;
beforeAll(async () => {
  service = await startService();
});
afterAll(() => service.close());

/**
 * Milliseconds of processor time for one run, the caller's own included: other work on the machine must not count.
 * Best of several rounds, since the first ones also compile and a busy machine makes each step dearer; `limit` ends them.
 */
async function costOf(work: () => Promise<unknown>, times: number, limit: number): Promise<number> {
  let best = Number.POSITIVE_INFINITY;
  for (let round = 0; round < 30 && best >= limit; round++) {
    const before = process.cpuUsage();
    for (let time = 0; time < times; time++) await work();
    const { user, system } = process.cpuUsage(before);
    best = Math.min(best, (user + system) / 1000 / times);
  }
  return best;
}

it.each<[string, object]>([
  ['/video/list', { category: -1 }],
  ['/video/top_24h', { category: -2 }],
  ['/video/search', { keyword: '海', sort: 'hot', long: true }],
  ['/channel/modules', { channel_id: 1, page: 1 }],
  ['/community/list', { category: 1 }],
  ['/community/rank', { type: 'like' }],
  ['/follow/top', {}],
  ['/ai_drama/new', { page: 1 }],
  ['/config', {}],
])('%s is answered in less than 5 ms', async (path, params) => {
  const phone = device(service.address);
  expect(await costOf(() => phone.call(path, params), 20, 5)).toBeLessThan(5);
});

it('one core serves 500 pictures a second', async () => {
  const pictures = longVideos.map(({ image }) => `${service.address}/${image}_1.f1d`);
  const all = () => Promise.all(pictures.map(async (address) => (await fetch(address)).arrayBuffer()));
  const limit = (pictures.length * 1000) / 500;
  expect(await costOf(all, 4, limit)).toBeLessThan(limit);
});
