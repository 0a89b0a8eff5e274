import { isRecord } from './wire/body';
import type { Account } from './world/people/account';
import type { Device } from './world/people/device';
import type { World } from './world/world';

/** Parameters come from outside: each is read by the kind that the handler needs. */
export class Params {
  constructor(readonly all: Record<string, unknown>) {}

  has(key: string): boolean {
    return this.all[key] !== undefined && this.all[key] !== null;
  }

  int(key: string, missing = 0): number {
    const value = this.all[key];
    const number = typeof value === 'string' && /^-?\d{1,15}$/.test(value) ? Number(value) : value;
    return Number.isSafeInteger(number) ? (number as number) : missing;
  }

  real(key: string, missing = 0): number {
    const value = this.all[key];
    return typeof value === 'number' && Number.isFinite(value) ? value : missing;
  }

  text(key: string): string {
    const value = this.all[key];
    return typeof value === 'string' ? value.trim() : '';
  }

  flag(key: string): boolean {
    return this.all[key] === true;
  }

  list(key: string): unknown[] {
    const value = this.all[key];
    return Array.isArray(value) ? value : [];
  }

  texts(key: string): string[] {
    return this.list(key).filter((each): each is string => typeof each === 'string');
  }

  ints(key: string): number[] {
    return this.list(key)
      .map((each) => (typeof each === 'string' ? Number(each) : each))
      .filter((each): each is number => Number.isSafeInteger(each));
  }
}

export interface Call {
  readonly path: string;
  readonly params: Params;
  readonly device: Device;
  readonly world: World;
  /** Where this service can be reached, without a slash at the end. */
  readonly address: string;
  readonly now: number;
  /** Text messages for the phone that asks. On one computer they travel with the answer. */
  readonly texts: string[];
  /** Who asks. Refuses a banned account and one that is signed in elsewhere by now. */
  readonly account: Account;
}

/** The whole answer, or just its `data`. A frozen one never changes, so its cipher text is kept. */
export type Answer = object;
export type Handler = (call: Call) => Answer | Promise<Answer>;
export type Handlers = Record<string, Handler>;

export const envelope = (data: unknown, more: object = {}) => ({ code: 1, data, error: '', ...more });

/** Marks a whole envelope that has keys beside `data`. */
export class Whole {
  constructor(readonly body: Record<string, unknown>) {}
}

export const readDevice = (value: unknown): Device => {
  const from = new Params(isRecord(value) ? value : {});
  return {
    user_guid: from.text('user_guid').slice(0, 100),
    device_id: from.text('device_id').slice(0, 100),
    tid: from.text('tid').slice(0, 100),
    agent: from.text('agent').slice(0, 100),
    qr_login_signature: from.text('qr_login_signature').slice(0, 500),
  };
};
