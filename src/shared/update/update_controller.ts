import { ServerConfig } from '@/core/globals/server_config';
import { Store } from '@/core/state/notifier';
import { appLog } from '@/core/utils/log_service';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { openOutside } from '@/kit/web/open_outside';
import { host } from '@/platform/host';
import { phone } from '@/platform/phone';
import { packageDirectory, packageOf, removePackages } from './packages';

/** A new version, what it brings and where its package is. */
export interface Update {
  version: string;
  log: string;
  address: string;
}

export interface UpdateState {
  /**
   * `started`: the phone's installer has the package. `refused`: it did not take it. `foreign`: the package is
   * somebody else's, and so is whatever lies at its address.
   */
  step: 'offered' | 'loading' | 'started' | 'failed' | 'refused' | 'foreign';
  /** Why it failed. */
  message: string;
  /** 0 to 1. */
  progress: number;
}

const timeout = 60_000;
/** Phones before this one ask for the right to store files. */
const firstWithOwnStorage = 29;

/** Nothing that is larger is a package of this client. */
const largestPackage = 512 * 2 ** 20;

const loadFailed = '更新包下载失败';

/** Carries an offered update through, from the download to the phone's installer. */
export class UpdateController extends Store<UpdateState> {
  private busy = false;

  constructor(private readonly update: Update) {
    super({ step: 'offered', message: '', progress: 0 });
  }

  /** The one button does what the present step allows. */
  async act(): Promise<void> {
    const { step } = this.state;
    if (step === 'loading') ToastService.show('重要版本更新，请等待下载完成', { length: 'long' });
    else if (step !== 'offered' && step !== 'foreign') await this.openInBrowser();
    else if (!this.busy) {
      this.busy = true;
      await this.carryOut().finally(() => {
        this.busy = false;
      });
    }
  }

  private async carryOut(): Promise<void> {
    try {
      if (!(await mayStoreFiles())) return askForStorage();
      this.set({ step: 'loading', progress: 0 });
      appLog(`下载安装包：${this.update.address}`);
      const message = await this.download();
      if (message !== undefined) return this.set({ step: 'failed', message });
      if (!(await isOurs(this.file))) {
        await host.files.remove(this.file);
        return this.set({ step: 'foreign', message: '下载的安装包不是云帆官方发布的，已为您删除，请勿从别处安装' });
      }
      this.set({ step: (await install(this.file)) === '' ? 'refused' : 'started' });
    } catch (error) {
      appLog(`更新失败：${error}`);
      this.set({ step: 'failed', message: `${loadFailed}，您也可以点击下方的"手动下载更新包"进行更新` });
    }
  }

  private get file(): string {
    return packageOf(this.update.version);
  }

  /** Answers why there is no package that may be installed. */
  private async download(): Promise<string | undefined> {
    try {
      await host.files.makeDirectory(packageDirectory);
    } catch {
      return '无法获取存储目录';
    }
    await removePackages();
    try {
      const { status } = await host.http.request(
        {
          url: this.update.address,
          redirects: false,
          answer: { file: this.file },
          largest: largestPackage,
          timeouts: { send: timeout, receive: timeout },
        },
        { onReceived: (received, total) => total > 0 && this.set({ progress: received / total }) },
      );
      if (status !== 200) throw new Error(`HTTP ${status}`);
    } catch (error) {
      appLog(`${loadFailed}：${error}`);
      return loadFailed;
    }
    return undefined;
  }

  private openInBrowser(): Promise<void> {
    return openOutside(this.update.address, '无法打开更新包下载链接');
  }
}

async function mayStoreFiles(): Promise<boolean> {
  const { sdkLevel } = await host.system.information();
  return sdkLevel >= firstWithOwnStorage || (await phone.permission('storage')) === 'granted';
}

function askForStorage(): void {
  const place = `设置-应用-${ServerConfig.appName}-权限`;
  KxDialog.alert(`请在弹出的存储空间权限申请中点击"允许"或在"${place}"中开启存储空间权限，否则无法下载更新包`, {
    yesCallBack: () => phone.openSettings(),
  });
}

/** Only a package of this application, signed with the same key, may take its place. */
async function isOurs(file: string): Promise<boolean> {
  const [offered, own] = await Promise.all([host.system.readPackage(file), host.system.information()]);
  return offered !== null && offered.packageName === own.packageName && offered.certificate === own.certificate;
}

/** What the phone's installer answers; empty when it did not start. */
async function install(file: string): Promise<string> {
  if ((await phone.permission('install')) !== 'granted') {
    appLog('用户未授予安装未知来源权限');
    phone.openSettings();
    return '';
  }
  try {
    const installer = phone.channel('com.lumacast.android/install');
    return (await installer.invoke<string | undefined>('installApk', { apkPath: file })) ?? '';
  } catch (error) {
    appLog(`安装 APK 失败：${error}`);
    return '';
  }
}
