/*
 * Sells one video to a signed-in viewer: it checks the balance, asks for confirmation, pays, and
 * then marks the video as bought before calling `onBought`. One flag for the whole module keeps a
 * second purchase from starting while one is under way.
 */
import { VideoAPI } from '@/core/services/api/api_video';
import { UserSessionService } from '@/core/services/user_session_service';
import { viewerMarks } from '@/core/state/viewer_marks';
import type { VideoModel } from '@/domain/models/video';
import { flag, isObject } from '@/domain/parse';
import { KxDialog } from '../../dialogs/kx_dialog';
import { yuan } from '../../money/money';
import { hasEnoughMoney } from '../../paying/offer_top_up';
import { payOnce } from '../../paying/pay_once';
import { ToastService } from '../../toast/toast_service';

let isAsking = false;

/** Asks first, then takes the price from the wallet and marks the video as bought. */
export async function buyVideo(video: VideoModel, onBought: () => void): Promise<void> {
  // The flag is still unset when login is asked for, so the repeated call after signing in is not
  // turned away.
  if (isAsking || !UserSessionService.checkLogin(() => void buyVideo(video, onBought))) return;
  isAsking = true;
  try {
    const { you_price } = video.ext_info;
    if (!(await hasEnoughMoney(you_price))) return;
    const isSure = await KxDialog.ask({
      title: '购买影片',
      text: `一次性购买永久观看，是否支付${yuan(you_price)}元购买该影片？`,
      yes: '确认支付',
    });
    if (isSure) await pay(video, onBought);
  } finally {
    // Runs on every way out, including too little money, a declined question and an error;
    // otherwise no video could be bought again.
    isAsking = false;
  }
}

async function pay(video: VideoModel, onBought: () => void): Promise<void> {
  const payment = await payOnce({
    item: `video ${video.id}`,
    pay: () => VideoAPI.buy(video.hash),
    // Undefined means the service gave no usable answer, which differs from a clear "not bought".
    async hasPaid() {
      const { code, data } = await VideoAPI.getExtInfo(video.hash);
      return code === 1 && isObject(data?.ext_info) ? flag(data.ext_info.is_buy) : undefined;
    },
  });
  if (payment?.state !== 'paid') {
    if (payment?.state === 'refused') ToastService.error(`购买失败：${payment.reason}`);
    else if (payment) ToastService.show(payment.reason, { length: 'long' });
    return;
  }
  ToastService.success('购买成功！');
  viewerMarks.set(`bought video ${video.id}`, true);
  onBought();
}
