/*
 * Runs the chunked upload against a service started in this process, with its files in a temporary
 * directory. Each test writes a film into the host's storage, sets rules at the client's door to
 * delay, cut or refuse requests, and then checks the answer, the parts that went out and the
 * resume records left behind. Client and storage are shared by the tests, so rules and requests
 * are cleared after each one.
 */
import { mkdtemp, readdir, rm, stat } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { Application } from '@/core/foundation/event_bus';
import { StopUploadFileEvent } from '@/core/foundation/events';
import { host } from '@/platform/host';
import { type InProcess, startInProcess } from '../../../../tests/support/in_process';
import { UserAPI } from '../api/api_user';
import { uploadInChunks } from './chunked_upload';

// The pauses between tries of a part, 1, 2 and 4 seconds, pass at once.
vi.mock('@/core/utils/wait', async (original) => ({ ...(await original<object>()), wait: async () => {} }));

const mega = 1 << 20;
let client: InProcess;
let service: string;
beforeAll(async () => {
  service = await mkdtemp(join(tmpdir(), 'lumacast-service-'));
  client = await startInProcess({ dataDirectory: service });
  await UserAPI.getInfo({ newlogin: true });
});
afterAll(async () => {
  await client.close();
  await rm(service, { recursive: true });
});
afterEach(async () => {
  await client.door.clearRules();
  await client.door.clearRequests();
});

/**
 * Fills each film with another byte, so no two share a fingerprint and thereby a resume record.
 */
let count = 0;
/** A file of its own content for each call. */
async function film(size: number): Promise<string> {
  const path = `/temporary/film${++count}.mp4`;
  const bytes = Buffer.alloc(size, count);
  // An offset every 4096 bytes makes the parts of one film differ, so parts put together in the
  // wrong order would change the MD5.
  for (let at = 0; at < size; at += 4096) bytes.writeUInt32LE(at, Math.min(at, size - 4));
  await host.files.write(path, bytes);
  return path;
}
/**
 * Sorted because up to four parts travel at once and may arrive in any order. The sort compares
 * text, which suits one-digit indexes; the largest film here has six parts.
 */
const parts = async () =>
  (await client.door.requests('/video/upload_part')).map(({ headers }) => Number(headers['chunk-index'])).sort();
const records = async () =>
  (await host.files.list('/temporary')).filter(({ name }) => name.startsWith('chunked_upload_')).length;

it('sends small films whole and large ones in parts, byte for byte', async () => {
  // One byte below the limit of 5 MiB, so it goes whole.
  const small = await uploadInChunks(await film(5 * mega - 1), () => {});
  expect([small.code, await parts(), (await client.door.requests('/video/upload')).length]).toEqual([1, [], 1]);

  const path = await film(5 * mega);
  const progress: number[] = [];
  const answer = await uploadInChunks(path, (sent) => progress.push(sent));
  expect(answer).toMatchObject({ code: 1, data: { md5: await host.files.md5(path) } });
  const sent = await client.door.requests('/video/upload_part');
  // 5 MiB is cut into 2 + 2 + 1 MiB.
  expect(sent.map(({ headers }) => headers['content-length']).sort()).toEqual(['1048576', '2097152', '2097152']);
  expect([progress[0], progress.at(-1), await records()]).toEqual([0, 5 * mega, 0]);

  const kept = join(service, 'service_uploads');
  const received = await Promise.all(
    (await readdir(kept)).map(async (name) => ({ name, size: (await stat(join(kept, name))).size })),
  );
  const copy = received.find(({ size }) => size === 5 * mega)!;
  await host.files.write('/temporary/received', (await import('node:fs')).readFileSync(join(kept, copy.name)));
  expect(await host.files.md5('/temporary/received')).toBe(await host.files.md5(path));
});

it('goes on after a failure and a restart, also from another place, with what is missing', async () => {
  const path = await film(12 * mega);
  // The newest rule comes first: three parts arrive.
  await client.door.rule({ path: '/video/upload_part', status: 503 });
  // This rule sets no status, so three parts get through before the 503 rule takes over.
  await client.door.rule({ path: '/video/upload_part', delay: 1, times: 3 });
  expect(await uploadInChunks(path, () => {})).toMatchObject({
    code: -66,
    error: expect.stringMatching(/^分片\d上传失败: HTTP 503$/),
  });

  await client.restartHost();
  await client.door.clearRules();
  await client.door.clearRequests();
  // The record is found by fingerprint, which leaves out the path, so a renamed film still
  // resumes.
  await host.files.rename(path, '/temporary/picked_again.mp4');
  const progress: number[] = [];
  expect(await uploadInChunks('/temporary/picked_again.mp4', (sent) => progress.push(sent))).toMatchObject({ code: 1 });
  // Three of six parts were sent before, so progress starts at 6 of 12 MiB and three parts follow.
  expect([progress[0], (await parts()).length]).toEqual([6 * mega, 3]);
});

it('a film whose last answer was lost is there, and is not sent again', async () => {
  const path = await film(6 * mega);
  // Only the first answer is cut; the upload asks to complete a second time and counts the film as
  // there.
  await client.door.rule({ path: '/video/upload_complete', cut: true, times: 1 });
  expect((await uploadInChunks(path, () => {})).code).toBe(1);
  expect([await parts(), await records()]).toEqual([[0, 1, 2], 0]);
});

it('begins anew where the service has dropped the upload, or the record is damaged', async () => {
  const path = await film(6 * mega);
  await client.door.rule({ path: '/video/upload_part', code: -2, error: '上传任务不存在' });
  expect(await uploadInChunks(path, () => {})).toMatchObject({ error: expect.stringContaining('上传任务不存在') });
  // Code -2 is final: no part is tried again, and the record is removed.
  expect([(await parts()).length <= 4, await records()]).toEqual([true, 0]);
  await client.door.clearRules();

  // With no answer to either completion, the record stays, all its parts marked as sent.
  await client.door.rule({ path: '/video/upload_complete', status: 503 });
  expect((await uploadInChunks(path, () => {})).code).toBe(-66);
  const [record] = (await host.files.list('/temporary')).filter(({ name }) => name.startsWith('chunked_upload_'));
  // The size still matches 6 MiB, but without a chunk list the record is not used, and all three
  // parts go again.
  await host.files.write(record!.path, '{"fileSize": 6291456, "uploadId": "x"}');
  await client.door.clearRules();
  await client.door.clearRequests();
  expect((await uploadInChunks(path, () => {})).code).toBe(1);
  expect(await parts()).toEqual([0, 1, 2]);
});

it.each([
  ['while it is looked at', undefined],
  ['while it is announced', '/video/upload_create'],
  ['while it is sent', '/video/upload_part'],
])('a film is stopped %s, and nothing more leaves', async (_, slow) => {
  const path = await film(12 * mega);
  if (slow) await client.door.rule({ path: slow, delay: 300 });
  const running = uploadInChunks(path, () => {});
  // Waits until the slow request has arrived, so that the stop falls while its answer is pending.
  if (slow) await vi.waitFor(async () => expect(await client.door.requests(slow)).not.toEqual([]));
  Application.eventBus.fire(new StopUploadFileEvent(path));
  expect(await running).toEqual({ code: -66, error: '用户取消上传' });
  // At most the four parts already under way have left, out of six.
  expect([(await parts()).length <= 4, await records()]).toEqual([true, 0]);
});
