import { useSyncExternalStore } from 'react';
import { type ThemeMode, ThemeProvider } from './theme_provider';

const { instance } = ThemeProvider;

export const useIsDark = (): boolean => useSyncExternalStore(instance.subscribe, () => instance.isDark);

export const useThemeMode = (): ThemeMode => useSyncExternalStore(instance.subscribe, () => instance.getThemeMode());
