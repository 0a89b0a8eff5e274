/*
 * Fills the service locator in three layers: shared services, repositories, and the use cases that
 * work on the repositories. Registering stores functions and builds no service; each is made or
 * fetched when somebody resolves its class. A use case resolves its repository at that moment too,
 * so the layers are linked through the locator and not through each other. Registrations made
 * before the fill are kept, since none here overrides.
 */
import { SmartVideoPreloadService } from '@/core/playback/preload/smart_video_preload_service';
import { VideoSegmentPreloader } from '@/core/playback/preload/video_segment_preloader';
import { VideoQualityMonitorService } from '@/core/playback/video_quality';
import { ABTestService } from '@/core/reserved/ab_test_service';
import { LocalPersistenceService } from '@/core/reserved/local_persistence_service';
import { SecureKeyValueStorage, SecureStorageService } from '@/core/reserved/secure_storage_service';
import { DeviceAdaptiveConfig } from '@/core/services/device/device_adaptive_config';
import { NetworkQualityService } from '@/core/services/device/network_quality_service';
import { OfflineModeService } from '@/core/services/device/offline_mode_service';
import { AnalyticsService } from '@/core/services/monitoring/analytics_service';
import { CrashReportService } from '@/core/services/monitoring/crash_report_service';
import { MonitoringManager } from '@/core/services/monitoring/monitoring_manager';
import { PerformanceMonitorService } from '@/core/services/monitoring/performance_monitor_service';
import { LocalKeyValueStorage } from '@/core/storage/local_storage';
import { GameRepository } from '@/data/repositories/game_repository';
import { ThreadListRepository } from '@/data/repositories/thread_list_repository';
import { DownloadQueueService } from '@/shared/downloads/download_queue_service';
import '../reserved/members';
import { AppEnvironment, AppEnvironmentConfig } from '../reserved/app_environment';
import { AppStateManager, AuthPermissionStateStream, ConfigCubit, UserCubit } from '../reserved/app_state';
import * as reserved from '../reserved/names';
import { createPlatformAdapter, PlatformAdapter } from '../reserved/platform_adapter';
import { SecurityPolicy } from '../reserved/security_policy';
import { ServiceLocator, type ServiceType } from './service_locator';

/** A class that holds its one instance for the whole client. */
type Single<T> = ServiceType<T> & { readonly instance: T };

/** Registers the services of one layer. */
type AppModule = (locator: ServiceLocator) => void;

/**
 * Uses two ways to register: `share` for classes that hold their own instance, `make` for those
 * that exist only through the registry.
 */
const coreModule: AppModule = (locator) => {
  // Hands out the class's own instance, so code that imports the service and code that resolves it
  // work on the same object. `instance` is read only at the first resolve.
  const share = <T>(type: Single<T>) => locator.registerLazySingleton(type, () => type.instance);
  // Takes only classes whose constructor needs no arguments; the locator keeps the one object it
  // makes.
  const make = <T>(type: new () => T) => locator.registerLazySingleton(type, () => new type());

  share(AppEnvironment);
  // Registered under its own class, so it can be resolved without going through the environment;
  // both lead to the same instance's config.
  locator.registerLazySingleton(AppEnvironmentConfig, () => AppEnvironment.instance.config);
  share(MonitoringManager);
  share(PerformanceMonitorService);
  share(CrashReportService);
  share(AnalyticsService);
  share(NetworkQualityService);
  share(VideoQualityMonitorService);
  share(DeviceAdaptiveConfig);
  share(ABTestService);
  share(SmartVideoPreloadService);
  share(VideoSegmentPreloader);
  share(DownloadQueueService);
  make(reserved.MethodChannelBridge);
  // The function is passed on uncalled, so the adapter is chosen when it is first resolved.
  locator.registerLazySingleton(PlatformAdapter, createPlatformAdapter);
  share(LocalPersistenceService);
  share(SecureStorageService);
  share(OfflineModeService);
  make(reserved.RemoteConfigService);
  make(LocalKeyValueStorage);
  make(SecureKeyValueStorage);
  make(reserved.ApiCacheStore);
  make(reserved.LegacyDataMigrator);
  make(SecurityPolicy);
  // A factory and not a singleton: each resolve gives a new context, and none is shared between
  // callers.
  locator.registerFactory(reserved.RequestContext, () => new reserved.RequestContext());
  make(reserved.ApiClient);
  share(AppStateManager);
  make(UserCubit);
  make(ConfigCubit);
  make(AuthPermissionStateStream);
};

const repositoryModule: AppModule = (locator) => {
  const { VideoRepository, UserRepository, CommunityRepository } = reserved;
  // One object of each is kept. `type` is a new constant in each round, so each function builds
  // its own class.
  for (const type of [VideoRepository, UserRepository, CommunityRepository, GameRepository])
    locator.registerLazySingleton(type, () => new type());
  // Has an instance of its own, which is handed out here in place of a second object.
  locator.registerLazySingleton(ThreadListRepository, () => ThreadListRepository.instance);
};

const featureModule: AppModule = (locator) => {
  // Registers use cases that take one repository as their only argument. Each resolve makes a new
  // use case, while the repository behind it is the one kept by the locator. Resolving inside the
  // function means that a repository overridden later reaches the use cases made after that.
  const over = <R>(repository: ServiceType<R>, ...useCases: (new (repository: R) => unknown)[]) => {
    for (const type of useCases) locator.registerFactory(type, () => new type(locator.resolve(repository)));
  };
  over(GameRepository, reserved.LoadGameHomeUseCase, reserved.ResolveGameEnterUrlUseCase);
  over(
    ThreadListRepository,
    reserved.LoadThreadListPageUseCase,
    reserved.LoadFollowUsersUseCase,
    reserved.GetCachedThreadListUseCase,
  );
};

/** Fills the registry, once. The client's own code imports its services and asks nobody for them. */
export class AppModules {
  /**
   * Works on the locator's shared instance; the constructor takes any other locator, which then
   * gets a registry of its own.
   */
  static readonly instance = new AppModules(ServiceLocator.instance);
  private bootstrapped = false;

  constructor(readonly locator: ServiceLocator) {}

  bootstrap(): void {
    if (this.bootstrapped) return;
    // The order of layers does not matter for resolving, as nothing is resolved while they
    // register.
    for (const register of [coreModule, repositoryModule, featureModule]) register(this.locator);
    // Set only after all layers are through. If one throws, the next call runs them again, and
    // what is already registered stays as it was.
    this.bootstrapped = true;
  }

  /**
   * Throws for a class that is not registered, as is the case for all of them before the first
   * `bootstrap`.
   */
  resolve<T>(type: ServiceType<T>): T {
    return this.locator.resolve(type);
  }
}
