import { LocalData } from '@/domain/models/local_data';
import { decodeObject, type JsonObject } from '@/domain/parse';
import { host } from '@/platform/host';
import { SessionStore } from '../globals/session_store';
import { LocalStorage } from '../storage/local_storage';
import { CredentialManager } from './credential_manager';
import { DeviceService } from './device_service';

const recordKey = 'local_data';

let loading: Promise<boolean> | undefined;

/** The device record on the disk. In memory it is `SessionStore.localData`. */
export const StorageService = {
  /** One loading for the whole process; never fails. */
  ensureLocalDataLoaded(): Promise<boolean> {
    loading ??= this.loadLocalData();
    return loading;
  },

  /** True when the device has got a new guid. */
  async loadLocalData(): Promise<boolean> {
    const text = await LocalStorage.get(recordKey).catch(() => null);
    const stored = text ? decodeObject(text) : null;
    const record = stored ? readRecord(stored) : LocalData.empty;
    const signature =
      (await CredentialManager.readLoginSignature().catch(() => null)) ?? (record.qr_login_signature || '');
    const isNew = record.user_guid === '';
    SessionStore.localData = {
      ...record,
      ...(await installChannel()),
      qr_login_signature: signature,
      user_guid: record.user_guid || (await DeviceService.generateCrcMd5()),
    };
    await this.saveLocalData().catch(() => {});
    return isNew;
  },

  /** The login signature goes to the secure store. */
  async saveLocalData(): Promise<void> {
    const record = SessionStore.localData;
    await CredentialManager.saveLoginSignature(record.qr_login_signature);
    await LocalStorage.save(recordKey, JSON.stringify(LocalData.toJson(record)));
  },

  /** Puts a copy of the record with these fields in its place, and saves it. */
  async changeLocalData(change: Partial<LocalData>): Promise<void> {
    SessionStore.localData = { ...SessionStore.localData, ...change };
    await this.saveLocalData();
  },
};

/** A field of the wrong type takes its default; the others, the guid above all, are kept. */
function readRecord(stored: JsonObject): LocalData {
  const reads = ([key, value]: [string, unknown]) => {
    try {
      return LocalData.fromJson({ [key]: value }) !== undefined;
    } catch {
      return false;
    }
  };
  return LocalData.fromJson(Object.fromEntries(Object.entries(stored).filter(reads)));
}

const normalised = (text: string) => text.trim() || '0';

async function installChannel(): Promise<{ tid: string; agent: string }> {
  try {
    const { tid, agent } = (await host.system.information()).installChannel;
    return { tid: normalised(tid), agent: normalised(agent) };
  } catch {
    return { tid: '0', agent: '0' };
  }
}
