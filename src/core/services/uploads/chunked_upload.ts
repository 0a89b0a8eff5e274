import { Application } from '@/core/foundation/event_bus';
import { StopUploadFileEvent } from '@/core/foundation/events';
import { ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { NetHelper } from '@/core/network/net_helper';
import {
  createEncryptedHeaders,
  decodeEncryptedResponseAsync,
  readResponseId,
  tellSignOut,
} from '@/core/network/request_protocol';
import { type ProgressListener, UploadProgressThrottler } from '@/core/network/upload_progress_throttler';
import { newRequestId } from '@/core/utils/guid';
import { appLog } from '@/core/utils/log_service';
import { wait } from '@/core/utils/wait';
import { type ApiAnswer, noAnswer } from '@/domain/api_answer';
import { decodeObject, isObject } from '@/domain/parse';
import { PlatformFailure } from '@/platform/contract/failure';
import { host } from '@/platform/host';
import { fingerprint } from './fingerprint';
import { type Chunk, chunkSize, UploadTask } from './upload_task';

type Uploaded = ApiAnswer<{ md5: string }>;

/** Smaller files travel whole. */
const smallestChunked = 5 * 1024 * 1024;
const atOnce = 4;
const pauses = [1000, 2000, 4000];

const failed = (error: string): ApiAnswer => ({ code: noAnswer, error });
const cancelled = failed('用户取消上传');

/** The service does not know this upload any more, or does not want it: trying again changes nothing. */
const isFinal = ({ code }: ApiAnswer) => code === -1 || code === -2;

/**
 * Sends a video and answers with the id under which the service has it. A large one goes in parts, straight from the
 * disk: after a failure or a restart only those that are missing. `StopUploadFileEvent` ends it at any moment.
 */
export async function uploadInChunks(path: string, onProgress: ProgressListener): Promise<Uploaded> {
  const stop = new AbortController();
  const { signal } = stop;
  const unsubscribe = Application.eventBus.on(StopUploadFileEvent, (event) => {
    if (event.path === path) stop.abort('用户取消上传');
  });
  const progress = new UploadProgressThrottler(onProgress);
  try {
    const answer = await upload(path, (sent, total) => progress.call(sent, total), signal);
    return signal.aborted ? cancelled : answer;
  } catch (error) {
    if (signal.aborted) return cancelled;
    appLog(`[ChunkedUpload] 上传异常: ${error}`);
    return failed(PlatformFailure.of(error).message);
  } finally {
    unsubscribe();
  }
}

async function upload(path: string, onProgress: ProgressListener, signal: AbortSignal): Promise<Uploaded> {
  const file = await host.files.stat(path);
  if (!file) return failed('文件不存在');
  const { size } = file;
  const sendWhole = () => NetHelper.uploadFileHttp(path, size, onProgress);
  if (size < smallestChunked) return sendWhole();

  const md5 = await fingerprint(path, size, signal);
  let task = await UploadTask.load(path, md5, size);
  if (!task) {
    const created = await NetHelper.httpPost(
      { md5, size, chunk_size: chunkSize, action: 'create' },
      '/video/upload_create',
    );
    if (signal.aborted) return cancelled;
    // A service that can't be reached is no reason to send everything in one piece.
    if (created.code === noAnswer) return created;
    if (created.code !== 1) return sendWhole();
    task = new UploadTask(path, md5, size, String((isObject(created.data) && created.data.upload_id) || md5));
    await task.save();
  }
  const wasWhole = task.missing.length === 0;
  appLog(`[ChunkedUpload] 待上传分片: ${task.missing.length}/${task.chunks.length}`);
  const refused = await sendMissing(task, onProgress, signal);
  if (signal.aborted) await task.forget();
  if (refused) return refused;

  const complete = () =>
    NetHelper.httpPost({ md5, chunk_count: task.chunks.length, action: 'complete' }, '/video/upload_complete');
  const first = await complete();
  const closed = first.code === noAnswer ? await complete() : first;
  // Whatever the service says, it is done with this task; only a lost answer leaves it open.
  if (closed.code === noAnswer) return closed;
  await task.forget();
  // It refuses what it has completed before: the film is there then, and if it is not, publishing it says so.
  const wasHeard = wasWhole || first.code === noAnswer;
  return closed.code === 1 || wasHeard ? { code: 1, data: { md5, ...(closed.data ?? {}) } } : closed;
}

/** Sends several parts at a time; answers why that ended early, if it did. */
async function sendMissing(
  task: UploadTask,
  onProgress: ProgressListener,
  signal: AbortSignal,
): Promise<ApiAnswer | undefined> {
  const waiting = task.missing;
  let refused: ApiAnswer | undefined;
  onProgress(task.bytesSent, task.fileSize);
  const work = async () => {
    while (!refused && !signal.aborted) {
      const chunk = waiting.shift();
      if (!chunk) return;
      const answer = await sendPatiently(task, chunk, signal);
      if (signal.aborted) return;
      if (answer.code !== 1) {
        refused ??= failed(`分片${chunk.index}上传失败: ${answer.error ?? ''}`);
        if (isFinal(answer)) await task.forget();
        return;
      }
      chunk.uploaded = true;
      void task.save();
      onProgress(task.bytesSent, task.fileSize);
    }
  };
  await Promise.all(Array.from({ length: atOnce }, work));
  await task.settled();
  return signal.aborted ? cancelled : refused;
}

async function sendPatiently(task: UploadTask, chunk: Chunk, signal: AbortSignal): Promise<ApiAnswer> {
  let answer = await send(task, chunk, signal);
  for (const pause of pauses) {
    if (answer.code === 1 || isFinal(answer) || signal.aborted) return answer;
    await wait(pause);
    if (signal.aborted) return cancelled;
    answer = await send(task, chunk, signal);
  }
  return answer;
}

/** One part, from the disk to the service. */
async function send(
  { filePath, fileMd5, fileSize, uploadId }: UploadTask,
  { index, start, end }: Chunk,
  signal: AbortSignal,
): Promise<ApiAnswer> {
  const requestId = newRequestId();
  const askedBy = SessionStore.localData.user_guid;
  try {
    const { host: _, ...headers } = await createEncryptedHeaders(requestId);
    const reply = await host.http.request(
      {
        method: 'POST',
        url: `${ServerConfig.baseUrl}/video/upload_part`,
        headers: {
          ...headers,
          'Upload-Id': uploadId,
          'File-Md5': fileMd5,
          'Chunk-Index': String(index),
          'Chunk-Start': String(start),
          'Chunk-End': String(end),
          'Chunk-Size': String(end - start),
          'Total-Size': String(fileSize),
          'Content-Type': 'application/octet-stream',
        },
        body: { file: filePath, offset: start, length: end - start, pieceSize: 256 * 1024 },
        timeouts: { connect: 30_000, receive: 60_000 },
      },
      { signal },
    );
    if (reply.status !== 200) return failed(`HTTP ${reply.status}`);
    const responseId = readResponseId(reply);
    if (responseId === '' || decodeObject(reply.text)?.s == null) return { code: 1 };
    return tellSignOut(await decodeEncryptedResponseAsync(reply, responseId), askedBy);
  } catch (error) {
    return failed(`网络错误: ${PlatformFailure.of(error).message}`);
  }
}
