import { looseInt } from '@/domain/parse';
import { appLog } from '../../utils/log_service';
import { write } from '../api/api_request';

const visits = { view: '曝光', click: '点击' } as const;
type AdVisitType = keyof typeof visits;

/** Tells the service which advertisements were seen and tapped. `place` only stands in the log. */
export const AdStatisticsService = {
  reportView: (adId: number, place: string): Promise<boolean> => AdStatisticsService.report(adId, place, 'view'),
  reportClick: (adId: number, place: string): Promise<boolean> => AdStatisticsService.report(adId, place, 'click'),

  /** False when the service did not take it. Nobody has to wait for it, and nothing is sent again. */
  async report(adId: number, place: string, visit: AdVisitType): Promise<boolean> {
    const { code, error } = await write('/ad/report', { ad_id: adId, visit_type: visit, visit_terminal: 'android' });
    const taken = [1, 200].includes(looseInt(code) ?? -1);
    const result = taken ? '上报成功' : `上报失败：code=${code}, error=${error ?? '未知错误'}`;
    appLog(`[广告统计] [${place}] ${visits[visit]} ad_id=${adId} ${result}`);
    return taken;
  },
};
