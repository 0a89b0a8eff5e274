import { AESUtils } from '@/core/foundation/aes_utils';
import { ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { newRequestId } from '@/core/utils/guid';
import { appLog } from '@/core/utils/log_service';
import { nextTurn } from '@/core/utils/wait';
import type { ApiAnswer } from '@/domain/api_answer';
import { isObject, type JsonObject } from '@/domain/parse';
import type { HttpReply } from '@/platform/contract/http';
import { ErrorHandlerService } from '../errors/error_handler_service';
import { expectWrite, tellWrite } from '../services/api/writes';
import { NetworkQualityService } from '../services/device/network_quality_service';
import { ensureHttpClientBaseUrl, httpClientGlobal } from './http_client';
import { RequestFailure } from './http_types';
import {
  createDevicePayload,
  createEncryptedHeaders,
  createErrorResponse,
  decodeEncryptedResponseAsync,
  type PostOptions,
  readResponseId,
  tellSignOut,
} from './request_protocol';
import { timeoutPolicies } from './timeout_profile';

/** Lists that several views ask for at the same time. */
const sharedPaths = new Set([
  '/config',
  '/category/list',
  '/video/list',
  '/video/follow',
  '/video/top_24h',
  '/video/top',
  '/video/top_like',
  '/follow/top',
  '/community/list_hot',
  '/announcement/list',
]);

const pendingHttpPosts = new Map<string, Promise<ApiAnswer>>();

/**
 * Posts encrypted parameters and gives the decrypted answer, or an error envelope with the code `noAnswer`. Never throws.
 * The same question to one of the shared lists, asked again while the first is under way, waits for its answer.
 */
export async function httpPost(params: JsonObject, path: string, options: PostOptions = {}): Promise<ApiAnswer> {
  const asked = share(params, path, options);
  expectWrite(path, asked);
  const answer = await asked;
  // To read an answer and to draw what it brings is too much for one turn of a slow phone.
  await nextTurn();
  return answer;
}

async function share(params: JsonObject, path: string, options: PostOptions): Promise<ApiAnswer> {
  const wanted = normalizeRequestPath(path);
  if (options.userGuid || options.qrLoginSignature?.trim() || !sharedPaths.has(wanted))
    return exchange(params, path, options);

  // The device is part of the question: after a change of account nobody gets the other's list.
  const device = createDevicePayload();
  const key = [ServerConfig.baseUrl, wanted, JSON.stringify([path, device]), canonicalText(params)].join('|');
  const pending = pendingHttpPosts.get(key);
  if (pending) {
    appLog(`[NetworkDedup] 命中 pending request: ${path}`);
    return { ...(await pending) };
  }
  const running = exchange(params, path, options).finally(() => pendingHttpPosts.delete(key));
  pendingHttpPosts.set(key, running);
  return running;
}

function normalizeRequestPath(path: string): string {
  if (!/^[a-z][a-z\d+.-]*:/i.test(path) || !URL.canParse(path)) return path;
  const { pathname, search } = new URL(path);
  return pathname + search;
}

/** The same text whatever the order of the keys. */
function canonicalText(data: unknown): string {
  return JSON.stringify(data, (_, value: unknown) =>
    isObject(value)
      ? Object.fromEntries(Object.entries(value).sort(([a], [b]) => (a < b ? -1 : a > b ? 1 : 0)))
      : value,
  );
}

async function exchange(params: JsonObject, path: string, { mission, ...device }: PostOptions): Promise<ApiAnswer> {
  const started = performance.now();
  const askedBy = SessionStore.localData.user_guid;
  const speaksForOthers = device.signsIn || device.userGuid !== undefined || !!device.qrLoginSignature?.trim();
  const requestId = newRequestId();
  let reply: HttpReply | undefined;
  let responseId = '';
  let failure: string | undefined;

  try {
    const { timeouts, maxRetries } = timeoutPolicies.core;
    const [headers, text] = await Promise.all([
      createEncryptedHeaders(requestId, { ...device, url: path }),
      AESUtils.encryptData(params, requestId),
    ]);
    const request = {
      method: 'POST' as const,
      url: path,
      headers: { ...headers, 'content-type': 'application/json' },
      body: JSON.stringify({ s: text }),
      timeouts: { ...timeouts, total: undefined },
      maxRetries,
    };
    ensureHttpClientBaseUrl();
    reply = mission
      ? await httpClientGlobal.request({ ...request, mission })
      : await withTotalTimeout(timeouts.total!, (signal) => httpClientGlobal.request(request, { signal }));
    responseId = readResponseId(reply);
    if (responseId === '') {
      appLog('服务器未返回Response-Id头部');
      failure = 'response_id_missing';
      return createErrorResponse('server', '服务器响应头部缺失', { url: path, requestId });
    }
    const answer = await decodeEncryptedResponseAsync(reply, responseId);
    if (ErrorHandlerService.instance.isSuccess(answer)) tellWrite(path);
    else {
      failure = 'business_error';
      ErrorHandlerService.instance.handleApiError(answer, path);
    }
    // A mission may end when its person has long signed in anew.
    return speaksForOthers || mission ? answer : tellSignOut(answer, askedBy);
  } catch (error) {
    const { type, userMessage, canRetry } = ErrorHandlerService.instance.handleException(error);
    failure = type;
    tellWrite(path);
    const ofTransport = error instanceof RequestFailure;
    if (ofTransport) reply = error.reply;
    return createErrorResponse(type, userMessage, {
      url: path,
      canRetry: ofTransport && canRetry,
      requestId,
      responseId,
    });
  } finally {
    NetworkQualityService.instance.recordRequest({
      duration: Math.round(performance.now() - started),
      url: path,
      success: failure === undefined,
      errorType: failure,
      requestId,
      responseId: responseId || undefined,
      responseSize: reply?.length,
      statusCode: reply?.status,
      timeoutProfile: 'core',
    });
  }
}

/** Ends the exchange when it takes longer than this many milliseconds, whatever it is waiting for. */
async function withTotalTimeout<T>(limit: number, work: (signal: AbortSignal) => Promise<T>): Promise<T> {
  const cancel = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeout = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      cancel.abort(`Request total timeout after ${limit / 1000}s`);
      reject(new DOMException(`Request timeout after ${limit / 1000}s`, 'TimeoutError'));
    }, limit);
  });
  try {
    return await Promise.race([work(cancel.signal), timeout]);
  } finally {
    clearTimeout(timer);
  }
}
