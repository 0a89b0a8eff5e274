import { host } from '@/platform/host';
import { appLog } from '../utils/log_service';

/** The encrypted store of the device. Its key never leaves the host. */
export class SecureStorageService {
  static readonly instance = new SecureStorageService();
  private initialized = false;

  /** A failure leaves it to the next call. */
  async init(): Promise<void> {
    if (this.initialized) return;
    await host.secureStore.keys();
    this.initialized = true;
    appLog('[SecureStorage] 初始化完成');
  }
}

export class SecureKeyValueStorage {
  getString = (key: string): Promise<string | null> => host.secureStore.read(key);
  setString = (key: string, text: string): Promise<void> => host.secureStore.write(key, text);
  remove = (key: string): Promise<void> => host.secureStore.remove(key);
}
