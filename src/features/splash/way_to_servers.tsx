import { go } from '@/core/router/go';
import { Button } from '@/kit/widgets/button';
import { settings } from '@/platform/settings';

/** Whoever has the developers' tools may have typed the server that does not answer, and can choose another. */
export const withWayToServers = (text: string) =>
  settings().environment.debugTools && (
    <>
      {text}
      <Button look="plain" onClick={go('/env_switch')}>
        环境切换
      </Button>
    </>
  );
