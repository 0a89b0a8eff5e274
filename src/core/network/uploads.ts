/*
 * Sends forms, raw bytes and videos to the service, and turns failures on the way into an
 * ApiAnswer, so callers read a code instead of catching. Forms and ticket videos share one path
 * through NetClient; a streamed video goes straight to the host, with progress reports and a way
 * to stop it. On both paths the request id encrypts the device headers, and the response id from
 * the reply is needed to decrypt the answer.
 */
import { Application } from '@/core/foundation/event_bus';
import { StopUploadFileEvent } from '@/core/foundation/events';
import { ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { newRequestId } from '@/core/utils/guid';
import { appLog } from '@/core/utils/log_service';
import type { ApiAnswer } from '@/domain/api_answer';
import { type FailureKind, PlatformFailure } from '@/platform/contract/failure';
import type { HttpBody, HttpPart } from '@/platform/contract/http';
import { host } from '@/platform/host';
import { ErrorHandlerService } from '../errors/error_handler_service';
import { NetClient } from './http_client';
import {
  createEncryptedHeaders,
  createErrorResponse,
  decodeEncryptedResponseAsync,
  readResponseId,
  tellSignOut,
} from './request_protocol';
import { timeoutPolicies } from './timeout_profile';
import { type ProgressListener, UploadProgressThrottler } from './upload_progress_throttler';

interface Upload {
  url: string;
  body: HttpBody;
  /**
   * Spread after the protocol's headers, so one of the same name replaces it.
   */
  headers?: Record<string, string>;
  /** What people read when the answer cannot be decrypted; its classified text unless given. */
  unreadable?: string;
}

async function upload({ url, body, headers, unreadable }: Upload): Promise<ApiAnswer> {
  const requestId = newRequestId();
  // Read before the first await: the account may change while the request is under way, and a
  // sign-out then must not hit the new one.
  const askedBy = SessionStore.localData.user_guid;
  let responseId = '';
  try {
    const client = new NetClient({
      baseUrl: ServerConfig.baseUrl,
      timeouts: timeoutPolicies.upload.timeouts,
    });
    const reply = await client.request({
      method: 'POST',
      url,
      headers: { ...(await createEncryptedHeaders(requestId)), ...headers },
      body,
    });
    responseId = readResponseId(reply);
    // The id is the key to the answer; without it there is nothing to decrypt with.
    if (responseId === '') {
      appLog(`[上传] ${url} 服务器未返回Response-Id头部`);
      return createErrorResponse('server', '服务器响应头部缺失', { url, requestId });
    }
    // The await keeps a failed decryption inside this try; a bare promise would reject at the
    // caller.
    return tellSignOut(await decodeEncryptedResponseAsync(reply, responseId), askedBy);
  } catch (error) {
    const { type, userMessage } = ErrorHandlerService.instance.handleException(error);
    const message = type === 'parse' ? (unreadable ?? userMessage) : userMessage;
    return createErrorResponse(type, message, { url, requestId, responseId });
  }
}

/** Sends a form; pictures travel in a part named "file". */
export const httpPostFormData = (parts: HttpPart[], path: string): Promise<ApiAnswer> =>
  upload({ url: path, body: { parts }, unreadable: '解密失败' });

/** Sends a ticket's video. Give the file rather than its bytes where there is one: it then never enters the page. */
export const httpPostRawBytes = (
  content: Uint8Array | { file: string },
  contentType: string,
  headers: Record<string, string>,
): Promise<ApiAnswer> =>
  upload({
    url: '/im/ticket_video_upload',
    body: content,
    headers: { 'content-type': contentType, AppVersion: ServerConfig.appVersion, ...headers },
  });

const pieceSize = 512 * 1024;
/**
 * Failures of these kinds are answered as "network" and may be retried; others keep their
 * classified type and may not.
 */
const connectionFailures: readonly FailureKind[] = ['connection', 'connect_timeout', 'link'];

/** Streams a video from the disk to the service. `StopUploadFileEvent` with its path ends it. */
export async function uploadFileHttp(path: string, length: number, onProgress: ProgressListener): Promise<ApiAnswer> {
  const progress = new UploadProgressThrottler(onProgress);
  const requestId = newRequestId();
  const askedBy = SessionStore.localData.user_guid;
  const cancel = new AbortController();
  const { signal } = cancel;
  // Reads `responseId` when called, not here, so it must not be called before the declaration
  // below has run.
  const cancelled = () => createErrorResponse('cancel', '上传已取消', { requestId, responseId });
  let responseId = '';

  // The event reaches every streamed upload under way; only the one with the same path stops.
  const unsubscribe = Application.eventBus.on(StopUploadFileEvent, (event) => {
    appLog('取消发布');
    if (event.path === path) cancel.abort('用户取消上传');
  });
  try {
    // Takes the host header out, which `upload` above passes on.
    const { host: _, ...headers } = await createEncryptedHeaders(requestId);
    const reply = await host.http.request(
      {
        method: 'POST',
        url: `${ServerConfig.baseUrl}/video/upload`,
        headers: { ...headers, AppVersion: ServerConfig.appVersion, 'content-type': 'application/octet-stream' },
        body: { file: path, length, pieceSize },
        timeouts: { connect: 15_000 },
      },
      { signal, onSent: (sent, total) => progress.call(sent, total) },
    );
    // Comes before the final report, so a stopped upload is not shown as complete even if its
    // reply arrived.
    if (signal.aborted) return cancelled();
    // Forced because a length of 0 would not count as complete. It says that the bytes are gone,
    // not that the service accepted them.
    progress.call(length, length, true);
    responseId = readResponseId(reply);
    if (responseId === '') return createErrorResponse('server', '服务器返回头部错误', { requestId });
    // Decrypted before the status is looked at: an unreadable body ends in the catch below,
    // whatever its status.
    const answer = await decodeEncryptedResponseAsync(reply, responseId);
    // With any other status even a readable answer is replaced, and its code signs nobody out.
    if (reply.status === 200) return tellSignOut(answer, askedBy);
    return createErrorResponse('server', `上传文件网络异常，状态码：${reply.status}`, { requestId, responseId });
  } catch (error) {
    // Asked first, since a failure after a stop is to read as cancelled, not as a network error.
    if (signal.aborted) return cancelled();
    const { type, userMessage } = ErrorHandlerService.instance.handleException(error);
    const connectionFailed = connectionFailures.includes(PlatformFailure.of(error).kind);
    appLog(`文件上传失败${connectionFailed ? '（网络）' : ''}：${userMessage}`);
    return createErrorResponse(connectionFailed ? 'network' : type, userMessage, {
      canRetry: connectionFailed,
      requestId,
      responseId,
    });
  } finally {
    // Runs on every way out, so no listener outlives its upload.
    unsubscribe();
  }
}
