/*
 * Checks what `composeSettings` makes of good settings files and which message it throws for bad
 * ones.
 */
import { describe, expect, it } from 'vitest';
import { composeSettings, defaultSettings } from './settings';

const local = 'http://127.0.0.1:4181';

describe('settings', () => {
  it('lead to the local service unless the file names another', () => {
    expect(composeSettings({}, local).discovery.resolvers).toEqual([`${local}/dns-query`]);
    const { delivery, discovery, device } = composeSettings(
      { service: 'https://a.example:8443', discovery: { production: ['x.example'] }, device: { sdkLevel: 28 } },
      local,
    );
    expect(delivery.backup).toBe('https://a.example:8443/backup/');
    // Only some parts are compared: `resolvers` has its placeholder filled in by now and no longer
    // equals the default.
    expect(discovery).toMatchObject({ production: ['x.example'], key: defaultSettings.discovery.key });
    expect(device).toEqual({ ...defaultSettings.device, sdkLevel: 28 });
  });

  // Each message is only a piece: `toThrow` with a string looks for a part, so "has the wrong
  // kind" also fits the longer text.
  it.each([
    [{ service: 'a.example' }, 'service must be an address'],
    [{ servcie: 'x' }, 'settings.servcie is not a setting'],
    [{ request: 'x' }, 'settings.request must be an object'],
    [{ request: { host: 1 } }, 'settings.request.host has the wrong kind'],
    [{ speedTests: 'x' }, 'settings.speedTests has the wrong kind'],
    [{ speedTests: [1] }, 'settings.speedTests has the wrong kind'],
  ])('%j: %s', (file, message) => {
    expect(() => composeSettings(file, local)).toThrow(message);
  });
});
