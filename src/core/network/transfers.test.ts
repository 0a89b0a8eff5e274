/*
 * Sends files through NetHelper to a service running in process, and expects failed uploads to
 * come back as answers with code -66 rather than as rejections. One client and one 3 MiB clip,
 * made before the first test, serve all of them; rules set on `client.door` make the service
 * misbehave and are cleared after each test. Downloads ask a small local server instead, and the
 * throttler runs on fake time.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { Application } from '@/core/foundation/event_bus';
import { LoginOutEvent, StopUploadFileEvent } from '@/core/foundation/events';
import { host } from '@/platform/host';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { UserAPI } from '../services/api/api_user';
import { NetHelper } from './net_helper';
import { UploadProgressThrottler } from './upload_progress_throttler';

let client: InProcess;
const png = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
);
const video = '/temporary/clip.mp4';
beforeAll(async () => {
  client = await startInProcess();
  await UserAPI.getInfo({ newlogin: true });
  await host.files.write(video, Buffer.alloc(3 << 20, 1));
});
afterAll(() => client.close());
afterEach(() => client.door.clearRules());

const upload = (onProgress = () => {}) => NetHelper.uploadFileHttp(video, 3 << 20, onProgress);

it('sends a picture in a form', async () => {
  const form = [{ name: 'file', filename: 'a.png', type: 'image/png', bytes: png }];
  expect(await NetHelper.httpPostFormData(form, '/community/upload')).toMatchObject({ code: 1 });
  // A damaged answer cannot be decrypted, so the form's own text for that case is expected in
  // place of the classified one.
  await client.door.rule({ path: '/community/upload', damaged: true });
  const failed = { code: -66, error_type: 'parse', error: '解密失败', url: '/community/upload' };
  expect(await NetHelper.httpPostFormData(form, '/community/upload')).toMatchObject(failed);
});

it('sends the video of a ticket as it is, and tells when the device is no longer known', async () => {
  const headers = { 'x-video-duration': '3', 'x-file-name': 'clip.mp4' };
  expect(await NetHelper.httpPostRawBytes({ file: video }, 'video/mp4', headers)).toMatchObject({ code: 1 });
  const [seen] = await client.door.requests('/im/ticket_video_upload');
  // The content length is that of the whole clip: 3 << 20 = 3145728 bytes.
  expect(seen!.headers).toMatchObject({ ...headers, 'content-type': 'video/mp4', 'content-length': '3145728' });

  const signedOut = vi.fn();
  const end = Application.eventBus.on(LoginOutEvent, signedOut);
  // -6 is one of the codes that sign a device out. The event fires because the account that asked
  // is still the stored one.
  await client.door.rule({ path: '/im/ticket_video_upload', code: -6 });
  expect(await NetHelper.httpPostRawBytes(png, 'video/mp4', {})).toMatchObject({ code: -6 });
  expect(signedOut).toHaveBeenCalledOnce();
  end();
});

it('streams a video and reports how far it is', async () => {
  const seen: number[][] = [];
  const answer = await NetHelper.uploadFileHttp(video, 3 << 20, (...progress) => seen.push(progress));
  expect(answer).toMatchObject({ code: 1, data: { md5: await host.files.md5(video) } });
  // Reports in between depend on timing, so only the last is compared; the upload forces it once
  // the reply is there.
  expect(seen.at(-1)).toEqual([3 << 20, 3 << 20]);
});

// Each row pairs a rule with the fields it must lead to. Only the cut connection may be retried.
it.each([
  [{ status: 500 }, { error_type: 'server', error: '上传文件网络异常，状态码：500' }],
  [{ withoutResponseId: true }, { error_type: 'server', error: '服务器返回头部错误' }],
  [{ cut: true }, { error_type: 'network', can_retry: true }],
])('ends a streamed upload that meets %o in an answer', async (rule, answer) => {
  await client.door.rule({ path: '/video/upload', ...rule });
  expect(await upload()).toMatchObject({ code: -66, ...answer });
});

it('stops the upload of the named file, and only that', async () => {
  await client.door.rule({ path: '/video/upload', delay: 300 });
  const other = NetHelper.uploadFileHttp('/temporary/none.mp4', 1, () => {});
  let running: ReturnType<typeof upload>;
  // The first progress report resolves this, so the upload is listening for the stop event and
  // under way before anything is fired. The delayed answer keeps it from finishing first.
  await new Promise<void>((begun) => {
    running = upload(begun);
  });
  Application.eventBus.fire(new StopUploadFileEvent('/temporary/other.mp4'));
  Application.eventBus.fire(new StopUploadFileEvent(video));
  expect(await running!).toMatchObject({ code: -66, error_type: 'cancel', error: '上传已取消' });
  expect(await other).toMatchObject({ code: -66 });
});

it('passes progress on at most every 150 ms, and always the end', () => {
  vi.useFakeTimers();
  const seen: number[] = [];
  const throttler = new UploadProgressThrottler((sent) => seen.push(sent));
  // Reports come at 0, 100, 200, 300 and 400 ms. 10 passes as the first, 20 is too early, 30 comes
  // 200 ms after 10, 40 is too early again, and 100 passes because it is complete.
  for (const sent of [10, 20, 30, 40, 100]) {
    throttler.call(sent, 100);
    vi.advanceTimersByTime(100);
  }
  // A total of 0 never counts as complete, and only 100 ms have gone by since the last report, so
  // force alone lets this through.
  throttler.call(0, 0, true);
  vi.useRealTimers();
  expect(seen).toEqual([10, 30, 100, 0]);
});

it('downloads each address into a place of its own, once', async () => {
  const asked: string[] = [];
  const server = createServer((request, reply) => {
    asked.push(request.url!);
    if (request.url === '/moved') reply.writeHead(302, { location: '/a/file.txt' }).end();
    else reply.end(request.url);
  });
  // Port 0 lets the system choose a free one, which is known only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const fetched = async (path: string, name?: string) => {
    const place = await NetHelper.downloacFile(address + path, undefined, name);
    return place && [place.split('/').at(-1), await host.files.readText(place)];
  };
  expect(await fetched('/a/file.txt')).toEqual(['file.txt', '/a/file.txt']);
  expect(await fetched('/b/file.txt')).toEqual(['file.txt', '/b/file.txt']);
  expect(await fetched('/a/file.txt')).toEqual(['file.txt', '/a/file.txt']);
  // The third fetch was answered without asking the server again, while equal file names from two
  // addresses kept their own contents.
  expect(asked).toEqual(['/a/file.txt', '/b/file.txt']);
  expect(await fetched('/c?name=x', '../../documents/evil.txt')).toEqual(['evil.txt', '/c?name=x']);
  // The address is normalised to "/", which leaves no file name, so "download" is expected.
  expect(await fetched('/d/..')).toEqual(['download', '/']);
  // A redirect ends in an empty place, which `fetched` hands back without reading a file.
  expect(await fetched('/moved')).toBe('');
  // Connections kept alive would otherwise hold the server open.
  server.close().closeAllConnections();
});
