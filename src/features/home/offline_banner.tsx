import { CloudOff, WifiHigh, X } from 'lucide-react';
import { useState, useSyncExternalStore } from 'react';
import { type NetworkStatus, OfflineModeService } from '@/core/services/device/offline_mode_service';
import { ToastService } from '@/kit/toast/toast_service';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import styles from './offline_banner.module.css';

const { instance: network } = OfflineModeService;

/** Says under the status bar that the network is away or weak. */
export function OfflineBanner() {
  const status = useSyncExternalStore(network.subscribe, () => network.status);
  /** The state that the person has heard of and wants to hear no more of. */
  const [closed, setClosed] = useState<NetworkStatus>();
  /** The tabs close up only where it has stood. */
  const [hasStood, setStood] = useState(false);
  const [isChecking, setChecking] = useState(false);
  const check = async () => {
    setChecking(true);
    await network.recheckStatus();
    setChecking(false);
    if (network.status !== 'online') ToastService.show('网络还没有恢复，请检查网络设置');
  };
  if (status === 'online' && closed) setClosed(undefined);
  const isShown = status !== 'online' && status !== closed;
  if (isShown && !hasStood) setStood(true);
  if (!isShown) return hasStood && <div data-banner="gone" />;
  const away = status === 'offline';
  return (
    <div className={`${styles.banner} ${away ? '' : styles.weak}`} role="alert" data-banner="here">
      <Icon of={away ? CloudOff : WifiHigh} size={18} />
      <span>{away ? '当前处于离线模式，部分功能可能不可用' : '网络连接不稳定'}</span>
      <button type="button" disabled={isChecking} onClick={() => void check()}>
        {isChecking ? '检查中…' : '重试'}
      </button>
      <IconButton label="关闭提示" onClick={() => setClosed(status)}>
        <Icon of={X} size={18} />
      </IconButton>
    </div>
  );
}
