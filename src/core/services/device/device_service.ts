import { host } from '@/platform/host';
import { LocalStorage } from '../../storage/local_storage';
import { toBase64 } from '../../utils/base64';
import { FormatUtils } from '../../utils/format_utils';
import { Guid } from '../../utils/guid';

const storedIdKey = 'device_unique_id';

/** A device that tells nothing about itself keeps the first identifier that was made for it. */
async function storedId(): Promise<string> {
  const stored = await LocalStorage.get(storedIdKey);
  if (stored) return stored;
  const made = Guid.newGuid().toString().replaceAll('-', '');
  await LocalStorage.save(storedIdKey, made);
  return made;
}

/** Who this installation is. Its identifiers are never logged. */
export const DeviceService = {
  /** The platform's identifier of this device, or a lasting one in its place, in Base64. */
  async getEncodedIdentifier(): Promise<string> {
    const identifier = (await host.system.information()).identifier || (await storedId());
    return toBase64(new TextEncoder().encode(identifier));
  },

  async getStandardDeviceId(): Promise<string> {
    const { buildId } = await host.system.information();
    return `${await this.getEncodedIdentifier()}_${buildId}_0`;
  },

  getUniqueId(): Promise<string> {
    return this.getStandardDeviceId().catch(storedId);
  },

  /** The guid that the device record keeps: 20 hexadecimal digits and 12 that prove them. */
  async generateCrcMd5(source?: string): Promise<string> {
    const head = FormatUtils.generateMD5(source ?? (await this.getUniqueId())).slice(0, 20);
    return head + FormatUtils.generateMD5(head).slice(0, 12);
  },

  getAppVersion: async (): Promise<string> => (await host.system.information()).version,
};
