import { AdStatisticsService } from '@/core/services/advertising/ad_statistics_service';
import type { Ad } from '@/domain/models/ad';

/** Tells the service of advertisements that were seen: of each once for each place, however often it comes back. */
export class SeenAds {
  private readonly reported = new Set<string>();

  readonly report = (ad: Pick<Ad, 'id'> | undefined, place: string): void => {
    const key = `${place}:${ad?.id}`;
    if (!ad || this.reported.has(key)) return;
    this.reported.add(key);
    void AdStatisticsService.reportView(ad.id, place);
  };
}
