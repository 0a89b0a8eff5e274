/*
 * Shows where an outside address went, or offers a link to open it by hand. The notice lives in
 * the phone, not in the component: the close button, the link and the timer all clear it there.
 */
import { ExternalLink, X } from 'lucide-react';
import { useEffect } from 'react';
import { useValue } from '@/core/state/use_store';
import { IconButton } from '@/shared/widgets/button';
import { Icon } from '@/shared/widgets/icon';
import type { SimulatedPhone } from '../phone';
import styles from './opened_notice.module.css';

/**
 * Keyed by lowercase scheme; one that is not listed is shown as the browser.
 */
const applications: Record<string, string> = {
  alipay: '支付宝',
  alipays: '支付宝',
  weixin: '微信',
  wxp: '微信',
  upwrp: '云闪付',
  tel: '电话',
  sms: '短信',
  mailto: '邮件',
};

/** Says that an address went to another application; where the host has none to open it, the person can. */
export function OpenedNotice({ phone }: { phone: SimulatedPhone }) {
  const notice = useValue(phone.notice);
  const close = () => {
    phone.notice.value = undefined;
  };
  useEffect(() => {
    if (!notice) return;
    const timer = setTimeout(
      () => {
        // Clears only the notice this timer was started for, not one that has since taken its
        // place.
        if (phone.notice.value === notice) phone.notice.value = undefined;
      },
      notice.opened ? 4000 : 20_000,
    );
    return () => clearTimeout(timer);
  }, [phone, notice]);
  if (!notice) return null;

  // Lowered to match the table: ALIPAYS finds the entry alipays.
  const scheme = notice.url.slice(0, notice.url.indexOf(':')).toLowerCase();
  const application = applications[scheme] ?? '浏览器';
  // A web address is cut to its host; others, such as tel, are shown whole.
  const place = /^https?$/.test(scheme) ? new URL(notice.url).host : notice.url;
  return (
    <div className={styles.notice} role="status" data-testid="opened-outside">
      <Icon of={ExternalLink} size={20} className={styles.icon} />
      <div>
        <b>{notice.opened ? `已在${application}中打开` : `在${application}中打开`}</b>
        <span>{place}</span>
      </div>
      {!notice.opened && (
        <a href={notice.url} target="_blank" rel="noopener noreferrer" onClick={close}>
          打开
        </a>
      )}
      <IconButton label="关闭提示" onClick={close}>
        <Icon of={X} size={18} />
      </IconButton>
    </div>
  );
}
