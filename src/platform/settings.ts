import { composeSettings, type Settings } from './contract/settings';

let current: Settings = composeSettings({}, 'http://127.0.0.1:9');

export function installSettings(settings: Settings): void {
  current = settings;
}

/** What this build was told about the world around it. */
export const settings = (): Settings => current;
