/*
 * Lays out the settings as cards of rows that lead to other pages or act on the spot. Three
 * sources feed it: the user bloc for identity and login, the page's own SettingController for
 * cache size, version and update check, and the theme provider for the current theme. A change in
 * one of them draws the page again. Clearing the cache goes through a confirming dialog first,
 * whereas the update check starts straight from the tap.
 */
import {
  ArrowLeftRight,
  BrushCleaning,
  CloudDownload,
  Copy,
  IdCard,
  type LucideIcon,
  Moon,
  Server,
  Smartphone,
  Sun,
  SunMoon,
  UserRound,
  Wallet,
} from 'lucide-react';
import { useEffect, useSyncExternalStore } from 'react';
import { ServerConfig } from '@/core/globals/server_config';
import { go } from '@/core/router/go';
import { copyPlainText } from '@/core/services/device/copy_plain_text';
import { BlocObj } from '@/core/state/bloc_obj';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { ThemeProvider } from '@/core/theme/theme_provider';
import { type ThemeMode, themeModes, themeOf } from '@/domain/themes';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { choose } from '@/kit/dialogs/sheet';
import { ToastService } from '@/kit/toast/toast_service';
import { Icon } from '@/kit/widgets/icon';
import { Card, Row } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { settings } from '@/platform/settings';
import { SettingController } from './setting_controller';
import styles from './setting_page.module.css';

/**
 * An undefined isDark means that the theme is neither fixed light nor fixed dark, and it gets the
 * mixed icon. That case must be tested first, since undefined would otherwise fall through to the
 * light look.
 */
function themeLook(mode: ThemeMode): { label: string; icon: LucideIcon; hue: string } {
  const { label, isDark } = themeOf(mode);
  if (isDark === undefined) return { label, icon: SunMoon, hue: '#2e86e6' };
  return isDark ? { label, icon: Moon, hue: '#5b6ad0' } : { label, icon: Sun, hue: '#e8730c' };
}
/**
 * One provider for the whole module, so the theme sheet writes to the same object that the page
 * listens to.
 */
const { instance: provider } = ThemeProvider;

async function chooseTheme(): Promise<void> {
  // Each option carries its mode as the value, along with the label, icon and hue from themeLook.
  // The present mode is handed over as the current choice.
  const mode = await choose(
    '选择主题',
    themeModes.map((value) => ({ value, ...themeLook(value) })),
    provider.getThemeMode(),
  );
  // No mode comes back when nothing was picked, and the theme then stays as it is.
  if (mode) provider.setTheme(mode);
}

/**
 * Copying can fail, so the toast waits for the result; the failure text asks the user to note down
 * the ID, which stays visible in the row.
 */
async function copyId(id: number): Promise<void> {
  if (await copyPlainText(String(id))) ToastService.show('用户ID已复制');
  else ToastService.error('复制失败，请手动记下用户ID');
}

export function SettingPage() {
  const controller = useOwned(() => new SettingController());
  useEffect(() => {
    // The controller is made once for the page, so this runs on mounting and not on each redraw.
    controller.load();
  }, [controller]);
  // Login and user are separate conditions: the rows for the profile and the withdrawal address
  // hang on isLogin, while the ID row needs just a user and cannot be pressed without one.
  const { user, isLogin } = useStore(BlocObj.user, (state) => state);
  const { cacheSize, version, checking } = useStore(controller);
  // React calls subscribe without its object, so it has to work detached from the provider. It
  // also has to remain the same function between draws, or React would subscribe anew each time.
  const theme = useSyncExternalStore(provider.subscribe, () => provider.getThemeMode());
  // A missing user and a user without a phone both end as an empty string, which the row shows as
  // unbound.
  const phone = user?.phone ?? '';

  // The controller is called from the dialog's callback, so opening the dialog alone deletes
  // nothing.
  const clearCache = () =>
    void KxDialog.showCustomDialog(() => void controller.clearCache(), {
      text: '确定要删除所有缓存？不影响视频播放和历史记录。',
    });

  return (
    <Scaffold account title="设置">
      <div className={styles.cards}>
        <Card>
          {isLogin && <Row icon={UserRound} hue="#2e86e6" title="编辑资料" onPress={go('/profile')} />}
          <Row
            icon={IdCard}
            hue="#9160e0"
            title="用户ID"
            value={
              user ? (
                <>
                  {user.id}
                  <Icon of={Copy} size={15} />
                </>
              ) : (
                '未登录'
              )
            }
            onPress={user && (() => void copyId(user.id))}
          />
          <Row
            icon={Smartphone}
            hue="#12a37f"
            title="绑定手机号"
            value={phone || <span className={styles.unbound}>未绑定</span>}
            onPress={go('/my/bindphone')}
          />
          {isLogin && <Row icon={Wallet} hue="#e29a00" title="提现地址设置" onPress={go('/my/setting/cash_addr')} />}
        </Card>
        <Card>
          <Row
            icon={Moon}
            hue="#5b6ad0"
            title="主题模式"
            value={themeOf(theme).label}
            onPress={() => void chooseTheme()}
          />
          <Row
            icon={BrushCleaning}
            hue="#0e9594"
            title="清理缓存"
            value={<span data-testid="cache_size">{cacheSize}</span>}
            leads={false}
            onPress={clearCache}
          />
        </Card>
        <Card>
          <Row
            icon={CloudDownload}
            hue="#2e86e6"
            title="检查更新"
            value={checking ? '检测中...' : version}
            leads={false}
            onPress={() => void controller.checkUpdate()}
          />
        </Card>
        <Card>
          <Row icon={ArrowLeftRight} hue="#6c5ce7" title="切换账号" onPress={go('/relogin')} />
          {settings().environment.debugTools && (
            <Row icon={Server} hue="#5c7089" title="环境切换" onPress={go('/env_switch')} />
          )}
        </Card>
        {ServerConfig.verifyingMode && <p className={styles.mode}>精简模式</p>}
      </div>
    </Scaffold>
  );
}
