import { host } from '@/platform/host';

/** Texts kept on the device. */
export const LocalStorage = {
  /** Resolves once the store answers. */
  async init(): Promise<void> {
    await host.preferences.get('');
  },

  /** Resolves when the text is on the disk. */
  async save(key: string, text: string): Promise<boolean> {
    await host.preferences.set(key, text);
    return true;
  },

  async get(key: string): Promise<string | null> {
    const value = await host.preferences.get(key);
    return typeof value === 'string' ? value : null;
  },

  remove: (key: string): Promise<void> => host.preferences.remove(key),
};

/** The same for data that the client can do without: a store that fails is an empty one. */
export class LocalKeyValueStorage {
  getString(key: string): Promise<string | null> {
    return LocalStorage.get(key).catch(() => null);
  }

  setString(key: string, text: string): Promise<boolean> {
    return LocalStorage.save(key, text).catch(() => false);
  }

  remove(key: string): Promise<boolean> {
    return LocalStorage.remove(key).then(
      () => true,
      () => false,
    );
  }
}
