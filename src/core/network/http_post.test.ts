import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { LocalData } from '@/domain/models/local_data';
import { installHost } from '@/platform/host';
import { createHost, type RunningHost } from '@/platform/host/create_host';
import { type RunningService, startService } from '../../../service/server';
import { NetHelper } from './net_helper';

let service: RunningService;
let phone: RunningHost;
const data = mkdtempSync(join(tmpdir(), 'network-'));
beforeAll(async () => {
  service = await startService();
  phone = createHost({ data });
  installHost(phone.modules);
  ServerConfig.baseUrl = service.address;
  SessionStore.localData = LocalData.of({ user_guid: 'a'.repeat(32) });
});
afterAll(async () => {
  await phone.close();
  await service.close();
  rmSync(data, { recursive: true });
});

it('asks the service and reads its answer', async () => {
  const answer = await NetHelper.httpPost({ category: -1 }, '/video/list');
  expect(answer).toMatchObject({ code: 1, data: { list: expect.any(Array) } });
});
