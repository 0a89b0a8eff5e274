import { AppRouter } from '@/core/router/app_router';
import { navigator } from '@/core/router/navigator';
import { ThemeProvider } from '@/core/theme/theme_provider';
import { KxDialog } from '@/shared/dialogs/kx_dialog';
import { runWithLoading } from '@/shared/dialogs/loading_dialog';
import { choose } from '@/shared/dialogs/sheet';
import { ToastService } from '@/shared/toast/toast_service';

/** For now: every page by its name. */
export function IndexPage() {
  return (
    <div style={{ overflow: 'auto', height: '100%', padding: 'var(--safe-top) 12px' }}>
      <button
        type="button"
        onClick={() => ThemeProvider.instance.setTheme(ThemeProvider.instance.isDark ? 'light' : 'dark')}
      >
        theme
      </button>
      <button
        type="button"
        onClick={() =>
          void KxDialog.showCustomDialog(() => ToastService.success('兑换成功'), {
            title: '余额不足',
            text: '账户余额不足，是否去充值？',
            yes: '去充值',
          })
        }
      >
        dialog
      </button>
      <button
        type="button"
        onClick={() => void runWithLoading('支付中...', () => new Promise((done) => setTimeout(done, 2000)))}
      >
        loading
      </button>
      <button
        type="button"
        onClick={() =>
          void choose(
            '外观',
            [
              { value: 1, label: '跟随系统' },
              { value: 2, label: '浅色' },
            ],
            1,
          )
        }
      >
        sheet
      </button>
      {AppRouter.names.map((name) => (
        <p key={name}>
          <button type="button" onClick={() => void navigator.push(name)}>
            {name}
          </button>
        </p>
      ))}
    </div>
  );
}
