import type { Ciphers } from './ciphers';
import type { Files } from './files';
import type { HttpClient } from './http';
import type { Settings } from './settings';
import type { Database, Preferences, SecureStore } from './storage';
import type { NameResolver, System } from './system';

/**
 * Everything that runs on the host. The host's modules satisfy this type and the page's `host` object has it,
 * so a wrong name, argument or result does not compile on either side.
 */
export interface Host {
  settings: SettingsSource;
  http: HttpClient;
  files: Files;
  ciphers: Ciphers;
  preferences: Preferences;
  secureStore: SecureStore;
  database: Database;
  resolver: NameResolver;
  system: System;
}

export interface SettingsSource {
  read(): Promise<Settings>;
}
