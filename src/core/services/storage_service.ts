import { LocalData } from '@/domain/models/local_data';
import { UserPermission } from '@/domain/models/user';
import { decodeObject, type JsonObject } from '@/domain/parse';
import { host } from '@/platform/host';
import { SessionStore } from '../globals/session_store';
import { LocalStorage } from '../storage/local_storage';
import { CredentialManager } from './credential_manager';
import { DeviceService } from './device/device_service';

const recordKey = 'local_data';

let loading: Promise<boolean> | undefined;
let savedSignature = '';
/** What the next start finds in place of the present account. */
let successor: Partial<LocalData> = {};

/** The device record on the disk. In memory it is `SessionStore.localData`. */
export const StorageService = {
  /** One loading for the whole process; one that fails leaves it to the next call. */
  ensureLocalDataLoaded(): Promise<boolean> {
    loading ??= this.loadLocalData().catch((error: unknown) => {
      loading = undefined;
      throw error;
    });
    return loading;
  },

  /**
   * True when the device has got a new guid. Fails when the store cannot be asked: what it holds is still there, and
   * must not be written over.
   */
  async loadLocalData(): Promise<boolean> {
    const [text, signature, channel] = await Promise.all([
      LocalStorage.get(recordKey),
      CredentialManager.readLoginSignature().catch(() => ''),
      installChannel(),
    ]);
    const stored = text ? decodeObject(text) : null;
    const record = stored ? readRecord(stored) : LocalData.empty;
    savedSignature = signature;
    successor = {};
    const isNew = record.user_guid === '';
    SessionStore.localData = {
      ...record,
      ...channel,
      qr_login_signature: savedSignature || record.qr_login_signature,
      user_guid: record.user_guid || (await lostGuid()) || (await DeviceService.generateCrcMd5()),
    };
    void this.saveLocalData().catch(() => {});
    return isNew;
  },

  /** The login signature goes to the secure store. */
  async saveLocalData(): Promise<void> {
    const signature = { ...SessionStore.localData, ...successor }.qr_login_signature;
    if (signature !== savedSignature) {
      await CredentialManager.saveLoginSignature(signature);
      savedSignature = signature;
    }
    // Read only now: a later change may have come meanwhile, and must not be written over.
    const record = { ...SessionStore.localData, ...successor };
    await LocalStorage.save(recordKey, JSON.stringify(LocalData.toJson(record)));
  },

  /**
   * Leaves the device to another account from the next start on. Until then everything here goes on in the name of the
   * present one.
   */
  async leaveTo(account: Partial<LocalData>): Promise<void> {
    successor = account;
    try {
      await this.saveLocalData();
    } catch (error) {
      successor = {};
      await this.saveLocalData().catch(() => {});
      throw error;
    }
  },

  /** Puts a copy of the record with these fields in its place, and saves it. An account that can't be saved is not entered. */
  async changeLocalData(change: Partial<LocalData>): Promise<void> {
    const { localData, userPermission } = SessionStore;
    const isOther = (change.user_guid ?? localData.user_guid) !== localData.user_guid;
    // What one account may do says nothing of the next one.
    if (isOther) SessionStore.userPermission = UserPermission.empty;
    SessionStore.localData = { ...localData, ...change };
    try {
      await this.saveLocalData();
    } catch (error) {
      if (isOther) {
        Object.assign(SessionStore, { localData, userPermission });
        // The store would write what it has in mind as soon as there is room.
        await this.saveLocalData().catch(() => {});
      }
      throw error;
    }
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

/** Whoever had signed in stays the same person when the record is lost. */
const lostGuid = (): Promise<string> => CredentialManager.readUserGuid().catch(() => '');

const normalised = (text: string) => text.trim() || '0';

async function installChannel(): Promise<{ tid: string; agent: string }> {
  try {
    const { tid, agent } = (await host.system.information()).installChannel;
    return { tid: normalised(tid), agent: normalised(agent) };
  } catch {
    return { tid: '0', agent: '0' };
  }
}
