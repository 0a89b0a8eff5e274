/*
 * Checks how the stored choice and the phone's own setting combine into dark or light, and that a
 * new choice is announced at once and reaches the device record.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { host } from '@/platform/host';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { SessionStore } from '../globals/session_store';
import { ThemeProvider } from './theme_provider';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
});
afterAll(() => client.close());

// The stored names begin with a capital: the last row shows that a lower-case "dark" does not
// count as the dark theme.
test.each([
  ['Dark', false, true],
  ['Light', true, false],
  ['System', true, true],
  ['System', false, false],
  ['dark', false, false],
])('the choice %s on a phone that is dark: %s', (theme, phoneIsDark, isDark) => {
  const provider = new ThemeProvider();
  provider.followSystem(phoneIsDark);
  SessionStore.localData = { ...SessionStore.localData, theme };
  expect(provider.isDark).toBe(isDark);
});

test('a choice counts at once and is kept', async () => {
  const provider = new ThemeProvider();
  const changed = vi.fn();
  provider.subscribe(changed);
  provider.setTheme('dark');
  expect(changed).toHaveBeenCalledOnce();
  expect(provider.getThemeMode()).toBe('dark');
  // `setTheme` doesn't wait for the save, so the store is asked repeatedly until the text arrives.
  await expect.poll(() => host.preferences.get('local_data')).toContain('"theme":"Dark"');
});
