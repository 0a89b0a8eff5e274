import { ExternalLink, type LucideIcon, MessageCircle, X } from 'lucide-react';
import { type ReactNode, useEffect } from 'react';
import { navigator } from '@/core/router/navigator';
import { useValue } from '@/core/state/use_store';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import type { SimulatedPhone } from '@/platform/page/phone';
import styles from './system_notice.module.css';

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

/** What the phone says above the client for a moment. */
export function SystemNotice({ phone }: { phone: SimulatedPhone }) {
  const notice = useValue(phone.notice);
  const close = () => {
    phone.notice.value = undefined;
  };
  useEffect(() => {
    if (!notice) return;
    // What the person has to do something with stays longer; a code until there can be another.
    const time = 'text' in notice ? 60_000 : notice.opened ? 4000 : 20_000;
    const end = () => {
      if (phone.notice.value === notice) phone.notice.value = undefined;
    };
    const timer = setTimeout(end, time);
    // It belongs to what the person does now, and covers no title of what comes after. A code is for the next page too.
    const beneath = navigator.top;
    const stop = navigator.subscribe(() => {
      if ('text' in notice ? !beneath?.isOpen : navigator.top !== beneath) end();
    });
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [phone, notice]);
  if (!notice) return null;

  if ('text' in notice) {
    const code = /\d{4,}/.exec(notice.text)?.[0];
    return (
      <Banner icon={MessageCircle} title="短信" text={notice.text} onClose={close}>
        {code && (
          <button type="button" className={styles.action} onClick={() => fillIn(code) && close()}>
            填入
          </button>
        )}
      </Banner>
    );
  }
  const { url, opened } = notice;
  const scheme = url.slice(0, url.indexOf(':')).toLowerCase();
  const application = applications[scheme] ?? '浏览器';
  return (
    <Banner
      icon={ExternalLink}
      title={opened ? `已在${application}中打开` : `在${application}中打开`}
      text={/^https?$/.test(scheme) ? new URL(url).host : url}
      onClose={close}
    >
      {/* Where the host has no application to open it, the person can. */}
      {!opened && (
        <a className={styles.action} href={url} target="_blank" rel="noopener noreferrer" onClick={close}>
          打开
        </a>
      )}
    </Banner>
  );
}

interface BannerProps {
  icon: LucideIcon;
  title: string;
  text: string;
  onClose: () => void;
  children: ReactNode;
}

const Banner = ({ icon, title, text, onClose, children }: BannerProps) => (
  // The field that waits for a code keeps the focus.
  <div className={styles.notice} role="status" onMouseDown={(event) => event.preventDefault()}>
    <Icon of={icon} size={20} className={styles.icon} />
    <div>
      <b>{title}</b>
      <span>{text}</span>
    </div>
    {children}
    <IconButton label="关闭提示" onClick={onClose}>
      <Icon of={X} size={18} />
    </IconButton>
  </div>
);

/** Types the code where one is asked for; false where none is. */
function fillIn(code: string): boolean {
  const field = [...document.querySelectorAll<HTMLInputElement>('[autocomplete="one-time-code"]')].at(-1);
  if (!field) return false;
  field.focus({ preventScroll: true });
  field.select();
  return document.execCommand('insertText', false, code);
}
