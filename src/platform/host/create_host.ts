import type { IncomingMessage, ServerResponse } from 'node:http';
import { join, resolve } from 'node:path';
import type { Host } from '../contract/host';
import { composeSettings, type Settings } from '../contract/settings';
import { createCiphers } from './ciphers/ciphers';
import { DecryptionPool } from './ciphers/decryption_pool';
import { HostDownloads } from './downloads/host_downloads';
import { FaultLog } from './fault_log';
import { GuestServer } from './guest/guest_server';
import { createHttpClient, type Pass } from './http/http_client';
import { createMissions } from './missions';
import { nameResolver } from './name_resolver';
import { PictureHouse } from './pictures/pictures';
import { PublishedPlaylists } from './playback/published_playlists';
import { HostStreams } from './playback/streams';
import { DataDirectory } from './storage/data_directory';
import { createDatabase } from './storage/database';
import { createFiles } from './storage/files';
import { createPreferences } from './storage/preferences';
import { createSecureStore } from './storage/secure_store';
import { removeUnfinished } from './storage/write_file';
import { createSystem, type SystemOptions } from './system';
import { TextMessages } from './text_messages';

interface HostOptions extends SystemOptions {
  /** Where this phone keeps its files. */
  data: string;
  settings?: Settings;
  pass?: Pass;
}

/** An address below the page's own under which the host hands out bytes. */
export interface Route {
  prefix: `/_host/${string}/`;
  serve(request: IncomingMessage, response: ServerResponse, path: string): Promise<void>;
}

export interface RunningHost {
  modules: Host;
  routes: Route[];
  /** What goes wrong without anybody's call. */
  faults: FaultLog;
  /** Decrypts the pictures that routes serve. */
  decryption: DecryptionPool;
  data: DataDirectory;
  settings: Settings;
  close(): Promise<void>;
}

/** The host's modules, for the door that serves the page and for tests in process. */
export function createHost(options: HostOptions): RunningHost {
  const data = new DataDirectory(resolve(options.data));
  for (const place of ['documents', 'external', 'system']) removeUnfinished(join(data.root, place));
  const settings = options.settings ?? composeSettings({}, 'http://127.0.0.1:9');
  const texts = new TextMessages();
  const http = texts.from(createHttpClient(data, options.pass));
  const database = createDatabase(data);
  const faults = new FaultLog(data.system('faults'));
  const decryption = new DecryptionPool(undefined, (error) => faults.note(error, 'decryption thread'));
  const guests = new GuestServer(data, settings);
  const published = new PublishedPlaylists(http, settings);
  const streams = new HostStreams(data, http, published);
  const preferences = createPreferences(data.system('preferences.json'));
  const downloads = new HostDownloads({
    data,
    http,
    parts: streams.loader,
    published,
    preferences,
    tell: (problem) => faults.note(problem, 'downloads'),
  });
  const pictures = new PictureHouse({ data, database, http, decryption });
  const secureStore = createSecureStore(data.system('secure.json'), data.system('secure.key'));
  const missions = createMissions(http, secureStore, settings.missions.limit);
  const modules: Host = {
    settings: { read: async () => settings },
    http,
    missions: missions.modules,
    files: createFiles(data),
    ciphers: createCiphers(data, decryption),
    pictures: pictures.module,
    preferences,
    secureStore,
    database,
    resolver: nameResolver,
    streams,
    downloads,
    system: createSystem(data, settings.device, texts, options),
    guests: guests.module,
    faults,
  };
  return {
    modules,
    routes: [streams.route, downloads.offline.route, pictures.route],
    faults,
    decryption,
    data,
    settings,
    async close() {
      // First: the next host may start while a payment still has its second.
      database.close();
      await Promise.all([missions.close(), downloads.close()]);
      decryption.close();
      await guests.close();
      await http.close();
    },
  };
}
