/*
 * Collects what people do as events, gives each a session and hands them in batches to the upload
 * function. Tracking calls only add to one queue in memory; a flush, started by the timer or by a
 * full batch, takes the queue away, and a batch that the upload refuses comes back and is written
 * to the pending file. The next start reads that file into the queue again. Page calls keep a
 * stack of open visits, from which events take their current page.
 */
import { LogService } from '@/core/utils/log_service';
import { redact } from '@/core/utils/redact';
import { isObject, type JsonObject, text } from '@/domain/parse';
import { clockId, localTimestamp } from './local_timestamp';
import { PendingFile } from './pending_file';
import type { PerformanceMetric } from './performance_metric';

/**
 * The type below is derived from this list, and stored events are checked against it; one that is
 * not in it is loaded as custom.
 */
const eventTypes = [
  'pageView',
  'pageLeave',
  'buttonClick',
  'itemClick',
  'search',
  'share',
  'play',
  'pause',
  'complete',
  'error',
  'purchase',
  'register',
  'login',
  'logout',
  'custom',
] as const;
export type EventType = (typeof eventTypes)[number];

export interface AnalyticsEvent {
  eventId: string;
  type: EventType;
  name: string;
  timestamp: string;
  params: JsonObject | null;
  userId: string | null;
  sessionId: string | null;
}

/** Resolves with true when the events need not be kept. */
type EventUpload = (events: readonly AnalyticsEvent[]) => Promise<boolean>;

const batchSize = 50;
const flushEvery = 60_000;
const sessionEndsAfter = 30 * 60_000;
const mostPending = 500;

const log = (text: string) => LogService.instance.debug(`[Analytics] ${text}`);

/** Events with less than half an hour between them belong together. */
export class SessionManager {
  private session: { id: string; start: number; events: number } | undefined;
  private lastActivity = 0;

  getSessionId(): string {
    const now = Date.now();
    // Exactly 30 minutes still continue the session; one millisecond more ends it, and the cleared
    // field makes the next step begin another. This has to come before the activity time is
    // overwritten.
    if (this.session && now - this.lastActivity > sessionEndsAfter) this.endSession(this.session);
    if (!this.session) {
      this.session = { id: clockId('S'), start: now, events: 0 };
      log(`新会话: ${this.session.id}`);
    }
    this.lastActivity = now;
    this.session.events++;
    return this.session.id;
  }

  private endSession({ id, start, events }: NonNullable<typeof this.session>): void {
    const minutes = Math.trunc((Date.now() - start) / 60_000);
    log(`会话结束: ${id}, 时长: ${minutes}分钟, 事件数: ${events}`);
    this.session = undefined;
  }
}

/** What people do, as events in sessions. No operation fails. */
export class AnalyticsService {
  static readonly instance = new AnalyticsService();

  private readonly sessions = new SessionManager();
  private readonly file = new PendingFile('pending_analytics_events.json');
  private readonly pages: { page: string; entered: number }[] = [];
  private queue: AnalyticsEvent[] = [];
  private count = 0;
  private initialized = false;

  /** No service takes events yet, so that they end here. */
  constructor(private readonly upload: EventUpload = async () => true) {}

  /** The page that was entered last and not left. */
  get currentPage(): string | undefined {
    return this.pages.at(-1)?.page;
  }

  async initialize(): Promise<void> {
    if (this.initialized) return;
    // Set before the first wait, so that a second call during loading starts no second timer.
    this.initialized = true;
    await this.loadPendingEvents().catch((error) => log(`加载失败: ${error}`));
    setInterval(() => void this.flush(), flushEvery);
    log('初始化完成');
  }

  /**
   * The current page is written after the caller's params and wins over an entry of that name.
   * Asking for the session id also counts the event and prolongs the session.
   */
  trackEvent(type: EventType, name: string, params: JsonObject = {}): void {
    this.queue.push({
      eventId: `E-${Date.now()}-${++this.count}`,
      type,
      name,
      timestamp: localTimestamp(),
      params: { ...params, currentPage: this.currentPage ?? null },
      userId: null,
      sessionId: this.sessions.getSessionId(),
    });
    if (this.queue.length >= batchSize) void this.flush();
  }

  trackPageEnter(page: string): void {
    // The visit goes on the stack first, so that the event names the new page and the first page
    // has depth 1.
    this.pages.push({ page, entered: Date.now() });
    this.trackEvent('pageView', 'page_view', { page, depth: this.pages.length });
  }

  trackPageLeave(page: string): void {
    // When a page is open twice, its latest visit is the one that ends; a page that was not
    // entered is ignored.
    const place = this.pages.findLastIndex((visit) => visit.page === page);
    if (place === -1) return;
    const duration = Math.trunc((Date.now() - this.pages[place]!.entered) / 1000);
    // Tracked before the visit is removed, so that a page on top is still the current page of its
    // own leave event.
    this.trackEvent('pageLeave', 'page_leave', { page, duration });
    this.pages.splice(place, 1);
  }

  trackButtonClick(button: string, params: JsonObject): void {
    this.trackEvent('buttonClick', 'button_click', { button, ...params });
  }

  trackPerformanceMetrics(metrics: readonly PerformanceMetric[]): void {
    for (const { type, name, value, unit, extra } of metrics)
      this.trackEvent('custom', 'performance_metric', {
        metricType: type,
        metricName: name,
        value,
        unit: unit ?? null,
        ...extra,
      });
  }

  private async flush(): Promise<void> {
    if (this.queue.length === 0) return;
    // The queue is exchanged before anything is waited for: events tracked meanwhile go into the
    // new array, and a second flush cannot send this batch again.
    const batch = this.queue;
    this.queue = [];
    try {
      if (await this.upload(batch)) return;
      this.putBack(batch);
      await this.savePendingEvents();
    } catch (error) {
      this.putBack(batch);
      log(`上报失败: ${error}`);
    }
  }

  private putBack(batch: AnalyticsEvent[]): void {
    this.queue = [...this.queue, ...batch].slice(-mostPending);
  }

  private async savePendingEvents(): Promise<void> {
    // The queue is read when the function runs, not when it is passed. A failed write is logged,
    // and the events stay in memory.
    await this.file
      .write(() => redact(this.queue.slice(-mostPending)) as unknown[])
      .catch((error) => log(`保存失败: ${error}`));
  }

  /** Events read before a damaged one count; the file then stays. */
  private async loadPendingEvents(): Promise<void> {
    const stored = await this.file.read();
    if (!Array.isArray(stored)) return;
    const textOrNull = text.or(null);
    for (const json of stored.slice(-mostPending).filter(isObject))
      this.queue.push({
        eventId: text(json.eventId, json),
        type: eventTypes.find((type) => type === json.type) ?? 'custom',
        name: text(json.name, json),
        timestamp: localTimestamp(),
        params: isObject(json.params) ? json.params : null,
        userId: textOrNull(json.userId, json),
        sessionId: textOrNull(json.sessionId, json),
      });
    // Comes after the whole list was converted; an error before this point leaves the file for the
    // next start.
    await this.file.remove();
    log(`加载 ${this.queue.length} 条待上报事件`);
  }
}
