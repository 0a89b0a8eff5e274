import { ErrorView } from '@/kit/widgets/status_view';

/** Stands in place of the client when it cannot start. */
export const BootstrapFailureApp = ({ message }: { message: string }) => (
  <div style={{ display: 'flex', height: '100%', whiteSpace: 'pre-line' }}>
    <ErrorView text={`启动失败\n${message}`} action={{ text: '重新启动', run: () => location.reload() }} />
  </div>
);
