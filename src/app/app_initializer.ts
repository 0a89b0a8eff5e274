/*
 * Collects what identifies this device and its environment, and leaves the result in the registry
 * under its own class. The optional stores are opened first and may fail; the steps after them run
 * one by one, and a failure there rejects the whole run before anything is registered. It can be
 * run again: the guid is kept in the local data, so a later run reads it back.
 */
import { SessionStore } from '@/core/globals/session_store';
import { LocalPersistenceService } from '@/core/reserved/local_persistence_service';
import { SecureStorageService } from '@/core/reserved/secure_storage_service';
import { DeviceService } from '@/core/services/device/device_service';
import { OfflineModeService } from '@/core/services/device/offline_mode_service';
import { EnvConfigService } from '@/core/services/env_config_service';
import { StorageService } from '@/core/services/storage_service';
import { LocalStorage } from '@/core/storage/local_storage';
import { appLog } from '@/core/utils/log_service';
import { AppErrorHandler } from './app_error_handler';
import { AppModules } from './di/app_modules';
import { AppEnvironment } from './reserved/app_environment';

/** What the client found out about itself. Guid and device id sign the device in: they are never logged. */
export class AppInitializationResult {
  constructor(
    readonly guid: string,
    readonly deviceId: string,
    readonly channel: string,
    readonly envName: string,
  ) {}
}

/** Brings what the device remembers up to date, beside the splash. */
export class AppInitializer {
  static readonly instance = new AppInitializer();

  async initialize(): Promise<AppInitializationResult> {
    // `allSettled` never rejects, so one store that fails to open neither hides the outcome of the
    // others nor ends the run.
    const opened = await Promise.allSettled([
      LocalPersistenceService.instance.init(),
      SecureStorageService.instance.init(),
      OfflineModeService.instance.init(),
    ]);
    // Nothing below needs them, and each opens when it is asked for something.
    for (const result of opened) if (result.status === 'rejected') AppErrorHandler.report(result.reason);
    await LocalStorage.init();
    await EnvConfigService.loadEnvConfig();
    await StorageService.ensureLocalDataLoaded();
    // Does nothing if the registry has been filled before.
    AppModules.instance.bootstrap();
    // Made only under this condition, and waited for, so that the read below finds the new guid.
    if (SessionStore.localData.user_guid === '')
      await StorageService.changeLocalData({ user_guid: await DeviceService.generateCrcMd5() });

    const { user_guid, tid } = SessionStore.localData;
    const deviceId = await DeviceService.getUniqueId();
    const version = await DeviceService.getAppVersion();
    // A missing channel becomes '0', so the result holds a string in any case.
    const result = new AppInitializationResult(user_guid, deviceId, tid || '0', EnvConfigService.currentEnvName);
    const { stage, baseUrl, backupDomains, certificatePolicy, allowProxy, enableDebugTools } =
      AppEnvironment.instance.config;
    appLog(`[AppInitializer] version=${version}, channel=${result.channel}, env=${result.envName}`);
    appLog(
      `[AppInitializer] runtimeEnv=${stage}, baseUrl=${baseUrl}, backups=${backupDomains.join('|')}, ` +
        `cert=${certificatePolicy}, proxy=${allowProxy}, debugTools=${enableDebugTools}`,
    );
    // An instance replaces an earlier one, so after a second run the registry hands out the newer
    // result.
    AppModules.instance.locator.registerInstance(AppInitializationResult, result);
    return result;
  }
}
