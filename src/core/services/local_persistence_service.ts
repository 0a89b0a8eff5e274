import { LocalStorage } from '../storage/local_storage';

/** What the client keeps for a while and can do without. */
export class LocalPersistenceService {
  static readonly instance = new LocalPersistenceService();

  async init(): Promise<void> {
    await LocalStorage.init();
  }
}
