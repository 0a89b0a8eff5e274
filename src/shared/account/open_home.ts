import { ServerConfig } from '@/core/globals/server_config';
import { navigator } from '@/core/router/navigator';

/** A fresh home shell in place of everything, as for a visitor who has signed in. */
export const openHome = (): void => navigator.reset(ServerConfig.verifyingMode ? '/index2' : '/index');
