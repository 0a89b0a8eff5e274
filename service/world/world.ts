import { randomUUID } from 'node:crypto';
import { type Device, Refusal } from '../call';
import type { ServiceSettings } from '../settings';
import { Account } from './account';

/** Everything that the service remembers. A reset makes a new one from the same seeds. */
export class World {
  readonly accounts = new Map<string, Account>();
  readonly startedAt = Date.now();
  private lastId = 500_000;

  constructor(readonly settings: ServiceSettings) {}

  readonly nextId = (): number => ++this.lastId;

  /** The account behind a device's guid; a device that nobody knows gets a new one. */
  accountOf(device: Device): Account {
    if (device.user_guid.length < 8) throw new Refusal(-1, '设备信息缺失');
    let account = this.accounts.get(device.user_guid);
    if (!account) {
      account = this.createAccount(device.user_guid);
      account.device_id = device.device_id;
    }
    if (account.banned) throw new Refusal(-7, '账号因违规已被封禁');
    if (account.device_id !== device.device_id) throw new Refusal(-6, '账号已在其他设备登录');
    account.lastSeen = Date.now();
    return account;
  }

  createAccount(guid: string = randomUUID().replaceAll('-', '')): Account {
    const account = new Account(this.nextId(), guid, Date.now(), this.nextId);
    account.token = randomUUID().replaceAll('-', '');
    this.accounts.set(guid, account);
    return account;
  }
}
