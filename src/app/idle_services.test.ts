/*
 * Checks that a failing service does not hold up the others, and that the initializer finishes
 * without its optional stores. Both tests replace the reporter with a silent spy and count what
 * reaches it.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { LocalPersistenceService } from '@/core/reserved/local_persistence_service';
import { SecureStorageService } from '@/core/reserved/secure_storage_service';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { type InProcess, startInProcess } from '../../tests/support/in_process';
import { AppErrorHandler } from './app_error_handler';
import { AppInitializer } from './app_initializer';
import { idleServices, startIdleServices } from './idle_services';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  installPhone(createPhone());
});
afterAll(() => client.close());
afterEach(() => vi.restoreAllMocks());

/**
 * Read from the record itself, so a service added there gets its own run of the test below.
 */
const names = Object.keys(idleServices);

test.each(names)('the others start when %s fails', async (failing) => {
  const report = vi.spyOn(AppErrorHandler, 'report').mockReturnValue();
  const started: string[] = [];
  // All entries are replaced, so none of the real services start; the loop under test reads the
  // record only when it is called.
  for (const name of names)
    vi.spyOn(idleServices, name).mockImplementation(async () => {
      // Noted before the throw, so the failing one is in the list too, and the comparison also
      // checks the order.
      started.push(name);
      if (name === failing) throw new Error('the disk is full');
    });
  await startIdleServices();
  expect(started).toEqual(names);
  expect(report).toHaveBeenCalledOnce();
});

test('the device is known without the stores that nothing reads', async () => {
  const report = vi.spyOn(AppErrorHandler, 'report').mockReturnValue();
  for (const store of [LocalPersistenceService.instance, SecureStorageService.instance])
    vi.spyOn(store, 'init').mockRejectedValue(new Error('the disk is full'));
  expect((await AppInitializer.instance.initialize()).guid).toMatch(/^[0-9a-f]{32}$/);
  // One report for each of the two stores that were made to fail.
  expect(report).toHaveBeenCalledTimes(2);
});
