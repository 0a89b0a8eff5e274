import { compareVersions } from '@/core/services/kx_service';
import { host } from '@/platform/host';

export const packageDirectory = '/external';
export const packageOf = (version: string): string => `${packageDirectory}/update_${version}.apk`;

/** Removes packages that were loaded for an update: all of them, or those that the client has caught up with. */
export async function removePackages(installed?: string): Promise<void> {
  for (const { name, path } of await host.files.list(packageDirectory)) {
    const version = /^update_(.+)\.apk$/.exec(name)?.[1];
    if (version && (installed === undefined || compareVersions(installed, version) >= 0)) await host.files.remove(path);
  }
}
