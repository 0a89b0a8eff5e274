/*
 * Follows crash reports from the error to the file on disk and on to the monitoring address, with
 * a client and host started in this process. Creating another service stands for a new start of
 * the client: it has empty memory and finds just what the file holds. Most cases read the file
 * directly instead of asking the service, since what survives on disk is the point. The file is
 * emptied before each case, and spies and the monitoring address are reset after it.
 */
import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Worker } from 'node:worker_threads';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { BlocObj } from '@/core/state/bloc_obj';
import { UpdateUser } from '@/core/state/user_bloc';
import { User } from '@/domain/models/user';
import type { JsonObject } from '@/domain/parse';
import { PlatformFailure } from '@/platform/contract/failure';
import { host } from '@/platform/host';
import { type InProcess, startInProcess } from '../../../../tests/support/in_process';
import { ErrorHandlerService } from '../../errors/error_handler_service';
import { crashReportToJson } from './crash_report';
import { CrashReportService, type CrashUpload } from './crash_report_service';
import { isAccepted, MonitoringUploadService, resolveEndpoint } from './monitoring_upload_service';

let client: InProcess;
let place: string;
beforeAll(async () => {
  client = await startInProcess();
  place = join(client.data, 'documents/pending_crash_reports.json');
});
afterAll(() => client.close());
// An empty list rather than no file, so that reading it works even before a service has written.
beforeEach(() => writeFile(place, '[]'));
// Taking the address away again makes uploads of the next case go nowhere unless it sets one
// itself.
afterEach(() => {
  vi.restoreAllMocks();
  client.configure({});
});

type Report = JsonObject & { message: string; breadcrumbs: string[]; extra: JsonObject; context: JsonObject };
const stored = async (): Promise<Report[]> => JSON.parse(await readFile(place, 'utf8'));
const messages = async () => (await stored()).map(({ message }) => message);
/**
 * Gives one entry for each request, in the order of arrival; a request without readable content
 * gives undefined.
 */
const posted = async () =>
  (await client.door.requests('/api/monitoring/crash')).map(
    ({ params }) => (params as JsonObject | undefined)?.crash_report,
  );

const upload: CrashUpload = (report) => MonitoringUploadService.instance.uploadCrashReport(crashReportToJson(report));
/**
 * Refused reports stay in the file, which lets a case look at them after a service was started.
 */
const refuse: CrashUpload = async () => false;

// The second service has not read the file when its first error comes. Saving loads the file first
// and puts the old reports in front, and the later start does not load them a second time.
test('errors before the start of the service keep those of the runs before, each once', async () => {
  await new CrashReportService().recordZoneError(new Error('first run'));
  const service = new CrashReportService();
  await service.recordZoneError(new Error('second run'));
  await service.initialize(refuse);
  await service.recordError(new Error('later'));
  expect(await messages()).toEqual(['Error: first run', 'Error: second run', 'Error: later']);
});

test('reports wait until there is an address, also over a restart, and are posted once', async () => {
  const service = new CrashReportService();
  await service.initialize(upload);
  // Recording resolves after the attempt to send, so the check below does not run too early. The
  // two count as different errors because their stacks begin with different messages.
  for (const name of ['one', 'two']) await service.recordZoneError(new Error(name));
  expect(await posted()).toEqual([]);

  await client.restartHost();
  client.configure({ monitoring: client.service });
  // Refuses one request: report one stays, while two, sent after it in the same round, gets
  // through.
  await client.door.rule({ path: '/api/monitoring/crash', status: 500, times: 1 });
  // Read before sending begins, because reports that arrive leave the file.
  const kept = await stored();
  await new CrashReportService().initialize(upload);
  // Starting does not wait for the sending, so the file has to be watched until it changes.
  await vi.waitFor(async () => expect(await messages()).toEqual(['Error: one']));
  await new CrashReportService().initialize(upload);
  await vi.waitFor(async () => expect(await messages()).toEqual([]));
  // The first was refused once.
  expect(await posted()).toEqual([undefined, kept[1], kept[0]]);
  const [sent] = await client.door.requests('/api/monitoring/crash');
  expect(sent!.headers).toMatchObject({
    'x-monitoring-schema': '1.0',
    'x-app-version': '1.0.0',
    'x-app-environment': 'production',
  });
});

// This upload never settles, and neither does the recording that waits for it; hence the calls are
// not awaited and the file is watched instead. The second report shows that a hanging upload does
// not hold up saving.
test('a report that is under way when the client ends is still there', async () => {
  const service = new CrashReportService();
  await service.initialize(() => new Promise(() => {}));
  void service.recordZoneError(new Error('slow'));
  await vi.waitFor(async () => expect(await messages()).toEqual(['Error: slow']));
  void service.recordZoneError(new Error('meanwhile'));
  await vi.waitFor(async () => expect(await messages()).toEqual(['Error: slow', 'Error: meanwhile']));
});

test('a report says where people were and what had happened, the newest last', async () => {
  const service = new CrashReportService();
  // A thrown string has no stack and gives its own type as the exception type.
  await service.recordZoneError('before any page');
  // With the page view below there are 51 breadcrumbs for 50 places, so step 1 falls out and step
  // 2 is the oldest.
  for (let count = 1; count <= 50; count++) service.addBreadcrumb(`step ${count}`);
  service.recordPageView('/my');
  // The request id is given as extra and has to turn up in the context as well, beside the route.
  await service.recordError(new TypeError('odd'), { requestId: 'r1' });
  await service.recordFrameworkError(new Error('drawing'), 'at Page');
  await service.recordWarning();
  await service.recordZoneError({ code: 5, error: 'refused' });
  const [early, error, drawing, warning, answer] = await stored();
  expect(early).toMatchObject({ context: { route: 'unknown' }, exceptionType: 'string', stackTrace: null });
  expect(early!.context).not.toHaveProperty('previousRoute');
  expect(error).toMatchObject({
    eventType: 'app_error',
    severity: 'error',
    exceptionType: 'TypeError',
    context: { route: '/my', previousRoute: 'unknown', sessionId: expect.stringMatching(/^s_\d+$/), requestId: 'r1' },
    device: { platform: 'android', locale: 'zh_CN', deviceIdHash: expect.stringMatching(/^h[\da-f]+$/) },
    app: { appName: '云帆', appVersion: '1.0.0', environment: 'production' },
    runtime: { isWeb: false, buildMode: 'release' },
  });
  expect(error!.breadcrumbs).toHaveLength(50);
  expect(error!.breadcrumbs.at(0)).toContain('] step 2');
  expect(error!.breadcrumbs.at(-1)).toMatch(/^\[\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}\] 页面访问: \/my$/);
  // A context given as text replaces the object with route and session, because the caller's extra
  // is spread last.
  expect(drawing).toMatchObject({ eventType: 'framework_error', severity: 'fatal', context: 'at Page' });
  expect(warning).toMatchObject({ eventType: 'warning', message: '内存压力警告', exceptionType: null });
  // A plain object is reported as its JSON; as a string it would read [object Object].
  expect(answer).toMatchObject({ message: '{"code":5,"error":"refused"}', exceptionType: 'object' });
});

// The values k1 to k6 stand in different forms: a query, a token in text, a password in a
// breadcrumb, a header, a nested address and a nested phone field. The remaining secrets have no
// telling name next to them and must be found by their value.
test('nothing that signs anybody in, no number and no query reaches the disk or the network', async () => {
  const { user_guid } = SessionStore.localData;
  const qr_login_signature = 'signature of a scanned card';
  SessionStore.localData = { ...SessionStore.localData, qr_login_signature };
  BlocObj.user.add(new UpdateUser(User.of({ id: 5, token: 'token of this session' })));
  client.configure({ monitoring: client.service });
  // Requests of earlier cases would otherwise count towards the single one expected below.
  await client.door.clearRequests();
  const error = new Error(
    `${user_guid} ${qr_login_signature} token of this session at http://cdn.test/a.jpg?auth=k1 token=k2 电话13800138000`,
  );
  const service = new CrashReportService();
  service.addBreadcrumb(`password: k3 ${ServerConfig.deviceId}`);
  await service.recordZoneError(error, {
    authorization: 'Bearer k4',
    nested: { url: '/live.html?guid=k5', phone: 'k6' },
  });
  // Has to be read before the service starts, because the report leaves the file once it is
  // accepted.
  const onDisk = await readFile(place, 'utf8');
  await service.initialize(upload);
  await vi.waitFor(async () => expect(await posted()).toHaveLength(1));
  for (const text of [onDisk, JSON.stringify(await posted())]) {
    // Redaction must leave a report useful: the address stays without its query, and the stack
    // keeps its file, line and column.
    expect(text).toContain('http://cdn.test/a.jpg?<redacted-query>');
    expect(text).toMatch(/crash_reports\.test\.ts:\d+:\d+/);
    expect(text).not.toMatch(/\bk[1-6]\b|13800138000/);
    for (const secret of [user_guid, ServerConfig.deviceId, qr_login_signature, 'token of this session'])
      expect(text).not.toContain(secret);
  }
});

test('the file holds the latest hundred, and a damaged one is begun anew', async () => {
  // JSON cut off in the middle gives a SyntaxError, which counts as damage and not as a host that
  // is away.
  await writeFile(place, '[{"message": "cut o');
  const service = new CrashReportService();
  // Strings have no stack, so none of these is taken for a repetition. Of 102 reports the first
  // two give way, which leaves error 3 at the front.
  for (let count = 1; count <= 102; count++) await service.recordError(`error ${count}`);
  const kept = await messages();
  expect([kept.length, kept[0], kept.at(-1)]).toEqual([100, 'error 3', 'error 102']);

  // Also while reports come faster than they are written.
  const written = vi.spyOn(host.files, 'write');
  // Each call waits as many turns as its number, so that reports keep coming in while earlier
  // writes are running.
  const burst = Array.from({ length: 300 }, async (_, count) => {
    for (let turn = 0; turn < count; turn++) await null;
    await service.recordError(`burst ${count}`);
  });
  await Promise.all(burst);
  // Looks at each text that was written, not just the last: the list is cut at the moment of
  // writing, and even in between none may exceed 100.
  const lengths = written.mock.calls.map(([, text]) => JSON.parse(String(text)).length);
  expect(Math.max(...lengths)).toBe(100);
});

test('a host that cannot read the file does not cost what is in it', async () => {
  await new CrashReportService().recordError('old');
  // Fails one read with an error that is not a SyntaxError, so the service must not take the file
  // for damaged.
  const read = vi.spyOn(host.files, 'readText').mockRejectedValueOnce(new PlatformFailure('link', 'away'));
  const service = new CrashReportService();
  await service.recordError('kept in memory');
  // Nothing was written, since a list without the old report would have replaced it. The new one
  // waits in memory.
  expect(await messages()).toEqual(['old']);
  await service.recordError('new');
  // The next save reads again, puts old in front and writes what had waited.
  expect(await messages()).toEqual(['old', 'kept in memory', 'new']);
  // One failed and one successful read; the checks here go past the host and do not count.
  expect(read).toHaveBeenCalledTimes(2);
});

test('an error that comes by two ways, or with every frame, is one report', async () => {
  const service = new CrashReportService();
  await service.initialize(refuse);
  const error = new Error('twice');
  // Reaches the service through its listener, and the next line hands over the same error
  // directly. Both have one stack and come within a second, so the second is dropped.
  ErrorHandlerService.instance.handleException(error);
  void service.recordZoneError(error);
  // A failed connection is classified as neither unknown nor parse, the two types that become
  // reports.
  ErrorHandlerService.instance.handleException(new PlatformFailure('connection', 'known and no crash'));
  await vi.waitFor(async () => expect(await messages()).toContain('Error: twice'));
  await service.recordError('after');
  expect(await messages()).toEqual(['Error: twice', 'after']);
});

test('an error on a thread of the host is reported by the page, with its breadcrumbs, when it can', async () => {
  // Nobody of the tests before listens to this one.
  await client.restartHost();
  // Waits for the thread that the next line starts; listening after that could miss the event.
  const thread = new Promise<Worker>((found) => process.once('worker', found));
  await host.ciphers.initialize('low');
  // Not even a request: nothing catches what comes of it.
  (await thread).postMessage(null);
  // Created after the fault, which the host has to keep until a page watches. The breadcrumb comes
  // from the page, as the report is made there.
  const service = new CrashReportService();
  service.addBreadcrumb('a step');
  await service.initialize(refuse);
  await vi.waitFor(async () => expect(await stored()).toHaveLength(1));
  const [report] = await stored();
  expect(report).toMatchObject({ eventType: 'platform_error', exceptionType: 'TypeError' });
  expect(report!.extra.place).toBe('decryption thread');
  expect(report!.breadcrumbs).toEqual([expect.stringContaining('a step')]);
  // Another start finds the stored report and must not get the same fault from the host again.
  await new CrashReportService().initialize(refuse);
  expect(await stored()).toHaveLength(1);
});

// The status comes first: 404 fails whatever the body says. With a good status a JSON body can
// still refuse, by success or by a numeric code such as 500, while a text code, plain text or an
// empty body does not.
test.each([
  [200, '{"success":false,"code":1}', false],
  [200, '{"code":0}', true],
  [200, '{"code":500}', false],
  [200, '{"code":"ok"}', true],
  [200, 'thank you', true],
  [201, '', true],
  [404, '{"success":true}', false],
])('status %i with %s is accepted: %s', (status, text, accepted) => {
  expect(isAccepted({ status, text })).toBe(accepted);
});

// A base that is no address gives undefined instead of an error. The path begins with a slash and
// so replaces the prefix of the base.
test.each([
  ['', undefined],
  ['not an address', undefined],
  ['https://watch.test/prefix', 'https://watch.test/api/monitoring/crash'],
])('below "%s" reports go to %s', (base, address) => {
  expect(resolveEndpoint('/api/monitoring/crash', base)).toBe(address);
});
