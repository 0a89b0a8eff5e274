import { themeModes } from '@/domain/themes';
import { phone } from '@/platform/phone';
import { navigator } from '../router/navigator';
import { ThemeProvider } from './theme_provider';

/**
 * Keeps the colours of the whole screen and the icons of the status bar in step with the theme, with the phone's
 * own settings, and with what the page on top asks for.
 */
export function applyTheme(): void {
  const theme = ThemeProvider.instance;
  const system = matchMedia('(prefers-color-scheme: dark)');
  system.addEventListener('change', () => theme.followSystem(system.matches));
  theme.followSystem(system.matches);
  const { dataset } = document.documentElement;
  const chosen = themeModes.find((mode) => mode === dataset.colours);
  if (chosen) theme.expect(chosen);

  const showIcons = () => {
    const icons = navigator.topPage?.barIcons.value ?? (theme.isDark ? 'light' : 'dark');
    const shown = phone.systemBars.value;
    if (shown.icons !== icons) phone.systemBars.value = { ...shown, icons };
  };
  const show = () => {
    dataset.theme = theme.isDark ? 'dark' : 'light';
    dataset.colours = theme.getThemeMode();
    showIcons();
  };
  let stop = () => {};
  navigator.subscribe(() => {
    stop();
    stop = navigator.topPage?.barIcons.subscribe(showIcons) ?? (() => {});
    showIcons();
  });
  theme.subscribe(show);
  show();
}
