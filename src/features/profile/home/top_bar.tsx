/*
 * Draws the row of icon buttons at the top of the profile page. The unread numbers come from the
 * app-wide store, so the badges follow it without the parent passing anything; the parent decides
 * just whether there is a way back.
 */
import { ChevronLeft, Headset, type LucideIcon, Mail, ScanLine, Settings } from 'lucide-react';
import { go, goSignedIn } from '@/core/router/go';
import { navigator } from '@/core/router/navigator';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Count } from '@/kit/widgets/marks';
import styles from './top_bar.module.css';

interface BarButtonProps {
  icon: LucideIcon;
  label: string;
  /**
   * Left out for buttons that count nothing, which is the same as 0.
   */
  unread?: number;
  /** Messages are counted in the red of the brand, customer service in the one of all counters. */
  look?: 'messages' | 'service';
  onPress: () => void;
}

/**
 * The number becomes part of the label as well, so 3 unread messages read "消息，3条未读". The look is
 * used directly as a class name, so its values must match the stylesheet.
 */
const BarButton = ({ icon, label, unread = 0, look = 'service', onPress }: BarButtonProps) => (
  <IconButton
    label={unread > 0 ? `${label}，${unread}条未读` : label}
    className={`${styles.button} ${styles[look]}`}
    onClick={onPress}
  >
    <Icon of={icon} size={24} />
    <Count value={unread} className={styles.count} />
  </IconButton>
);

export function ProfileTopBar({ hasBack }: { hasBack: boolean }) {
  // Two separate counters: chat messages belong to the customer service button, the others to the
  // mail button.
  const { unreadMsgCount, unreadChatMsgCount } = useStore(BlocObj.global);
  return (
    <header className={styles.bar}>
      {hasBack && <BarButton icon={ChevronLeft} label="返回" onPress={() => void navigator.back()} />}
      <BarButton icon={ScanLine} label="扫一扫" onPress={goSignedIn('/my/scan')} />
      <span className={styles.space} />
      <BarButton icon={Headset} label="客服" unread={unreadChatMsgCount} onPress={goSignedIn('/my/onlineservice')} />
      <BarButton icon={Mail} label="消息" unread={unreadMsgCount} look="messages" onPress={goSignedIn('/msg')} />
      <BarButton icon={Settings} label="设置" onPress={go('/setting')} />
    </header>
  );
}
