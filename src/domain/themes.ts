interface Theme {
  label: string;
  /** Without it the phone's own settings say. */
  isDark?: boolean;
}

/**
 * What a person can choose. One with colours of its own names them in `tokens.css` under `[data-colours="…"]`; whatever
 * it doesn't name is light or dark.
 */
export const themes = {
  light: { label: '浅色模式', isDark: false },
  dark: { label: '深色模式', isDark: true },
  system: { label: '跟随系统' },
} satisfies Record<string, Theme>;

export type ThemeMode = keyof typeof themes;
export const themeModes = Object.keys(themes) as ThemeMode[];
export const themeOf = (mode: ThemeMode): Theme => themes[mode];

/** `Dark`: how the device remembers it. */
export const storedTheme = (mode: ThemeMode): string => mode[0]!.toUpperCase() + mode.slice(1);

/** What a device remembers; an unknown word follows the phone. */
export const readTheme = (stored: string): ThemeMode =>
  themeModes.find((mode) => storedTheme(mode) === stored) ?? 'system';
