import type { Entry } from '@/core/router/navigator';
import { HapticService } from '@/core/services/device/haptic_service';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { Store } from '@/core/state/notifier';
import { FormatUtils } from '@/core/utils/format_utils';
import { looseInt } from '@/domain/parse';
import { ToastService } from '@/kit/toast/toast_service';
import { phone } from '@/platform/phone';
import { payOnce } from '@/shared/paying/pay_once';

/** Codes are handed around with blanks and dashes in them. */
export const codeIn = (text: string): string => text.replace(/[^a-z0-9]/gi, '').toUpperCase();

/** Whoever tries a code again whose answer was lost sees by this that it was taken. */
function membership(): string {
  const { vip_time = 0 } = (UserSessionService.isVip() && BlocObj.user.currentUser) || {};
  return vip_time > 0 ? `。您的会员有效期至 ${FormatUtils.formatDate(vip_time)}` : '';
}

export class RedeemController extends Store<{ code: string }> {
  constructor(private readonly entry: Entry) {
    super({ code: '' });
  }

  readonly type = (code: string): void => this.set({ code });

  async paste(): Promise<void> {
    HapticService.lightImpact();
    const text = await phone.paste().catch(() => '');
    if (text === '') return ToastService.show('剪贴板为空');
    this.set({ code: codeIn(text) });
    ToastService.success('已粘贴');
  }

  async redeem(): Promise<void> {
    const { code } = this.state;
    HapticService.mediumImpact();
    const exchange = await payOnce({ kind: 'gift code', code }, { loading: '正在兑换...' });
    if (!exchange) return;
    if (exchange.state === 'refused')
      return ToastService.error(`兑换失败: ${exchange.reason || '未知原因'}${membership()}`);
    void UserSessionService.updateUserPermission();
    HapticService.mediumImpact();
    // The code is spent, whether the service says for how many days or not.
    const days = looseInt(exchange.answer?.data?.days);
    const content = `恭喜您成功兑换：${days === null ? '' : `${days}天`}VIP权限`;
    this.entry.replace('/success', { title: '兑换成功', content, cancelText: '关闭' });
  }
}
