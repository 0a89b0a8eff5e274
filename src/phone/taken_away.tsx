import '@/core/theme/tokens.css';
import { EmptyView } from '@/kit/widgets/status_view';

/** In place of a client whose phone another window has taken. */
export const TakenAway = () => (
  <div style={{ display: 'flex', height: '100dvh' }}>
    <EmptyView text="云帆已在另一个窗口打开" action={{ text: '在这里继续', run: () => location.reload() }} />
  </div>
);
