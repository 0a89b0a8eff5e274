/*
 * Tests the network grade, the offline status and the download settings against a fake host. Its
 * lookups and downloads move the fake clock themselves, so each takes exactly the time that a test
 * has set. The variables lookups and download are shared, so a test sets what it needs before it
 * asks; each test makes its own service, and no count or grade carries over.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Host } from '@/platform/contract/host';
import { composeSettings } from '@/platform/contract/settings';
import { installHost } from '@/platform/host';
import { installSettings } from '@/platform/settings';
import { NetworkAdaptiveService } from './network_adaptive_service';
import { NetworkQualityService } from './network_quality_service';
import { OfflineModeService } from './offline_mode_service';

/** Milliseconds that a name lookup takes; null when it fails. */
let lookups: (number | null)[] = [];
/** Bytes and milliseconds of each speed test. */
let download: [bytes: number, duration: number] = [0, 1];

beforeEach(() => {
  vi.useFakeTimers();
  const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
  installHost({
    resolver: {
      async lookup() {
        // The last entry stays and answers all later lookups, while those before it are used up:
        // [null, null, 5] fails twice and then succeeds from there on.
        const taken = lookups.length > 1 ? lookups.shift()! : lookups[0]!;
        if (taken === null) throw new Error('unknown name');
        await pass(taken);
        return ['127.0.0.1'];
      },
    },
    http: {
      async request() {
        await pass(download[1]);
        return { status: 200, headers: {}, length: download[0] };
      },
    },
  } as unknown as Host);
});
afterEach(() => vi.useRealTimers());

describe('the grade of the network', () => {
  const request = { url: '/video/list', timeoutProfile: 'core', duration: 50 };
  const fail = (service: NetworkQualityService, times: number) => {
    for (let time = 0; time < times; time++) service.recordRequest({ ...request, success: false });
  };

  // The limits are exclusive, so 1000 ms is no longer poor but veryPoor.
  it.each([
    [20, 'excellent'],
    [150, 'good'],
    [400, 'moderate'],
    [900, 'poor'],
    [1000, 'veryPoor'],
    [null, 'offline'],
  ])('follows a lookup of %s ms: %s', async (taken, quality) => {
    lookups = [taken];
    const service = new NetworkQualityService();
    expect(service).toMatchObject({ quality: 'good', isOnline: true, averageLatency: 0 });
    await service.initialize();
    expect(service).toMatchObject({ quality, isOnline: taken !== null });
  });

  it('falls with failures in a row, and rises only with the next lookup', async () => {
    lookups = [150];
    const service = new NetworkQualityService();
    const seen: string[] = [];
    const metrics: unknown[] = [];
    service.monitor = { recordNetworkRequest: () => {}, recordCustomMetric: (...metric) => metrics.push(metric) };
    // Registered first, so that the list seen fills only if an error in one listener doesn't stop
    // the next.
    service.addQualityListener(() => {
      throw new Error('a listener that fails');
    });
    service.addQualityListener((quality) => seen.push(quality));
    await service.initialize();
    fail(service, 2);
    // A business error sets the count back to 0, so the five failures after these count from 1 to
    // 5 and pass both poor and veryPoor.
    for (let time = 0; time < 5; time++)
      service.recordRequest({ ...request, success: false, errorType: 'business_error' });
    fail(service, 5);
    // Twenty samples of 50 ms push the first lookup's 150 out of the list, yet the grade stays.
    for (let time = 0; time < 20; time++) service.recordRequest({ ...request, success: true });
    expect(service.quality).toBe('veryPoor');
    // The next lookup adds 150 ms to 19 samples of 50: 1100 / 20 = 55, which is excellent.
    await vi.advanceTimersByTimeAsync(30_000);
    // The first lookup gave good, the grade at the start, so no listener heard of it.
    expect(seen).toEqual(['poor', 'veryPoor', 'excellent']);
    expect(metrics[0]).toMatchObject(['network_quality', 3, { quality: 'poor', isOnline: true }]);
  });
});

it('is unstable after one failed check, offline after three, online after one that succeeds', async () => {
  installSettings(composeSettings({ probes: { offline: ['a', 'b', 'c'] } }, 'http://service'));
  const service = new OfflineModeService();
  const seen: string[] = [];
  service.subscribe(() => seen.push(service.status));
  // Two names fail and the third answers, which is enough for online.
  lookups = [null, null, 5];
  await service.init();
  expect(service.status).toBe('online');
  lookups = [null];
  // The first check gives unstable, the second changes nothing, the third gives offline and the
  // fourth is silent again.
  for (let check = 0; check < 4; check++) await vi.advanceTimersByTimeAsync(30_000);
  expect(seen).toEqual(['unstable', 'offline']);
  lookups = [5];
  await service.recheckStatus();
  expect(seen).toEqual(['unstable', 'offline', 'online']);
});

describe('the settings of downloads', () => {
  // Megabits here are bytes / 1048576 * 8. So 655360 bytes in a second are exactly 5, which is
  // still fair, and one byte more is good; 1572864 are 12 and excellent.
  it.each([
    [1_572_864, { chunkSize: 8_388_608, concurrent: 6, timeout: 15_000, receiveTimeout: 30_000, maxRetries: 2 }],
    [655_361, { chunkSize: 4_194_304, concurrent: 4, timeout: 30_000, receiveTimeout: 60_000, maxRetries: 3 }],
    [655_360, { chunkSize: 2_097_152, concurrent: 2, timeout: 60_000, receiveTimeout: 120_000, maxRetries: 5 }],
    [0, { chunkSize: 1_048_576, concurrent: 1, timeout: 90_000, receiveTimeout: 180_000, maxRetries: 8 }],
  ])('fit %i bytes in a second', async (bytes, config) => {
    lookups = [5];
    download = [bytes, 1000];
    expect(await new NetworkAdaptiveService().getOptimalConfig()).toMatchObject(config);
  });

  it('are careful without a connection, and measured again with one', async () => {
    const service = new NetworkAdaptiveService();
    // A failed lookup leaves the quality unknown, so the next call looks again instead of keeping
    // the careful settings.
    lookups = [null];
    expect(await service.getOptimalConfig()).toMatchObject({ concurrent: 1 });
    lookups = [5];
    download = [10_000_000, 1000];
    expect(await service.getOptimalConfig()).toMatchObject({ concurrent: 6 });
  });
});
