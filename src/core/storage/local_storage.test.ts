/*
 * Covers the two ways of keeping a text: the plain store, which passes a failure on to its caller,
 * and the optional one, which turns it into null or false. The first half works on preferences in
 * a temporary file, the second on a host whose three store calls all reject.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, it } from 'vitest';
import type { Host } from '@/platform/contract/host';
import { installHost } from '@/platform/host';
import { createPreferences } from '@/platform/host/storage/preferences';
import { LocalKeyValueStorage, LocalStorage } from './local_storage';

const directory = mkdtempSync(join(tmpdir(), 'lumacast-'));
afterAll(() => rmSync(directory, { recursive: true }));

it('keeps texts, and an optional text is absent when the store fails', async () => {
  installHost({ preferences: createPreferences(join(directory, 'values.json')) } as Host);
  const optional = new LocalKeyValueStorage();
  await LocalStorage.save('search_history', '[]');
  // Both read the same key of the same store, so the optional storage finds what the plain one
  // saved.
  expect([await LocalStorage.get('search_history'), await optional.getString('search_history')]).toEqual(['[]', '[]']);
  await LocalStorage.remove('search_history');
  expect(await LocalStorage.get('search_history')).toBeNull();

  const broken = () => Promise.reject(new Error('no store'));
  installHost({ preferences: { get: broken, set: broken, remove: broken } } as unknown as Host);
  await expect(LocalStorage.get('a')).rejects.toThrow('no store');
  expect([await optional.getString('a'), await optional.setString('a', 'b'), await optional.remove('a')]).toEqual([
    null,
    false,
    false,
  ]);
});
