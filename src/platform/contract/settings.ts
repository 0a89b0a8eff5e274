import type { DeviceInformation } from './system';

/**
 * What this build is told about the world around it. `npm start -- --settings FILE` replaces any of it;
 * `{service}` stands for the address of the local service.
 */
export interface Settings {
  /** How the client finds a server. */
  discovery: {
    /** Names whose TXT records announce the servers. */
    production: string[];
    test: string[];
    /** The server of the "IP直连" environment: host and port, with or without a scheme. */
    direct: string;
    /** DNS-over-HTTPS resolvers; the query is appended. */
    resolvers: string[];
    /** AES key and IV of the TXT answers and of playlists. */
    key: string;
    iv: string;
  };
  request: {
    /** The `host` header of every API call. */
    host: string;
    /** The `Request-Key` header of a device without an id. */
    defaultKey: string;
  };
  /** Requests that must not arrive twice; in milliseconds. */
  missions: {
    /** The service may still carry one out for so long after it was sent. */
    limit: number;
    /** So long a person looks at a spinner. */
    patience: number;
  };
  delivery: {
    /** Serves pictures, playlists and segments while the configured hosts are down. */
    backup: string;
  };
  /** What tells whether the network is there and how fast it is: host names to look up, or addresses to connect to. */
  probes: { quality: string; offline: string[] };
  /** Files for the one speed test of the downloads. */
  speedTests: string[];
  /** For the log; only `debugTools`, the page for choosing a server, changes what the client does. */
  environment: {
    stage: 'dev' | 'test' | 'staging' | 'production';
    baseUrl: string;
    backupDomains: string[];
    certificates: 'permissive' | 'pinned' | 'strict';
    proxy: boolean;
    debugTools: boolean;
  };
  /** The outside chat site of customer service; its address already has a query. */
  customerService: string;
  /** What the lottery's sample pages show. */
  lottery: { picture: string; product: string };
  /** Where crash reports and measurements go; empty: nowhere. */
  monitoring: string;
  /** What the phone says of itself; an empty system version is that of this computer. */
  device: Omit<DeviceInformation, 'identifier'>;
}

export const defaultSettings: Settings = {
  discovery: {
    production: ['api.lumacast.test'],
    test: ['test.lumacast.test'],
    direct: '{service}',
    resolvers: ['{service}/dns-query'],
    key: '3c9a71e0d5b84f26a1e7c39d0b52f8e4',
    iv: '7d2e94b1c06a3f58',
  },
  request: { host: 'api.lumacast.test', defaultKey: '5b0e7c1f94d2a863' },
  missions: { limit: 120_000, patience: 10_000 },
  delivery: { backup: '{service}/backup/' },
  probes: { quality: '{service}', offline: ['{service}'] },
  speedTests: ['{service}/speed/1', '{service}/speed/2', '{service}/speed/3'],
  environment: {
    stage: 'test',
    baseUrl: '',
    backupDomains: [],
    certificates: 'strict',
    proxy: true,
    debugTools: false,
  },
  customerService: '{service}/chat?site=app',
  lottery: {
    picture: '{service}/pages/media/covers/headphones.webp',
    product: '{service}/pages/media/covers/headphones.webp',
  },
  monitoring: '',
  device: {
    brand: 'lumacast',
    model: 'Desktop',
    hardware: 'sm8550',
    buildId: 'LC1',
    sdkLevel: 34,
    osVersion: '',
    locale: 'zh_CN',
    packageName: 'com.lumacast.android',
    version: '1.0.0',
    certificate: 'f83a5c5dc237fbb6ec271f3fbdaaac0f68bf2e91b7afec412745b4a76b81604b',
    installChannel: { tid: '0', agent: '0' },
  },
};

/** What a settings file may hold: an address in place of the local service's, and any of the settings. */
export type SettingsFile = { service?: string } & {
  [Group in keyof Settings]?: Settings[Group] extends object ? Partial<Settings[Group]> : Settings[Group];
};

type Json = null | boolean | number | string | Json[] | { [key: string]: Json };

/** The defaults with what a settings file says in their place. */
export function composeSettings(file: unknown, localService: string): Settings {
  const { service: named = localService, ...changes } = (file ?? {}) as { service?: unknown };
  // As a browser shows it.
  const service = typeof named === 'string' ? named.replace(/\/$/, '') : named;
  if (typeof service !== 'string' || !/^https?:\/\/[\w.:[\]-]+$/.test(service))
    throw new Error('service must be an address such as https://example.com');
  const merge = (base: Json, over: Json | undefined, path: string): Json => {
    if (over === undefined) return base;
    if (base !== null && typeof base === 'object' && !Array.isArray(base)) {
      if (over === null || typeof over !== 'object' || Array.isArray(over))
        throw new Error(`${path} must be an object`);
      const unknown = Object.keys(over).find((key) => !(key in base));
      if (unknown) throw new Error(`${path}.${unknown} is not a setting`);
      return Object.fromEntries(
        Object.entries(base).map(([key, value]) => [key, merge(value, over[key], `${path}.${key}`)]),
      );
    }
    const isList = Array.isArray(over) && over.every((one) => typeof one === 'string');
    if (typeof over !== typeof base || isList !== Array.isArray(base))
      throw new Error(`${path} has the wrong kind of value`);
    return over;
  };
  const composed = merge(defaultSettings as unknown as Json, changes as Json, 'settings');
  return JSON.parse(JSON.stringify(composed).replaceAll('{service}', service)) as Settings;
}
