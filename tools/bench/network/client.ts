import { PictureLoader } from '@/core/foundation/picture_loader';
import { ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { NetHelper } from '@/core/network/net_helper';
import { LocalData } from '@/domain/models/local_data';
import { installHost } from '@/platform/host';
import { PageLink } from '@/platform/link/page_link';
import { installSettings } from '@/platform/settings';

const start = JSON.parse(document.getElementById('start')!.textContent!);
installSettings(start.settings);
installHost(new PageLink(`ws://${location.host}/_host/link`).host);
ServerConfig.baseUrl = new URL(start.settings.delivery.backup).origin;
SessionStore.localData = LocalData.of({ user_guid: 'b'.repeat(32) });

async function timed(work: () => Promise<unknown>): Promise<number> {
  const began = performance.now();
  await work();
  return performance.now() - began;
}

/** Each answers the milliseconds that it took. */
const bench = {
  call: (path: string, params: object) => timed(() => NetHelper.httpPost({ ...params }, path)),
  /** What a page would do without a request layer. */
  bareCall: (url: string, body: string) =>
    timed(async () => JSON.parse(await (await fetch(url, { method: 'POST', body })).text())),
  picture: (address: string) =>
    timed(async () => {
      const picture = new Image();
      void PictureLoader.showIn(picture, { cache: 'image', address });
      await picture.decode();
    }),
  barePicture: (url: string) =>
    timed(async () => {
      const picture = new Image();
      picture.src = url;
      await picture.decode();
    }),
};
export type Bench = typeof bench;

Object.assign(window, { bench });
