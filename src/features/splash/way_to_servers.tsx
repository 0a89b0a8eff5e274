import { go } from '@/core/router/go';
import { settings } from '@/platform/settings';

/** Whoever has the developers' tools may have typed the server that does not answer, and can choose another. */
export const withWayToServers = (text: string) =>
  settings().environment.debugTools && (
    <>
      {text}
      <button type="button" style={{ padding: 12, textDecoration: 'underline' }} onClick={go('/env_switch')}>
        环境切换
      </button>
    </>
  );
