/*
 * Sells one film: it looks up the present price and rights, makes sure that the wallet covers the
 * sum, asks, pays and marks the film as bought. The top-up step and the question share one `sale`,
 * so both reckon the sum alike and look again in the same way. A film found to be owned at any of
 * these looks is opened without paying.
 */
import type { Errand } from '@/core/router/errand';
import { VideoAPI } from '@/core/services/api/api_video';
import { UserSessionService } from '@/core/services/user_session_service';
import { marks, viewerMarks } from '@/core/state/viewer_marks';
import { wait } from '@/core/utils/wait';
import { priceToPay, type VideoModel, VideoModelExtInfo } from '@/domain/models/video';
import { isObject } from '@/domain/parse';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { noPrice, yuan } from '../money/money';
import { affordable, agreeOn } from './agree_on';
import { payOnce } from './pay_once';

/**
 * Milliseconds that the first look may take before the film's own info is used.
 */
const patience = 1500;

/** Price and rights may have changed since the film was opened: by a sign-in, a membership or another phone. */
const latestInfo = (hash: string, known: VideoModelExtInfo): Promise<VideoModelExtInfo> =>
  VideoAPI.getExtInfo(hash)
    .then(({ code, data }) =>
      code === 1 && isObject(data?.ext_info) ? VideoModelExtInfo.fromJson(data.ext_info) : known,
    )
    .catch(() => known);

/** Asks first, then takes the price from the wallet and marks the video as bought. */
export async function buyVideo(errand: Errand, video: VideoModel, onBought: () => void): Promise<void> {
  // The callback starts the whole purchase over, so price and rights are read for whoever has
  // signed in by then.
  if (!UserSessionService.checkLogin(() => void buyVideo(errand, video, onBought))) return;
  // The question comes soon, also on a slow line; what is agreed to is looked at again.
  const known = wait(patience).then(() => video.ext_info);
  const latest = await errand.ask(() => Promise.race([latestInfo(video.hash, video.ext_info), known]));
  if (!latest) return;
  const open = () => {
    ToastService.success('您已购买过该视频');
    unlock(video, onBought);
  };
  if (latest.is_buy) return open();
  // A personal price counts only above zero; otherwise the film's general price does, and 0 means
  // that neither is known.
  const sumOf = ({ you_price }: VideoModelExtInfo) => (you_price > 0 ? you_price : (priceToPay(video) ?? 0));
  if (sumOf(latest) === 0) return ToastService.error(noPrice);
  const sale = {
    sumOf,
    // An owned film keeps the known price. The sum is then equal to the one agreed to, so agreeOn
    // returns it without a second question, and `is_buy` leads to opening instead of paying.
    latest: async (known: VideoModelExtInfo) => {
      const now = await latestInfo(video.hash, known);
      return now.is_buy ? { ...known, is_buy: true } : now;
    },
  };
  const offer = await affordable(latest, sale);
  const ask = (offer: VideoModelExtInfo) =>
    KxDialog.ask({
      title: '购买影片',
      text: `一次性购买永久观看，是否支付${yuan(sumOf(offer))}元购买该影片？`,
      yes: '确认支付',
    });
  // The film may turn out to be owned after a top-up; then there is nothing left to ask.
  const agreed = offer && (offer.is_buy ? offer : await agreeOn(offer, sale, ask));
  if (agreed?.is_buy) open();
  else if (agreed) await pay(video, sumOf(agreed), onBought);
}

async function pay(video: VideoModel, sum: number, onBought: () => void): Promise<void> {
  const { hash, title } = video;
  // When the outcome is unclear, payOnce resolves with undefined and the code below stops; this
  // callback unlocks the film if the money did go through.
  const payment = await payOnce({ kind: 'film', hash, title, sum }, { onPaidLater: () => unlock(video, onBought) });
  if (payment?.state === 'refused') ToastService.error(`购买失败：${payment.reason || '未知原因'}`);
  if (payment?.state !== 'done') return;
  ToastService.success('购买成功！');
  unlock(video, onBought);
}

function unlock(video: VideoModel, onBought: () => void): void {
  // Set before the callback, so that whatever it reads already finds the film bought.
  viewerMarks.set(marks.boughtVideo(video.id), true);
  onBought();
}
