import { type Announcement, AnnouncementData } from '@/domain/models/announcement';
import { intText, isObject } from '@/domain/parse';
import { host } from '@/platform/host';
import { phone } from '@/platform/phone';
import { FormatUtils } from '../../utils/format_utils';
import { appLog } from '../../utils/log_service';
import { read } from '../api/api_request';

const freshFor = 300_000;
const shownKey = 'daily_shown_announcements';
const dayKey = 'last_shown_date';

/** How often a notice pops up; any other value stands for every time. */
const Style = { oncePerEntry: 1, oncePerDay: 2 } as const;

const popsUp = ({ display_type }: Announcement): boolean => display_type === 0 || display_type === 2;
const standsInStrips = ({ display_type }: Announcement): boolean => display_type === 0 || display_type === 1;

const log = (message: string): void => appLog(`[AnnouncementService] ${message}`);

/** The service's notices, and which of them this person has already been shown. */
export class AnnouncementService {
  static readonly instance = new AnnouncementService();

  /** Undefined until they were loaded once. */
  announcementData: AnnouncementData | undefined;
  private lastFetchTime = 0;
  private dailyShownIds = new Set<number>();
  private sessionShownIds = new Set<number>();
  private lastShownDate = '';

  /** Begins an entry into the home shell. */
  async init(): Promise<void> {
    await this.loadShownState();
    await this.fetchAnnouncements();
  }

  /** Notices of the last five minutes are used again; after a failure the earlier ones stay. */
  async fetchAnnouncements({ force = false } = {}): Promise<void> {
    const age = phone.now() - this.lastFetchTime;
    if (!force && this.announcementData && age >= 0 && age < freshFor) return;
    const { code, data, error } = await read('/announcement/list', { display_terminal: 'Android' });
    if (code !== 1 || !isObject(data)) return log(`获取公告失败: code=${code}, error=${error}`);
    this.announcementData = AnnouncementData.fromJson(data);
    this.lastFetchTime = phone.now();
  }

  get hasData(): boolean {
    return this.announcementData !== undefined && AnnouncementData.isNotEmpty(this.announcementData);
  }

  /** The system's notices that are due now, in the service's order. */
  getSystemPopupAnnouncements(): readonly Announcement[] {
    return this.ofType(1).filter((notice) => popsUp(notice) && this.isDue(notice));
  }

  /** What may pass through a strip of this kind, such as 4 in the community and 8 on the top-up page. */
  getStripAnnouncements(type: number): readonly Announcement[] {
    return this.ofType(type).filter(standsInStrips);
  }

  getGameBannerAnnouncements(): readonly Announcement[] {
    return this.getStripAnnouncements(5);
  }

  async markAsShown({ id, display_style }: Announcement): Promise<void> {
    if (display_style !== Style.oncePerEntry && display_style !== Style.oncePerDay) return;
    this.sessionShownIds.add(id);
    if (display_style !== Style.oncePerDay) return;
    this.dailyShownIds.add(id);
    await this.saveDailyShownState();
  }

  private ofType(type: number): readonly Announcement[] {
    return this.announcementData ? AnnouncementData.getByType(this.announcementData, type) : [];
  }

  private isDue({ id, display_style }: Announcement): boolean {
    if (display_style === Style.oncePerEntry) return !this.sessionShownIds.has(id);
    return display_style !== Style.oncePerDay || !this.dailyShownIds.has(id);
  }

  private async loadShownState(): Promise<void> {
    this.sessionShownIds.clear();
    const today = FormatUtils.formatDate(phone.now()).split(' ')[0]!;
    try {
      const [shown, day] = await Promise.all([host.preferences.get(shownKey), host.preferences.get(dayKey)]);
      this.dailyShownIds = new Set(Array.isArray(shown) ? shown.map(intText) : []);
      this.lastShownDate = String(day ?? '');
    } catch (error) {
      log(`加载已显示状态失败: ${error}`);
    }
    if (this.lastShownDate === today) return;
    this.dailyShownIds.clear();
    this.lastShownDate = today;
    await this.saveDailyShownState();
  }

  /** The ids go first: yesterday's under today's date would hide notices. */
  private async saveDailyShownState(): Promise<void> {
    try {
      await host.preferences.set(shownKey, [...this.dailyShownIds].map(String));
      await host.preferences.set(dayKey, this.lastShownDate);
    } catch (error) {
      log(`保存已显示状态失败: ${error}`);
    }
  }
}
