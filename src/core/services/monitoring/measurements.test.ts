/*
 * Checks the measuring services under a fake clock, so that durations, batches and sessions come
 * out as exact numbers. Most cases build their own objects and catch what these hand on, through
 * an upload callback or a spy on the shared instances. Time moves in two ways: `pass` also fires
 * the timers that fall due, while `setSystemTime` only changes what the clock says.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { AnalyticsService, SessionManager } from './analytics_service';
import { FPSMonitor } from './fps_monitor';
import { MemoryMonitor } from './memory_monitor';
import { metricToJson, type PerformanceMetric } from './performance_metric';
import { PerformanceMonitorService } from './performance_monitor_service';
import { VideoPerformanceAnalytics } from './playback/video_performance_analytics';

/**
 * Months count from zero, so 2 is March. The 45 ms show that the timestamp below is padded to
 * .045.
 */
const start = new Date(2026, 2, 5, 8, 7, 6, 45).getTime();
/**
 * The async variant lets promise callbacks run between the timers; without it the steps of `flush`
 * after its `await` would not be done when a test looks.
 */
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
beforeEach(() => vi.useFakeTimers({ now: start }));
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** A monitor whose batches the test sees. */
async function startMonitor() {
  // A monitor of its own, as buffer, phases and launch time in the shared instance would carry
  // over from test to test.
  const monitor = new PerformanceMonitorService();
  const batches: (readonly PerformanceMetric[])[] = [];
  await monitor.initialize(async (batch) => {
    batches.push(batch);
    return false;
  });
  return { monitor, batches, names: () => batches.flat().map(({ name }) => name) };
}

describe('measurements', () => {
  it('go on in batches of a hundred, or every half minute, and to the events', async () => {
    const track = vi.spyOn(AnalyticsService.instance, 'trackPerformanceMetrics');
    const { monitor, batches } = await startMonitor();
    for (let count = 0; count < 101; count++) monitor.recordCustomMetric('count', count);
    // Nothing is awaited before this: the hundredth metric flushes at once, and the callback runs
    // within that call. The 101st stays in the buffer.
    expect(batches.map(({ length }) => length)).toEqual([100]);
    await pass(30_000);
    // The rate is reported every 5 seconds, so six reports fit into 30. The sixth still makes this
    // batch because its timer was set before that of the flush.
    expect(batches[1]!.map(({ name }) => name)).toEqual(['count', ...Array(6).fill('fps')]);
    // The upload answers false both times, yet the events get each batch.
    expect(track).toHaveBeenCalledTimes(2);
  });

  it('time a start from its first sign, each phase once', async () => {
    const { monitor, batches } = await startMonitor();
    // No launch has been marked yet, so this one is dropped and must not use up the phase.
    monitor.recordStartupPhase('first_frame');
    monitor.markAppLaunchStart(start - 400);
    // The first mark stays, 400 ms before now, which gives both values of 400 below.
    monitor.markAppLaunchStart();
    for (let time = 0; time < 2; time++) monitor.recordStartupPhase('first_frame', { stage: 'x' });
    monitor.markAppLaunchEnd();
    await pass(30_000);
    const [frame, launch] = batches[0]!;
    expect(JSON.stringify(metricToJson(frame!))).toBe(
      '{"type":"appLaunch","name":"startup_first_frame","value":400,"unit":"ms",' +
        '"timestamp":"2026-03-05T08:07:06.045","extra":{"phase":"first_frame","stage":"x"}}',
    );
    expect(launch).toMatchObject({ name: 'app_launch_time', value: 400 });
  });

  it('time a page to its first picture and to the frame after it', async () => {
    // Each `afterFrame` takes 15 ms for the frame and 1 for the timeout inside it: 16 ms to the
    // first picture, 32 to the frame after it.
    vi.stubGlobal('requestAnimationFrame', (act: () => void) => setTimeout(act, 15));
    const { monitor, batches } = await startMonitor();
    monitor.startPageTracking('/my');
    await pass(100);
    // The page was complete after 32 ms, so ending it at 100 reports nothing more.
    monitor.endPageTracking('/my');
    monitor.startPageTracking('/gone');
    // Ended before a frame was drawn, it has no first picture to report, only an interactive time
    // of 0.
    monitor.endPageTracking('/gone');
    monitor.endPageTracking('/never');
    await pass(30_000);
    vi.unstubAllGlobals();
    expect(batches[0]!.filter(({ name }) => name !== 'fps')).toMatchObject([
      { name: '/my_first_frame', type: 'firstFrame', value: 16, extra: { page: '/my' } },
      { name: '/my_interactive', type: 'pageLoad', value: 32 },
      { name: '/gone_interactive', value: 0 },
    ]);
  });

  it.each([
    [30, 1250 / 30, 24, 1],
    [200, 5, 120, 0],
    [60, 1000 / 60, 60, 0],
  ])('count %i frames of %d ms as %i a second', (frames, duration, rate, low) => {
    // `onFrame` is fed directly, so neither a page nor `start` is needed. Only the 24 a second of
    // the first row lie below 50 and count as low.
    const fps = new FPSMonitor();
    for (let count = 0; count < frames; count++) fps.onFrame(duration);
    // The last frame may lie a rounding error behind the full second.
    if (fps.current === 60) fps.onFrame(0);
    expect(fps.current).toBeCloseTo(rate, 0);
    expect(fps.lowCount).toBe(low);
  });

  it('know the most memory that was ever held', () => {
    const memory = new MemoryMonitor();
    // The second, smaller sample must lower the value but not the peak.
    memory.sample(3 * 2 ** 20);
    expect(memory.sample(2 ** 20)).toMatchObject({ value: 1, unit: 'MB', extra: { peak: 3, bytes: 2 ** 20 } });
  });
});

describe('events', () => {
  it('begin a new session after more than half an hour', () => {
    const sessions = new SessionManager();
    const first = sessions.getSessionId();
    expect(first).toBe(`S-${start}-${String(start).slice(-4)}`);
    // Exactly 1,800,000 ms later the id still holds. The next read comes 1,800,001 ms after this
    // one and must give another.
    vi.setSystemTime(start + 1_800_000);
    expect(sessions.getSessionId()).toBe(first);
    vi.setSystemTime(start + 3_600_001);
    expect(sessions.getSessionId()).not.toBe(first);
  });

  it('know the page on top, and leave the topmost of that name', async () => {
    const upload = vi.fn(async () => true);
    const analytics = new AnalyticsService(upload);
    // The caller's own `currentPage` must lose to the real one, which is null before a page is
    // entered.
    analytics.trackEvent('custom', 'early', { currentPage: 'wrong' });
    for (const page of ['A', 'B', 'A']) analytics.trackPageEnter(page);
    vi.setSystemTime(start + 2_900);
    analytics.trackPageLeave('A');
    // C was never entered, so leaving it adds no event.
    analytics.trackPageLeave('C');
    expect(analytics.currentPage).toBe('B');
    // One early event, three entries and one leave make 5; with 44 clicks that is 49, one short of
    // the 50 that are sent together.
    for (let count = 0; count < 44; count++) analytics.trackButtonClick('x', {});
    expect(upload).not.toHaveBeenCalled();
    analytics.trackButtonClick('x', { button: 'y' });
    const [events] = upload.mock.lastCall as unknown as [Record<string, unknown>[]];
    expect(events[0]!.params).toEqual({ currentPage: null });
    expect(events[3]!.params).toEqual({ page: 'A', depth: 3, currentPage: 'A' });
    expect(events[4]).toMatchObject({ name: 'page_leave', params: { page: 'A', duration: 2, currentPage: 'A' } });
    expect(events[49]!.params).toEqual({ button: 'y', currentPage: 'B' });
  });
});

describe('playback', () => {
  it('is followed from the wish to see a film to its end', () => {
    const record = vi.spyOn(PerformanceMonitorService.instance, 'recordCustomMetric');
    const analytics = new VideoPerformanceAnalytics();
    // Without a session these calls must record nothing.
    analytics.recordFirstFrame();
    analytics.startBuffering();
    analytics.recordCacheUsage(true);
    expect(record).not.toHaveBeenCalled();

    const first = analytics.startSession('one');
    for (const hit of [true, true, true, false]) analytics.recordPreloadUsage(hit);
    expect(record).toHaveBeenLastCalledWith('video_preload_hit', 0, expect.objectContaining({ hitRate: 0.75 }));
    vi.setSystemTime(start + 345);
    analytics.recordFirstFrame();
    analytics.startBuffering();
    vi.setSystemTime(start + 1_345);
    analytics.endBuffering();
    // The second end finds no stall open and must not add to the 1,000 ms between 345 and 1,345.
    analytics.endBuffering();
    vi.setSystemTime(start + 2_345);
    // Starting the next film ends the first, whose summary is then the last thing recorded.
    const second = analytics.startSession('two');
    expect(record).toHaveBeenLastCalledWith('video_session_summary', 0, {
      ...first.toJson(),
      preloadHitRate: 0.75,
      cacheHitRate: 0,
      avgStartupTime: 345,
      avgStallDuration: 1000,
    });
    expect(first.toJson()).toMatchObject({ sessionDuration: 2.345, firstFrameDelayMs: 345, totalBufferingMs: 1000 });
    expect(analytics.totals.toJson()).toMatchObject({ preloadHitRate: '75.0%', totalStalls: 1 });

    // The first session is over already, so ending it again must not put it into the history
    // twice.
    analytics.endSession(first);
    expect(analytics.history).toEqual([first]);
    analytics.endSession(second);
    expect(analytics.history).toEqual([first, second]);
  });
});
