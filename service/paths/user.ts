/*
 * Covers signing in, phone and password, profile changes, and the lists of people around an
 * account. An account has one current device, and signing in moves it to the calling one. New
 * names and avatars do not take effect here: they wait as reviews with status 0, which the owner's
 * record shows. Withdrawal handlers are merged into the same table.
 */
import type { Call, Handlers } from '../call';
import { Code } from '../codes';
import { Refusal } from '../refusal';
import { pageBelow } from '../world/paging';
import type { Account } from '../world/people/account';
import { rebateOf } from '../world/people/referrals';
import { ownRecord, personRecord } from './records';
import { withdrawals } from './withdrawals';

const PAGE = 20;

/** Signs a device in: from now on the account's other devices are refused. */
function signIn({ device, world, now }: Call, account: Account) {
  // Both password and code logins, and the identity card, end here, so a banned account is stopped
  // on each of them.
  if (account.banned) throw new Refusal(Code.banned, '账号因违规已被封禁');
  account.device_id = device.device_id;
  return { user: ownRecord(world, account, now), token: account.token };
}

function login(call: Call) {
  const { params, world, device } = call;
  const phone = params.text('phone');
  const password = params.text('password');
  let account = world.accountOfPhone(phone);
  if (password !== '') {
    // An unknown number and a wrong password get the same refusal.
    if (!account?.hasPassword(password)) throw new Refusal(Code.wrongLogin, '手机号或密码错误');
  } else {
    world.codes.use(phone, params.text('verify_code'));
    // A new number goes with what this device already has, so that nothing bought before is lost.
    const own = world.accounts.get(device.user_guid);
    // An account that already has this number wins. Otherwise the device's own account is taken,
    // provided it has no phone and is still signed in on this device; failing that, a new one is
    // created.
    account ??= own && own.phone === '' && own.device_id === device.device_id ? own : world.createAccount();
    account.phone = phone;
  }
  return signIn(call, account);
}

function userInfo(call: Call) {
  const { params, world, device, now } = call;
  const known = world.accounts.get(device.user_guid);
  // A device without a known account is not elsewhere and takes the ordinary path below.
  const isElsewhere = known !== undefined && known.device_id !== device.device_id;
  if (params.flag('newlogin') && isElsewhere) {
    // The card must be accepted for this very device before the account moves to it.
    if (!known.acceptsCard(device.qr_login_signature, device.device_id)) {
      throw new Refusal(Code.elsewhere, '身份卡二维码已失效，请重新扫码');
    }
    return signIn(call, known);
  }
  const { account } = call;
  return { user: ownRecord(world, account, now), token: account.token };
}

function bindPhone({ account, params, world }: Call) {
  const phone = params.text('phone');
  world.codes.use(phone, params.text('verify_code'));
  if (account.phone !== '') throw new Refusal(Code.failed, '当前账号已绑定手机号');
  // With the check above, this keeps one number to one account, and an account that has a number
  // cannot swap it here.
  if (world.accountOfPhone(phone)) throw new Refusal(Code.phoneTaken, '该手机号已绑定其他账号');
  account.phone = phone;
  return {};
}

function resetPassword({ params, world }: Call) {
  const phone = params.text('phone');
  const password = params.text('password');
  // Comparing the passwords first means that a typing slip does not use up the code.
  if (password !== params.text('password2')) throw new Refusal(Code.passwordsDiffer, '两次输入的密码不一致');
  world.codes.use(phone, params.text('verify_code'));
  const account = world.accountOfPhone(phone);
  if (!account) throw new Refusal(Code.wrongLogin, '该手机号尚未注册');
  account.password = password;
  return {};
}

function rename({ account, params, world, now }: Call) {
  // Both conditions count: a level 4 whose membership has run out is refused too.
  if (!account.isVip(now) || account.vip_level < 4) throw new Refusal(Code.vipOnly, '需要有效的4级会员才能修改用户名');
  const value = params.text('username').trim();
  // Spreading counts code points, so an emoji of two UTF-16 units counts as one. Outer spaces are
  // already gone and do not count.
  if (value === '' || [...value].length > 16) throw new Refusal(Code.failed, '用户名长度须为1到16个字');
  if (/[<>\p{Cc}]/u.test(value)) throw new Refusal(Code.failed, '用户名含有不支持的字符');
  // The present username stays in force; the new one only waits for its review.
  account.reviews.username = { value, status: 0 };
  world.reviewSoon(account);
  return { user: ownRecord(world, account, now) };
}

async function changeAvatar({ account, params, world, now }: Call) {
  if (!account.isVip(now) || account.vip_level < 4) throw new Refusal(Code.vipOnly, '需要有效的4级会员才能上传头像');
  // Decoding does not throw on malformed base64, so bad text reaches `keepPicture` as wrong or
  // empty bytes.
  const bytes = Buffer.from(params.text('avatar_base64'), 'base64');
  const { path } = await world.files.keepPicture(bytes);
  // The picture is stored first, so the review never names a path that was not kept.
  account.reviews.avatar = { value: path, status: 0 };
  world.reviewSoon(account);
  return { user: ownRecord(world, account, now) };
}

/**
 * Lists the follows or fans of the given person, or of the caller when no `user_id` is sent. The
 * records are still built for the caller, so `is_follow` tells whether the caller follows each
 * person. `last_id` is the order of a mark, not a person's id.
 */
function people({ account, world, params }: Call, kind: 'follows' | 'fans') {
  const whose = params.has('user_id') ? world.person(params.int('user_id')) : account;
  const marks = pageBelow(whose[kind].newestFirst(), params.int('last_id'), PAGE, (each) => each.order);
  return {
    rows: marks.rows.map((each) => personRecord(world, world.person(each.key), account)),
    last_id: marks.last_id,
  };
}

/**
 * The audit list is mapped to copies without `locked` before it is reversed, so the ledger keeps
 * its own order.
 */
export const user: Handlers = {
  '/user/user_info': userInfo,
  '/user/login': login,
  '/user/verify_code': ({ params, texts, world }) => {
    // What `send` returns goes into the call's `texts`; the answer itself stays empty.
    texts.push(...world.codes.send(params.text('phone')));
    return {};
  },
  '/user/binding_phone': bindPhone,
  '/user/modify_password': resetPassword,
  '/user/identity_card': ({ account }) => ({ qr_login_signature: account.issueCard() }),
  '/user/permission': ({ account, world, now }) => ({
    ...world.rights.left(account, now),
    // Plays alone earn nothing here.
    play_incentive: 0,
    free_to_paid: 0,
    share_ratio: 70,
    vip_level: account.vip_level,
    agent_ratio: rebateOf(account),
    agent_user_count: world.referrals.of(account).length,
    is_agent: world.referrals.of(account).length > 0,
  }),
  '/user/user_ext_info': ({ account, params, world }) => ({
    user: personRecord(world, world.person(params.int('user_id')), account),
  }),
  '/user/follow': (call) => {
    const { rows, last_id } = people(call, 'follows');
    return { follow: rows, last_id };
  },
  '/user/fans': (call) => {
    const { rows, last_id } = people(call, 'fans');
    return { fans: rows, last_id };
  },
  '/user/user_modify': rename,
  '/user/update_avatar': changeAvatar,
  '/user/set_payment': ({ account, params }) => {
    const payment = params.text('payment');
    const parts = payment.split('|');
    if (parts.length !== 4 || parts.some((each) => each.trim() === ''))
      throw new Refusal(Code.failed, '请填写完整的提现账号');
    // The first of the four parts must be 12 to 19 digits with nothing around them:
    // "123456789012|a|b|c" passes, while a space before the digits is refused.
    if (!/^\d{12,19}$/.test(parts[0]!)) throw new Refusal(Code.failed, '银行卡号格式不正确');
    account.payment = payment;
    return {};
  },
  ...withdrawals,
  '/user/audit_list': ({ account }) => ({
    records: account.ledger.audits.map(({ locked: _, ...record }) => record).reverse(),
  }),
};
