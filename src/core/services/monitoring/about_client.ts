/*
 * Describes the client and its device for monitoring reports, and takes the device's own sign-in
 * values out of text. Settings and session are read at each call, so a report shows the state of
 * that moment.
 */
import { Environment, ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { BlocObj } from '@/core/state/bloc_obj';
import { redactText } from '@/core/utils/redact';
import { stringHash } from '@/core/utils/string_hash';
import type { JsonObject } from '@/domain/parse';
import { host } from '@/platform/host';
import { settings } from '@/platform/settings';

const environments: Record<number, string> = {
  [Environment.production]: 'production',
  [Environment.direct]: 'local',
  [Environment.test]: 'test',
};

/** Which client reports. */
export const appInfo = () => ({
  appName: ServerConfig.appName,
  appVersion: settings().device.version,
  environment: environments[ServerConfig.currentEnv] ?? 'unknown',
});

/** Tells devices apart without saying which one it is. */
const hideId = (id: string) => (id === '' ? '' : `h${stringHash(id).toString(16)}`);

/**
 * A host that cannot answer does not make this fail: the fields it would have filled become
 * unknown and the redacted error goes along, so that a report can still be made.
 */
export async function deviceInfo(): Promise<JsonObject> {
  const deviceIdHash = hideId(ServerConfig.deviceId);
  try {
    const { osVersion, locale } = await host.system.information();
    return { platform: 'android', osVersion, deviceIdHash, locale };
  } catch (error) {
    const deviceInfoError = redactText(String(error));
    return { platform: 'unknown', osVersion: 'unknown', deviceIdHash, locale: 'unknown', deviceInfoError };
  }
}

/** Takes out what signs this very device in, wherever it stands in a text that is kept or sent. */
export function hideOwnSecrets(text: string): string {
  const { user_guid, qr_login_signature } = SessionStore.localData;
  const secrets = [user_guid, qr_login_signature, ServerConfig.deviceId, BlocObj.user.currentUser?.token ?? ''];
  // Values under eight characters are skipped: an empty one would put the marker between all
  // characters, and a short one could hit ordinary words.
  return secrets.reduce((rest, secret) => (secret.length < 8 ? rest : rest.replaceAll(secret, '<redacted>')), text);
}
