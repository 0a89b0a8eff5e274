import '@/core/theme/tokens.css';
import { EmptyView } from '@/kit/widgets/status_view';

/**
 * A phone has one client. The window opened last has it; the one before is told, since two of them would write their
 * records over each other's.
 */
export function keepForOneWindow(onTaken: () => void): void {
  navigator.locks?.request('phone', { steal: true }, () => new Promise(() => {})).catch(onTaken);
}

export const TakenAway = () => (
  <div style={{ display: 'flex', height: '100dvh' }}>
    <EmptyView text="云帆已在另一个窗口打开" action={{ text: '在这里继续', run: () => location.reload() }} />
  </div>
);
