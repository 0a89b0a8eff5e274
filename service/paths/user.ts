import type { Handlers } from '../call';
import type { Account } from '../world/account';

export const ownRecord = (account: Account, now: number) => ({
  id: account.id,
  guid: account.guid,
  phone: account.phone,
  username: account.username,
  avatar: '',
  vip_time: account.vip_time,
  vip_level: account.vip_level,
  balance: account.ledger.balance,
  withdrawable_balance: account.ledger.withdrawable,
  locked_balance: account.ledger.locked,
  last_update_time: Math.floor(now / 1000),
  register_time: account.register_time,
  payment: account.payment,
  first_pay: account.first_pay,
  ext_info: {
    long_video_count: 0,
    short_video_count: 0,
    like_count: 0,
    follow: account.follows.size,
    fans: 0,
    is_follow: 0,
  },
});

export const user: Handlers = {
  '/user/user_info': ({ account, now }) => ({ user: ownRecord(account, now), token: account.token }),
};
