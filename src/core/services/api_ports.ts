export { ServerConfig } from '@/core/globals/server_config';
export { SessionStore } from '@/core/globals/session_store';
export { NetHelper } from '@/core/network/net_helper';
