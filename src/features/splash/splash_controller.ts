/*
 * Takes the app from launch to the page that follows the splash: it finds a server, loads the
 * configuration and the catalogues, signs in, and replaces the splash entry. fastStartup is the
 * main path, and a required step that fails there ends in a dialog from which the person runs it
 * again or goes to the offline films. The steps hand results on through ServerConfig, so their
 * order counts: the base URL comes before the HTTP client, the client before the API calls, and
 * the cached configuration before the fresh one that replaces it. Work the home can open without
 * is queued and run after a frame.
 */
import { DeferredTaskManager } from '@/core/foundation/deferred_task_manager';
import { buildServerBaseUrl } from '@/core/foundation/server_selection';
import { StartupOptimizer } from '@/core/foundation/startup_optimizer';
import { LocalHistoryStore } from '@/core/globals/local_history_store';
import { ServerConfig } from '@/core/globals/server_config';
import { askTwice } from '@/core/network/ask_twice';
import { initHttpClient } from '@/core/network/http_client';
import { type Entry, navigator } from '@/core/router/navigator';
import type { Given, RouteName } from '@/core/router/routes';
import { OtherAPI } from '@/core/services/api/api_other';
import { DeviceService } from '@/core/services/device/device_service';
import { loadFollowTopUsers } from '@/core/services/follow_top_users';
import { KxService } from '@/core/services/kx_service';
import { afterFrame } from '@/core/services/monitoring/drawn_frames';
import { OpeningChannel } from '@/core/services/opening_channel';
import { loadOrderBankList } from '@/core/services/order_catalogues';
import { StorageService } from '@/core/services/storage_service';
import { UnreadCountService } from '@/core/services/unread_count_service';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { Store } from '@/core/state/notifier';
import { UpdateUser } from '@/core/state/user_bloc';
import { ThemeProvider } from '@/core/theme/theme_provider';
import { FormatUtils } from '@/core/utils/format_utils';
import { appLog } from '@/core/utils/log_service';
import { pickAny } from '@/core/utils/pick';
import { wait } from '@/core/utils/wait';
import type { ApiAnswer } from '@/domain/api_answer';
import { AppConfig } from '@/domain/models/app_config';
import { readPerson } from '@/domain/models/user';
import { isObject } from '@/domain/parse';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import type { Handover } from '@/platform/contract/phone';
import { host } from '@/platform/host';
import { phone } from '@/platform/phone';
import { AdService } from '@/shared/advertising/ad_service';
import { loadCriticalData, loadHotTags } from './start_loads';
import { withWayToServers } from './way_to_servers';

/** How long a start waits for advertisements, which it can do without. */
const advertisementLimit = 3_000;
/**
 * Used twice in the dialog: as its plain text, and as the text that withWayToServers puts in front
 * of its button.
 */
const whatToDo = '请检查您的设备网络连接是否正常，点击"重新加载"再次尝试。';

/** The way from the first picture to the home shell. */
export class SplashController extends Store<{ status: string; failed: boolean }> {
  private readonly optimizer = StartupOptimizer.instance;
  /**
   * Counts the runs of fastStartup, because the handover is used for the server search and the
   * sign-in of the first run alone.
   */
  private tries = 0;

  constructor(private readonly entry: Entry) {
    super({ status: '启动中...', failed: false });
  }

  /**
   * The page can go away during any wait below, so this is asked again right before a dialog is
   * shown, the entry is replaced or a new run begins.
   */
  private get isThere(): boolean {
    return !this.disposed && this.entry.isOpen;
  }

  start(): void {
    this.optimizer.startTiming();
    void this.fastStartup();
  }

  /**
   * Runs again on the same controller after a retry or an answered sign-out, so nothing in it may
   * rely on being done once. A run that gives up returns early and leaves the rest to the next.
   */
  private readonly fastStartup = async (): Promise<void> => {
    // The promise itself is remembered. If UserSessionService holds a different one later,
    // somebody was signed out during this run.
    const { signedOut } = UserSessionService;
    /** An answer may sign the device out: a dialog asks how to go on, and what was loaded is somebody else's. */
    const beginsAgain = () => {
      if (UserSessionService.signedOut === signedOut) return false;
      // The new run waits until the sign-out has been answered. The caller must return when it
      // gets true, or two runs would go on side by side.
      void UserSessionService.signedOut.then(() => (this.isThere ? this.fastStartup() : undefined));
      return true;
    };
    try {
      this.set({ status: '初始化...', failed: false });
      // Nothing that the device remembers is needed to find a server.
      const handover = this.tries++ === 0 ? phone.handover : undefined;
      // Begun here and awaited further down, so the search for a server overlaps with the reading
      // of local data.
      const selection = this.optimizer.fastSelectServer(handover !== undefined);
      // It may fail while the others are waited for, and is asked below.
      selection.catch(() => {});
      const lastConfig = this.optimizer.getCachedConfig();
      // The device's id, label and version and the stored data must be there before the first API
      // calls below.
      await Promise.all([loadDevice(), StorageService.ensureLocalDataLoaded(), LocalHistoryStore.load()]);
      this.optimizer.recordMilestone('local_init_done');

      this.set({ status: '连接服务器...' });
      const server = await selection;
      // Finding no server comes back as null and gets its own message; a search that throws ends
      // in the catch block with the general one.
      if (server === null) return this.showError('线路不可用，请重试！');
      ServerConfig.baseUrl = buildServerBaseUrl(server);
      initHttpClient();
      appLog(`[启动优化] 使用服务器: ${server}`);

      this.set({ status: '加载数据...' });
      // The cached configuration is put in place first, so a failed fresh load still leaves a
      // usable one. If the fresh one can be read, loadFreshConfig overwrites it.
      const cached = await lastConfig;
      if (cached) {
        ServerConfig.appConfig = cached;
        appLog('[启动优化] 使用缓存配置');
      }
      // Asked before the required loads and not awaited, so that the advertisements travel
      // meanwhile.
      const ads = OtherAPI.getAdList();
      // The result of signIn is not looked at, but the start waits for it unless there was a
      // handover.
      const [isConfigured, isComplete] = await Promise.all([loadFreshConfig(), loadCriticalData(), signIn(handover)]);
      // Comes before the two failure checks: a sign-out may be why a load failed, and its question
      // should not be joined by an error dialog.
      if (beginsAgain()) return;
      if (!isConfigured && !cached) return this.showError('配置加载失败，请重试！');
      if (!isComplete) return this.showError('数据加载失败，请重试！');

      // Whoever has just signed in waits for none.
      const limit = phone.handover ? 0 : advertisementLimit;
      // The limit counts from here, not from the request above. A list that is ready after 1,200
      // ms lets the start go on then; one that needs 5,000 ms is left behind at 3,000.
      await Promise.race([AdService.loadAdList(ads), wait(limit)]);
      // The wait for the advertisements gave time for another sign-out.
      if (beginsAgain()) return;
      this.optimizer.recordMilestone('core_data_done');
      ThemeProvider.instance.syncTheme();
      // Queued after the last sign-out check, so a run that begins again there adds no tasks.
      addDeferredTasks();
      await this.leave();
      // The home is drawn first.
      afterFrame(() => void DeferredTaskManager.instance.executeAll());
      this.optimizer.recordMilestone('navigation_done');
      this.optimizer.printReport();
    } catch (error) {
      appLog(`[启动优化] 启动失败: ${error}`);
      this.showError('启动失败，请重试！');
    }
  };

  /**
   * Chooses the next page. A splash picture is tried only when no handover brought words, and
   * without its bytes in time the way leads to the home.
   */
  private async leave(): Promise<void> {
    const words = phone.handover?.words;
    const { splash, res_server } = ServerConfig.appConfig;
    const splashAd = words === undefined ? pickAny(splash) : undefined;
    if (splashAd) {
      OpeningChannel.preloadCovers();
      const picture = KxService.downloadSplash(res_server + splashAd.image_url);
      // Its page would slide in white without its code.
      const ready = Promise.all([picture, navigator.routes.prefetch('/ad')]).then(([bytes]) => bytes);
      // If the wait wins there are no bytes, and the code falls through to the home. The picture
      // and the page's code share the one limit of 3,000 ms.
      const imageBytes = await Promise.race([ready, wait(advertisementLimit)]);
      if (imageBytes) return this.goTo('/ad', { splashAd, imageBytes });
    }
    // Nothing opens by itself in front of somebody who has only changed accounts.
    this.goTo(ServerConfig.verifyingMode ? '/index2' : '/index', { skipHomeOverlays: words !== undefined });
    if (words) ToastService.success(words);
  }

  /**
   * Given ties the arguments to the route name, so a wrong set does not compile. Once the splash
   * entry is closed, the call does nothing.
   */
  private goTo<Name extends RouteName>(name: Name, ...args: Given<Name>): void {
    if (this.isThere) this.entry.replace(name, ...args);
  }

  /** The dialog stays until the person has chosen: behind it there is nothing to do. */
  private showError(message: string): void {
    // A run that fails after the page has gone stays silent, so no dialog appears over another
    // page.
    if (!this.isThere) return;
    this.set({ status: message, failed: true });
    void KxDialog.showCustomDialog(() => void this.fastStartup(), {
      title: '加载失败',
      text: whatToDo,
      textWidget: withWayToServers(whatToDo) || undefined,
      yes: '重新加载',
      cancel: '观看离线缓存',
      cancelCallBack: () => void this.goOffline(),
      dismissible: false,
    });
  }

  /**
   * A start may have failed before it reached its own syncTheme, so the theme is set here as well
   * before the downloads open.
   */
  private async goOffline(): Promise<void> {
    await wait(300);
    ThemeProvider.instance.syncTheme();
    this.goTo('/my/download');
  }
}

/** Whoever has just signed in is known already, and the service is asked without anybody waiting for it. */
function signIn(handover: Handover | undefined): Promise<void> {
  const signedIn = UserSessionService.signIn();
  if (!handover) return signedIn;
  // Puts the handed-over person into the user state at once, while the sign-in begun above is
  // still running.
  BlocObj.user.add(new UpdateUser(readPerson(handover.user)));
  return Promise.resolve();
}

/** The id under which the service knows this device, and what its lists call it. */
async function loadDevice(): Promise<void> {
  const [{ brand, model, version }, identifier] = await Promise.all([
    host.system.information(),
    DeviceService.getEncodedIdentifier(),
  ]);
  ServerConfig.deviceId = FormatUtils.generateMD5(identifier);
  ServerConfig.deviceLabel = `android_${brand}_${model}_${identifier}`;
  ServerConfig.appVersion = version;
}

/** The configuration of an answer; undefined where there is none that can be read. */
function readConfig({ code, data }: ApiAnswer): AppConfig | undefined {
  // Data that fromJson throws on is treated like a refused answer, so callers have one case to
  // test.
  try {
    return code === 1 && isObject(data) ? AppConfig.fromJson(data) : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Tells by its result whether a fresh configuration is in place. Errors are logged and turned into
 * false, which lets fastStartup go on with a cached one.
 */
async function loadFreshConfig(): Promise<boolean> {
  try {
    // An answer counts as good when it can be read. It is read once more below, because askTwice
    // returns the answer and not the configuration.
    const answer = await askTwice(OtherAPI.getConfig, (each) => readConfig(each) !== undefined);
    const config = readConfig(answer);
    if (!config) {
      appLog(`[启动优化] 配置加载失败: code=${answer.code}, error=${answer.error}, url=${ServerConfig.baseUrl}`);
      return false;
    }
    // The data is cached as it was received, before advertisements and splash pictures may be
    // taken out below.
    void StartupOptimizer.instance.cacheConfig(answer.data!);
    ServerConfig.configuredAt = Date.now();
    // A non-empty new_server switches four things together: the play gate is off, the lists of
    // advertisements and splash pictures are empty, the base URL changes, and leave opens /index2.
    ServerConfig.verifyingMode = config.new_server !== '';
    ServerConfig.playGateEnabled = !ServerConfig.verifyingMode;
    ServerConfig.appConfig = ServerConfig.verifyingMode ? { ...config, ads: [], splash: [] } : config;
    if (ServerConfig.verifyingMode) ServerConfig.baseUrl = buildServerBaseUrl(config.new_server);
    return true;
  } catch (error) {
    appLog(`[启动优化] 配置加载异常: ${error}, url=${ServerConfig.baseUrl}`);
    return false;
  }
}

function addDeferredTasks(): void {
  DeferredTaskManager.instance.tasks.push(
    loadOrderBankList,
    loadHotTags,
    loadFollowTopUsers,
    () => UserSessionService.updateUserPermission(),
    async () => {
      // None of the three calls below is awaited, so this task ends after half a second. The
      // download code is imported on demand, and its failure is caught apart from the others.
      await wait(500);
      import('@/shared/downloads/download_task_service')
        .then((code) => code.DownloadTaskService.startVideoDownloadTask())
        .catch((error) => appLog(`下载任务没有继续：${error}`));
      void UnreadCountService.startUpdateUnReadMessageCount();
      void UserSessionService.startRefreshUserInfo();
    },
  );
}
