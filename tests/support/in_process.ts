import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { UserAPI } from '@/core/services/api/api_user';
import { StorageService } from '@/core/services/storage_service';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { UpdateUser } from '@/core/state/user_bloc';
import { LocalData } from '@/domain/models/local_data';
import { User } from '@/domain/models/user';
import { composeSettings, type Settings } from '@/platform/contract/settings';
import { installHost } from '@/platform/host';
import { createHost, type RunningHost } from '@/platform/host/create_host';
import { createPhone, type SimulatedPhone } from '@/platform/page/phone';
import { installSettings } from '@/platform/settings';
import { type ServiceOptions, startService } from '../../service/server';
import { ServiceDoor } from './service_door';

export interface InProcess {
  /** The address of the local service. */
  service: string;
  door: ServiceDoor;
  host: RunningHost;
  /** Where the phone keeps its files. */
  data: string;
  /** Replaces settings, as a settings file would. */
  configure(changes: { [Group in keyof Settings]?: Partial<Settings[Group]> }): void;
  /** Ends the host and starts it again on the same files, with the settings of now. */
  restartHost(): Promise<void>;
  close(): Promise<void>;
}

/** Tells the client who is signed in, as its start does. */
export async function signIn(): Promise<User> {
  const person = User.fromJson((await UserAPI.getInfo()).data!.user);
  BlocObj.user.add(new UpdateUser(person));
  return person;
}

/** A phone whose client can start anew: it finds out again whom the device belongs to. */
export const phoneThatRestarts = (): SimulatedPhone =>
  createPhone({
    device: {
      restart: async () => {
        await StorageService.loadLocalData();
        await UserSessionService.signIn();
      },
    },
  });

/** The client's logic with its host in the test's own process, signed in at a service of its own. */
export async function startInProcess(options?: ServiceOptions): Promise<InProcess> {
  const data = await mkdtemp(join(tmpdir(), 'lumacast-'));
  const service = await startService(options);
  let settings = composeSettings({}, service.address);
  const configure: InProcess['configure'] = (changes) => {
    settings = composeSettings(changes, service.address);
    installSettings(settings);
  };
  configure({});
  let host = createHost({ data, settings });
  installHost(host.modules);
  ServerConfig.baseUrl = service.address;
  ServerConfig.deviceId = 'd'.repeat(32);
  SessionStore.localData = LocalData.of({ user_guid: 'a'.repeat(32) });
  return {
    service: service.address,
    door: new ServiceDoor(service.address),
    get host() {
      return host;
    },
    data,
    configure,
    async restartHost() {
      await host.close();
      host = createHost({ data, settings });
      installHost(host.modules);
    },
    async close() {
      await host.close();
      await service.close();
      // What the client still writes may come in between.
      await rm(data, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}
