import { ServerConfig } from '@/core/globals/server_config';
import { AdStatisticsService } from '@/core/services/advertising/ad_statistics_service';
import { OtherAPI } from '@/core/services/api/api_other';
import { appLog } from '@/core/utils/log_service';
import type { ApiAnswer } from '@/domain/api_answer';
import { Ad, ShortVideoAd, VideoHeaderAd } from '@/domain/models/ad';
import { isObject, type Kind, looseInt, parseList } from '@/domain/parse';
import { jumps, openGame, openLive, openPlainTarget } from './jumps';

interface AdJump {
  /** Null for advertisements from before there were jump types. */
  jumpType?: number | null;
  advertisementType?: number;
}

type Target = Pick<Ad, 'url' | 'jump_type' | 'advertisement_type'>;
type AdLists = Pick<typeof ServerConfig.appConfig, 'ads' | 'video_header_ads' | 'short_video_ads'>;

/** Views may hold a list that they were given, so lists are only ever replaced. */
function setLists(lists: AdLists): void {
  ServerConfig.appConfig = { ...ServerConfig.appConfig, ...lists };
}

/** One malformed advertisement never costs the others. */
const parseAds = <T>(value: unknown, parse: Kind<T>): readonly T[] =>
  parseList(value, parse, (reason) => appLog(`广告无法读取：${reason.message}`));

/** False for an answer without lists. */
function readLists({ code, data, error }: ApiAnswer): boolean {
  if (looseInt(code) !== 1 || !isObject(data)) {
    appLog(`广告列表加载失败: code=${code}, error=${error}`);
    return false;
  }
  setLists({
    ads: parseAds(data.ads, Ad.fromJson),
    video_header_ads: parseAds(data.video_header_ads, VideoHeaderAd.fromJson),
    short_video_ads: parseAds(data.short_video_ads, ShortVideoAd.fromJson),
  });
  appLog(`广告列表加载完成: ${ServerConfig.appConfig.ads.length}`);
  return true;
}

export const AdService = {
  clearAdList: (): void => setLists({ ads: [], video_header_ads: [], short_video_ads: [] }),

  /**
   * Fills the lists of the configuration, also with an answer that was asked for before; after a failure they are
   * empty, and the answer is false.
   */
  async loadAdList(asked?: ReturnType<typeof OtherAPI.getAdList>): Promise<boolean> {
    AdService.clearAdList();
    if (ServerConfig.verifyingMode) return true;
    ServerConfig.adsAreComing = true;
    const isRead = readLists(await (asked ?? OtherAPI.getAdList()));
    ServerConfig.adsAreComing = false;
    return isRead;
  },

  /** Opens where an advertisement points; resolves once that has begun. */
  async openAd(url: string, { jumpType = null, advertisementType = 0 }: AdJump = {}): Promise<void> {
    const jump = jumpType === null ? undefined : jumps[jumpType];
    if (jump) return jump(url, '广告');
    if (jumpType !== null) appLog(`未知广告 jump_type: ${jumpType}，使用旧跳转逻辑`);
    const older = advertisementType === 2 ? openLive : advertisementType === 6 ? openGame : openPlainTarget;
    return older(url, '广告');
  },

  /** Opens where this one points. */
  follow({ url, jump_type, advertisement_type }: Target): void {
    void AdService.openAd(url, { jumpType: jump_type, advertisementType: advertisement_type });
  },

  /** What a tap on an advertisement does: the service hears of it, and the target opens without waiting for that. */
  tapAd(ad: Target & Pick<Ad, 'id'>, place: string): void {
    void AdStatisticsService.reportClick(ad.id, place);
    AdService.follow(ad);
  },
};
