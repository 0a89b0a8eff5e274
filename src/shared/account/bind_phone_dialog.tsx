/*
 * Opens a dialog card that either leads on to the page for binding a phone number or just closes.
 * Both buttons and the card's own close act on the same navigator entry, and `show` waits for that
 * entry's result.
 */
import { type Entry, navigator } from '@/core/router/navigator';
import { playsForPhone } from '@/core/services/daily_quotas';
import { NoticeCard } from '@/kit/dialogs/notice_card';
import { Button } from '@/kit/widgets/button';

export const whyBindPhone = `换手机也能找回账号，每天多看 ${playsForPhone} 部免费视频`;

/** Invites the person to bind a phone number. */
export const BindPhoneDialog = {
  async show(): Promise<void> {
    const view = (entry: Entry) => (
      <NoticeCard
        picture="/images/common/bindphone.png"
        title="绑定手机号"
        text={whyBindPhone}
        onClose={() => entry.close()}
      >
        <Button
          wide
          onClick={() => {
            // A tap that arrives after the entry has closed is dropped, so the binding page is not
            // pushed twice.
            if (!entry.isOpen) return;
            entry.close();
            void navigator.push('/my/bindphone');
          }}
        >
          立即绑定
        </Button>
        <Button wide look="plain" onClick={() => entry.close()}>
          取消
        </Button>
      </NoticeCard>
    );
    await navigator.open({ kind: 'dialog', name: 'bind_phone', view }).result;
  },
};
