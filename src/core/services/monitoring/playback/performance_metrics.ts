/**
 * Keeps running figures from which mean startup time, mean stall length and hit rates are worked
 * out each time they are read. Startups are a window of the latest 100 delays, while stalls and
 * hits add up without limit, so the two averages can cover different spans. In toJson rates become
 * text, such as 25.0% for 1 hit in 4.
 */
const mostStartups = 100;

const percent = (rate: number) => `${(rate * 100).toFixed(1)}%`;

class HitCount {
  private hits = 0;
  private all = 0;

  add(hit: boolean): void {
    this.all++;
    if (hit) this.hits++;
  }

  get rate(): number {
    // With nothing counted the answer is 0 instead of the NaN of 0 / 0.
    return this.all === 0 ? 0 : this.hits / this.all;
  }
}

/** Over all playbacks since the start of the client. Times are milliseconds. */
export class PerformanceMetrics {
  readonly cache = new HitCount();
  readonly preload = new HitCount();
  private readonly startups: number[] = [];
  private stalls = 0;
  private stallTime = 0;

  get cacheHitRate(): number {
    return this.cache.rate;
  }

  get preloadHitRate(): number {
    return this.preload.rate;
  }

  get avgStartupTime(): number {
    return this.startups.reduce((sum, delay) => sum + delay, 0) / (this.startups.length || 1);
  }

  get avgStallDuration(): number {
    return this.stallTime / (this.stalls || 1);
  }

  addStartup(delay: number): void {
    this.startups.push(delay);
    if (this.startups.length > mostStartups) this.startups.shift();
  }

  addStall(duration: number): void {
    this.stalls++;
    this.stallTime += duration;
  }

  toJson() {
    return {
      avgStartupTime: this.avgStartupTime,
      cacheHitRate: percent(this.cacheHitRate),
      preloadHitRate: percent(this.preloadHitRate),
      trafficSavingRate: percent(0),
      avgStallDuration: this.avgStallDuration,
      totalStalls: this.stalls,
      qualitySwitchCount: 0,
    };
  }
}
