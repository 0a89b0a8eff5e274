import { readTheme, storedTheme, type ThemeMode, themeOf } from '@/domain/themes';
import { SessionStore } from '../globals/session_store';
import { StorageService } from '../services/storage_service';
import { ChangeNotifier } from '../state/notifier';
import { appLog } from '../utils/log_service';

/** The person's choice of theme, kept in the device record, and what follows from it now. */
export class ThemeProvider extends ChangeNotifier {
  static readonly instance = new ThemeProvider();
  private systemDark = false;

  getThemeMode(): ThemeMode {
    return readTheme(SessionStore.localData.theme);
  }

  /** Whether the dark colours are shown now. */
  get isDark(): boolean {
    return themeOf(this.getThemeMode()).isDark ?? this.systemDark;
  }

  /** What is known of the choice before the device record is there. */
  expect(mode: ThemeMode): void {
    SessionStore.localData = { ...SessionStore.localData, theme: storedTheme(mode) };
  }

  setTheme(mode: ThemeMode): void {
    this.expect(mode);
    StorageService.saveLocalData().catch(() => {});
    this.notify();
  }

  /** Shows the stored choice once the device record is there. */
  syncTheme(): void {
    const { theme } = SessionStore.localData;
    appLog(`加载主题：${theme}`);
    if (readTheme(theme) !== 'system') this.notify();
  }

  /** What the phone's own settings say. */
  followSystem(dark: boolean): void {
    if (dark === this.systemDark) return;
    this.systemDark = dark;
    this.notify();
  }
}
