import type { Ciphers } from './ciphers';
import type { Downloads } from './downloads';
import type { Faults } from './faults';
import type { Files } from './files';
import type { Guests } from './guests';
import type { HttpClient } from './http';
import type { Missions } from './missions';
import type { Pictures } from './pictures';
import type { Settings } from './settings';
import type { Database, Preferences, SecureStore } from './storage';
import type { Streams } from './streams';
import type { NameResolver, System } from './system';

/**
 * Everything that runs on the host. The host's modules satisfy this type and the page's `host` object has it,
 * so a wrong name, argument or result does not compile on either side.
 */
export interface Host {
  settings: SettingsSource;
  http: HttpClient;
  missions: Missions;
  files: Files;
  ciphers: Ciphers;
  pictures: Pictures;
  preferences: Preferences;
  secureStore: SecureStore;
  database: Database;
  resolver: NameResolver;
  streams: Streams;
  downloads: Downloads;
  system: System;
  guests: Guests;
  faults: Faults;
}

interface SettingsSource {
  read(): Promise<Settings>;
}
