import type { NativeComponent } from './channel';

/** Takes an update package; the phone's frame shows the installer. */
const install: NativeComponent = (phone) => ({
  async installApk(args) {
    const path = String((args as { apkPath?: unknown } | undefined)?.apkPath ?? '');
    if (!path || (await phone.permission('install')) !== 'granted') return '';
    void phone.ask('install', { path }, undefined);
    return 'ok';
  },
});

/** The floating menu of games; the frame draws it while `gameMenu` is set. */
const gameOverlay: NativeComponent = (phone, client) => ({
  show: () => {
    phone.gameMenu.value = client;
  },
  hide: () => {
    phone.gameMenu.value = undefined;
  },
  forceRepaint: () => {},
});

export const nativeComponents: Record<string, NativeComponent> = {
  'com.lumacast.android/install': install,
  'com.lumacast/game_overlay': gameOverlay,
};
