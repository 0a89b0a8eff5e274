/*
 * Checks encrypted API calls and the shared HTTP client from the caller's side, against a service
 * that runs for the whole suite. Most tests set a rule for how a path answers, make the call, then
 * compare the answer and often the number of requests that arrived. Rules, recorded requests,
 * collected errors and time limits are shared by the tests, so the hooks reset them around each
 * one.
 */
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { AESUtils } from '@/core/foundation/aes_utils';
import { ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { LocalData } from '@/domain/models/local_data';
import type { Rule } from '../../../service/wire/control';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import type { AppError } from '../errors/app_error';
import { ErrorHandlerService } from '../errors/error_handler_service';
import { httpClientGlobal } from './http_client';
import { NetHelper } from './net_helper';
import { timeoutPolicies } from './timeout_profile';

let client: InProcess;
/**
 * The listener keeps hold of this array, so it is emptied through its length and not replaced.
 */
const errors: AppError[] = [];
/**
 * A copy, taken before a test shortens a limit; afterEach writes it back into the same policy
 * object, which http_post reads at each call.
 */
const limits = { ...timeoutPolicies.core.timeouts };
beforeAll(async () => {
  client = await startInProcess();
  ErrorHandlerService.instance.addListener((error) => errors.push(error));
});
afterAll(() => client.close());
beforeEach(async () => {
  errors.length = 0;
  await client.door.clearRequests();
});
afterEach(async () => {
  Object.assign(timeoutPolicies.core.timeouts, limits);
  await client.door.clearRules();
});

const list = (params: object = { category: -1 }) => NetHelper.httpPost({ ...params }, '/video/list');
const arrived = async (path = '/video/list') => (await client.door.requests(path)).length;

it('has the agreed cipher texts', async () => {
  expect(await AESUtils.encryptData({ category: -1 }, '0123456789ab4def')).toBe('eR9emoui8K2W+kbURPrWug==');
  const answer = '5x5GIw4AFJaliGXyRONqT11/1bXStf6QSi1h20j7Ft11ekBp4YZftU3TqrO06sey';
  expect(await AESUtils.decryptData(answer, 'abcde')).toEqual({ code: 1, data: { list: [] }, error: '' });
  // The short key and this long one must open the same text: a key is filled with zeros to 16
  // characters, and what follows the sixteenth is ignored.
  expect(await AESUtils.decryptData(answer, 'abcde00000000000, cut here')).toMatchObject({ code: 1 });
});

it('keeps to the time limits that were agreed', () => {
  expect(limits).toEqual({ connect: 5_000, send: 8_000, receive: 10_000, total: 15_000 });
});

describe('every exchange ends in an answer', () => {
  // What the error envelopes have in common. Rows spread it first, so those whose failure may be
  // tried again can override can_retry.
  const failed = {
    code: -66,
    can_retry: false,
    url: '/video/list',
    request_id: expect.stringMatching(/^[0-9a-f]{16}$/),
  };
  // Far longer than the 100 ms to which two rows cut a limit, yet within the usual 10 000 ms for
  // receiving. Both rows report a timeout, but only the one from the transport allows a retry: the
  // total limit is raised by http_post itself, whose error is no RequestFailure.
  const hanging = { delay: 3_000 };

  // Each row holds a name, the rule for the service, the expected part of the answer and, where
  // needed, a step that shortens a limit first.
  it.each<[string, Omit<Rule, 'path'>, object, (() => void)?]>([
    ['a success', {}, { code: 1, data: { list: expect.any(Array) } }],
    ['another success', { code: 200 }, { code: 200 }],
    ['a refusal', { code: 201, error: '余额不足' }, { code: 201, error: '余额不足' }],
    ['a refusal without words', { code: 201, error: { reason: 5 } }, { code: 201, error: '' }],
    ['no Response-Id', { withoutResponseId: true }, { ...failed, error_type: 'server', error: '服务器响应头部缺失' }],
    ['damaged cipher text', { damaged: true }, { ...failed, error_type: 'parse', error: '数据解析失败' }],
    [
      'status 500',
      { status: 500 },
      { ...failed, error_type: 'server', error: '服务器繁忙，请稍后重试', can_retry: true },
    ],
    ['status 404', { status: 404 }, { ...failed, error_type: 'business', error: '操作失败，请稍后重试' }],
    ['status 401', { status: 401 }, { ...failed, error_type: 'auth', error: '登录已过期，请重新登录' }],
    [
      'a broken connection',
      { cut: true },
      { ...failed, error_type: 'network', error: '网络连接失败，请检查网络设置', can_retry: true },
    ],
    [
      'silence',
      hanging,
      { ...failed, error_type: 'timeout', error: '请求超时，请检查网络连接', can_retry: true },
      () => Object.assign(timeoutPolicies.core.timeouts, { receive: 100 }),
    ],
    [
      'more time than there is in all',
      hanging,
      { ...failed, error_type: 'timeout', error: '请求超时，请检查网络连接' },
      () => Object.assign(timeoutPolicies.core.timeouts, { total: 100 }),
    ],
  ])('%s', async (_, rule, answer, prepare) => {
    prepare?.();
    await client.door.rule({ path: '/video/list', ...rule });
    expect(await list()).toMatchObject(answer);
    // No layer sends an API call twice: it might pay.
    expect(await arrived()).toBe(1);
  });

  it('no server at all', async () => {
    // The next post sees that the address differs from the shared client's and builds a new
    // client, so the test needs no call for that. Setting it back works the same way for the tests
    // that follow.
    ServerConfig.baseUrl = 'http://127.0.0.1:9';
    expect(await list()).toMatchObject({ ...failed, error_type: 'network', can_retry: true });
    ServerConfig.baseUrl = client.service;
  });

  it('tells the listeners about refusals and not about successes', async () => {
    await list();
    expect(errors).toEqual([]);
    await client.door.rule({ path: '/video/list', code: 201 });
    await list();
    expect(errors).toMatchObject([{ type: 'business', code: 201, userMessage: '余额不足' }]);
  });
});

it('reads an answer too large for the page thread', async () => {
  // Each character takes three bytes in UTF-8, so the text alone is 120 000 bytes before
  // encryption.
  const text = '云'.repeat(40_000);
  await client.door.rule({ path: '/video/list', data: { text } });
  expect(await list()).toEqual({ code: 1, data: { text }, error: '' });
});

describe('the same question at the same time', () => {
  // The delay keeps the first request under way while the others are asked; only a pending
  // question is shared.
  beforeEach(() => client.door.rule({ path: '/*', delay: 50 }));

  it('reaches the service once', async () => {
    // The keys stand in different order on purpose: the parameters are sorted before they are
    // compared, so both calls count as one question.
    const [first, second] = await Promise.all([list({ category: 1, long: true }), list({ long: true, category: 1 })]);
    expect(second).toEqual(first);
    // The one who waited gets an envelope of its own, but a shallow copy: the data inside is still
    // the same object for both.
    expect(second).not.toBe(first);
    expect(await arrived()).toBe(1);
    // The first exchange is over and its entry removed, so the same question goes out again.
    await list({ category: 1, long: true });
    expect(await arrived()).toBe(2);
  });

  it('is asked for each account, signature and path of its own', async () => {
    const mine = list();
    // The first question is already on its way for the old account; the same list for the new
    // account must not wait for it.
    SessionStore.localData = LocalData.of({ user_guid: 'b'.repeat(32) });
    const signed = () => NetHelper.httpPost({ category: -1 }, '/video/list', { qrLoginSignature: 'card' });
    await Promise.all([mine, list(), list({ category: 2 }), signed(), signed()]);
    // One for the old account, one for the new, one for category 2, and two signed ones, since a
    // call with a signature is not shared even with its twin.
    expect(await arrived()).toBe(5);
    // This path is not among the shared lists, so equal questions both go out.
    await Promise.all([1, 2].map(() => NetHelper.httpPost({}, '/order/list')));
    expect(await arrived('/order/list')).toBe(2);
  });
});

it('says who is asking, but never signs a login with the stored card', async () => {
  // The blanks around the stored card must be gone when it arrives.
  SessionStore.localData = LocalData.of({ user_guid: 'a'.repeat(32), tid: '7', qr_login_signature: ' card ' });
  await list();
  await NetHelper.httpPost({}, '/user/login', { qrLoginSignature: 'given' });
  const [asked, login] = await client.door.requests();
  expect(asked).toMatchObject({
    device: { user_guid: 'a'.repeat(32), device_id: 'd'.repeat(32), tid: '7', qr_login_signature: 'card' },
    headers: { 'request-key': 'd'.repeat(16), host: 'api.lumacast.test' },
  });
  // Neither the stored card nor the given signature may appear in the device data of a login.
  expect(login).toMatchObject({ device: { qr_login_signature: '' } });
});

it('sends a failed health check once more', async () => {
  // The rule is used up by one request, so the retry, a second later, meets the normal answer.
  await client.door.rule({ path: '/status', status: 503, times: 1 });
  expect(await httpClientGlobal.request({ url: '/status' })).toMatchObject({ status: 200 });
  await client.door.rule({ path: '/status', status: 404 });
  await expect(httpClientGlobal.request({ url: '/status' })).rejects.toMatchObject({ status: 404 });
  // Two for the 503 and its retry, one for the 404, which is not tried again because only statuses
  // from 500 up are.
  expect(await arrived('/status')).toBe(3);
});
