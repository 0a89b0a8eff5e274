import { CloudOff, WifiLow } from 'lucide-react';
import { useSyncExternalStore } from 'react';
import { OfflineModeService } from '@/core/services/offline_mode_service';
import { Icon } from '@/shared/widgets/icon';
import styles from './offline_banner.module.css';

const { instance: network } = OfflineModeService;

/** Says under the status bar that the network is away or weak. */
export function OfflineBanner() {
  const status = useSyncExternalStore(network.subscribe, () => network.status);
  if (status === 'online') return null;
  const away = status === 'offline';
  return (
    <div className={`${styles.banner} ${away ? '' : styles.weak}`} role="alert">
      <Icon of={away ? CloudOff : WifiLow} size={18} />
      {away ? '当前处于离线模式，部分功能可能不可用' : '网络连接不稳定'}
      <button type="button" onClick={() => void network.recheckStatus()}>
        重试
      </button>
    </div>
  );
}
