import { Environment, ServerConfig } from '@/core/globals/server_config';
import { EnvConfigService } from '@/core/services/env_config_service';
import { Store } from '@/core/state/notifier';
import { ToastService } from '@/kit/toast/toast_service';
import { settings } from '@/platform/settings';

interface EnvSwitch {
  /** The environment that saving would switch to. */
  selected: number;
  address: string;
  saving: boolean;
}

/** What the developer's page for choosing a server holds and does. */
export class EnvSwitchPageState extends Store<EnvSwitch> {
  /** The page exists only in builds with the developers' tools. */
  static get isEnabled(): boolean {
    return settings().environment.debugTools;
  }

  constructor() {
    super({ selected: ServerConfig.currentEnv, address: ServerConfig.localIpServer, saving: false });
  }

  /** True when the choice is stored and the page may close. */
  async save(): Promise<boolean> {
    if (!EnvSwitchPageState.isEnabled || this.state.saving) return false;
    const address = this.state.address.trim();
    if (this.state.selected === Environment.direct && address === '') {
      ToastService.show('请输入IP地址');
      return false;
    }
    this.set({ saving: true });
    const saved = await this.switch(/^https?:\/\//.test(address) ? address : `http://${address}`);
    this.set({ saving: false });
    if (saved) ToastService.show('环境已切换，请完全关闭App后重新打开', { length: 'long' });
    else ToastService.error('保存失败，请重试');
    return saved;
  }

  private switch(address: string): Promise<boolean> {
    switch (this.state.selected) {
      case Environment.test:
        return EnvConfigService.switchToTest();
      case Environment.direct:
        return EnvConfigService.switchToLocalIp(address);
      default:
        return EnvConfigService.switchToProduction();
    }
  }
}
