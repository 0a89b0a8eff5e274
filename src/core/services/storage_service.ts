import { LocalData } from '@/domain/models/local_data';
import { decodeObject, isObject, type JsonObject } from '@/domain/parse';
import { host } from '@/platform/host';
import { DownloadStore } from '../globals/download_store';
import { SessionStore } from '../globals/session_store';
import { LocalStorage } from '../storage/local_storage';
import { CredentialManager } from './credential_manager';
import { DeviceService } from './device_service';

const recordKey = 'local_data';
const downloadsKey = 'video_download_task';

let loading: Promise<boolean> | undefined;
let savedSignature = '';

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
    const text = await LocalStorage.get(recordKey);
    const stored = text ? decodeObject(text) : null;
    const record = stored ? readRecord(stored) : LocalData.empty;
    savedSignature = await CredentialManager.readLoginSignature().catch(() => '');
    const isNew = record.user_guid === '';
    SessionStore.localData = {
      ...record,
      ...(await installChannel()),
      qr_login_signature: savedSignature || record.qr_login_signature,
      user_guid: record.user_guid || (await lostGuid()) || (await DeviceService.generateCrcMd5()),
    };
    void this.saveLocalData().catch(() => {});
    return isNew;
  },

  /** The login signature goes to the secure store. */
  async saveLocalData(): Promise<void> {
    const signature = SessionStore.localData.qr_login_signature;
    if (signature !== savedSignature) {
      await CredentialManager.saveLoginSignature(signature);
      savedSignature = signature;
    }
    // Read only now: a later change may have come meanwhile, and must not be written over.
    await LocalStorage.save(recordKey, JSON.stringify(LocalData.toJson(SessionStore.localData)));
  },

  /** A damaged list is set aside and counts as empty: it must not keep the client from starting. */
  async loadVideoDownloadTasks(): Promise<void> {
    DownloadStore.videoDownloadTaskList = [];
    const text = await LocalStorage.get(downloadsKey);
    if (!text) return;
    try {
      const tasks: unknown = JSON.parse(text);
      if (!Array.isArray(tasks)) throw new TypeError('The downloads are no list');
      DownloadStore.videoDownloadTaskList = tasks.filter(isObject).map(paused);
    } catch {
      await LocalStorage.save(`${downloadsKey}_damaged`, text);
      await LocalStorage.remove(downloadsKey);
    }
  },

  async saveVideoDownloadTasks(): Promise<void> {
    await LocalStorage.save(downloadsKey, JSON.stringify(DownloadStore.videoDownloadTaskList));
  },

  /** Puts a copy of the record with these fields in its place, and saves it. */
  async changeLocalData(change: Partial<LocalData>): Promise<void> {
    SessionStore.localData = { ...SessionStore.localData, ...change };
    await this.saveLocalData();
  },
};

/** What waited or ran when the client ended. */
const paused = (task: JsonObject): JsonObject =>
  task.state_code === 0 || task.state_code === 1 ? { ...task, state_code: -1 } : task;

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
