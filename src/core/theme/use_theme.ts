/*
 * Draws a component again when the shared theme turns dark or light.
 */
import { useSyncExternalStore } from 'react';
import { ThemeProvider } from './theme_provider';

const { instance } = ThemeProvider;

export const useIsDark = (): boolean => useSyncExternalStore(instance.subscribe, () => instance.isDark);
