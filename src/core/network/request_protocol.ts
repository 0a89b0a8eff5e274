/** What a request says about the device, and how an answer is read. */
import { AESUtils } from '@/core/foundation/aes_utils';
import { Application } from '@/core/foundation/event_bus';
import { LoginOutEvent } from '@/core/foundation/events';
import { ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { type ApiAnswer, noAnswer } from '@/domain/api_answer';
import { decodeObject, type JsonObject } from '@/domain/parse';
import type { HttpReply } from '@/platform/contract/http';
import type { MissionName } from '@/platform/contract/missions';
import { settings } from '@/platform/settings';
import type { AppErrorType } from '../errors/app_error';

/** How one request speaks for the device. */
export interface DeviceOptions {
  /** Signs in by identity card; the stored one is used where this is empty. */
  qrLoginSignature?: string;
  /** Asks as another account, which has no part in what is stored for the present one. */
  userGuid?: string;
  /** Begins a session: whoever asks deals with a refusal, which signs nobody out. */
  signsIn?: boolean;
}

export interface PostOptions extends DeviceOptions {
  /** What must not arrive twice is sent by the host, which brings it to its end however long that takes. */
  mission?: MissionName;
}

interface PayloadOptions extends DeviceOptions {
  useLocalQrLoginSignature?: boolean;
}

export function createDevicePayload({
  qrLoginSignature = '',
  userGuid,
  useLocalQrLoginSignature = userGuid === undefined,
}: PayloadOptions = {}): JsonObject {
  const { user_guid, tid, agent, qr_login_signature: stored } = SessionStore.localData;
  const signature = qrLoginSignature.trim() || (useLocalQrLoginSignature ? stored.trim() : '');
  return {
    user_guid: userGuid ?? user_guid,
    device_id: ServerConfig.deviceId,
    tid,
    agent,
    platform_type: 'android',
    ...(signature && { qr_login_signature: signature }),
  };
}

const createRequestKey = (): string =>
  ServerConfig.deviceId === '' ? settings().request.defaultKey : ServerConfig.deviceId.padEnd(16, '0').slice(0, 16);

export async function createEncryptedHeaders(
  requestId: string,
  { url, ...device }: DeviceOptions & { url?: string } = {},
): Promise<Record<string, string>> {
  const payload =
    url === '/user/login' ? createDevicePayload({ useLocalQrLoginSignature: false }) : createDevicePayload(device);
  return {
    Device: await AESUtils.encryptData(payload, requestId),
    'Request-Id': requestId,
    'Request-Key': createRequestKey(),
    host: settings().request.host,
  };
}

/** Names the key of the answer; empty where the service left it out. */
export const readResponseId = (reply: HttpReply): string => reply.headers['response-id'] ?? '';

export async function decodeEncryptedResponseAsync(reply: HttpReply, responseId: string): Promise<ApiAnswer> {
  const cipherText = decodeObject(reply.text)?.s;
  if (typeof cipherText !== 'string') throw new SyntaxError('The reply holds no answer');
  const answer = (await AESUtils.decryptData(cipherText, responseId)) as ApiAnswer;
  // It is shown as it is, and anything but a text would take the page with it.
  return typeof (answer.error ?? '') === 'string' ? answer : { ...answer, error: '' };
}

/** An answer that somebody else has received. */
export const readAnswer = (reply: HttpReply): Promise<ApiAnswer> =>
  decodeEncryptedResponseAsync(reply, readResponseId(reply));

/** The codes with which the service signs a device out: in use elsewhere, and banned. */
export const signedOutCodes: ReadonlySet<unknown> = new Set([-6, -7]);

/** Passes an answer on; one that signs out the account that asked, which is still in use, is told to everybody. */
export function tellSignOut(answer: ApiAnswer, askedBy: string): ApiAnswer {
  if (signedOutCodes.has(answer.code) && askedBy === SessionStore.localData.user_guid)
    Application.eventBus.fire(new LoginOutEvent(answer.code));
  return answer;
}

interface ErrorDetails {
  url?: string;
  canRetry?: boolean;
  requestId?: string;
  responseId?: string;
}

/** The answer in place of one that never came. */
export function createErrorResponse(
  type: AppErrorType,
  message: string,
  { url, canRetry = false, requestId, responseId }: ErrorDetails = {},
): ApiAnswer {
  return {
    code: noAnswer,
    error: message,
    error_type: type,
    can_retry: canRetry,
    ...(url && { url }),
    ...(requestId && { request_id: requestId }),
    ...(responseId && { response_id: responseId }),
  };
}
