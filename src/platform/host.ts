import type { Host } from './contract/host';

let installed: Host | undefined;

/** The page installs its link to the host here; tests install the host's modules themselves. */
export function installHost(host: Host): void {
  installed = host;
}

export const host: Host = new Proxy({} as Host, {
  get: (_, module: keyof Host) => {
    if (!installed) throw new Error('The host is not installed yet');
    return installed[module];
  },
});
