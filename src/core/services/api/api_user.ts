/*
 * Signs people in, reads and changes their account, and lists followers and withdrawals. `login`
 * and `getInfo` both answer with an `Account`, the user together with the token. Requests go
 * through `api_request`; a new avatar is first checked and read as a file of the phone, and then
 * sent as base64 text among the parameters.
 */
import type { CashOrder } from '@/domain/models/order';
import type { AuditRecord, User, UserPermission } from '@/domain/models/user';
import type { MissionName } from '@/platform/contract/missions';
import { host } from '@/platform/host';
import { SessionStore } from '../../globals/session_store';
import type { DeviceOptions } from '../../network/request_protocol';
import { toBase64 } from '../../utils/base64';
import { later, laterOrTime, msText, postFile, read, write } from './api_request';

/** Who has signed in. */
export type Account = { user: User; token: string };
type PayType = 'bank' | 'nxpay';

export const UserAPI = {
  // Only `newlogin` becomes a parameter, and only when true. The rest of the argument is passed on
  // as request options and does not appear among the parameters.
  getInfo: ({ newlogin = false, ...device }: DeviceOptions & { newlogin?: boolean } = {}) =>
    read<Account>('/user/user_info', { newlogin: newlogin || undefined }, device),
  getPermission: () => read<UserPermission>('/user/permission'),
  getExtInfo: (user_id: number) => read<{ user: User }>('/user/user_ext_info', { user_id }),
  getFollow: (order: 'update' | 'follow', lastId: number, user_id?: number) =>
    read<{ follow: User[]; last_id: number }>('/user/follow', { order, last_id: later(lastId), user_id }),
  getAuditList: () => read<{ records: AuditRecord[] }>('/user/audit_list', { t: msText() }),
  getWithdrawalList: (lastId: number, pay_type: PayType) =>
    read<{ orders: CashOrder[]; last_id: number }>('/user/withdrawal_list', { ...laterOrTime(lastId), pay_type }),
  identityCard: () => read<{ qr_login_signature: string }>('/user/identity_card'),
  // The first page differs by whose fans are asked for: cursor 0 without a person sends the time,
  // cursor 0 for person 7 sends `user_id` 7 alone. Later pages carry `last_id` in both cases.
  getFans: (lastId: number, user_id?: number) =>
    read<{ fans: User[]; last_id: number }>(
      '/user/fans',
      user_id === undefined ? laterOrTime(lastId) : { last_id: later(lastId), user_id },
    ),
  // Four texts in a row, passwords first, while the request starts with the phone. The compiler
  // would not notice two swapped arguments.
  resetPassword: (password: string, password2: string, phone: string, verify_code: string) =>
    write('/user/modify_password', { phone, verify_code, password, password2 }),
  getVerifyCode: (phone: string) => write('/user/verify_code', { phone }),
  // `newlogin` is fixed to true here, and `tid` is read from the session at the moment of the
  // call. `signsIn` is an option of the request and not one of its parameters.
  login: (phone: string, password: string, verify_code: string) =>
    write<Account>(
      '/user/login',
      { phone, password, verify_code, tid: SessionStore.localData.tid, newlogin: true },
      { signsIn: true },
    ),
  /** Takes a picture of the phone. */
  updateAvatar: (path: string) =>
    postFile<User>(path, async () =>
      write('/user/update_avatar', { avatar_base64: toBase64(await host.files.read(path)) }),
    ),
  bindingPhone: (phone: string, verify_code: string) => write('/user/binding_phone', { phone, verify_code }),
  withdrawal: (money: number, pay_type: PayType, mission?: MissionName) =>
    write('/user/withdrawal2', { money, pay_type }, { mission }),
  setPayment: (payment: string) => write('/user/set_payment', { payment }),
  modify: (username: string) => write<User>('/user/user_modify', { username }),
};
