/*
 * Runs in the benchmark page and puts the client's network code, beside bare counterparts, on
 * `window.bench` for the runner to call. The settings, the host link, the server address and the
 * user are set up first, because the calls below work through them. The clock runs inside the
 * page, so the runner's own round trip is not in the result.
 */
import { PictureLoader } from '@/core/foundation/picture_loader';
import { ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { NetHelper } from '@/core/network/net_helper';
import { VideoAPI } from '@/core/services/api/api_video';
import { LocalData } from '@/domain/models/local_data';
import { host, installHost } from '@/platform/host';
import { PageLink } from '@/platform/link/page_link';
import { installSettings } from '@/platform/settings';

const start = JSON.parse(document.getElementById('start')!.textContent!);
installSettings(start.settings);
installHost(new PageLink(`ws://${location.host}/_host/link`).host);
// Of the backup address just scheme, host and port are kept; a path in it is dropped.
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
  /** Puts a file of this many megabytes on the phone. */
  async write(path: string, megabytes: number): Promise<void> {
    for (let at = 0; at < megabytes; at++) {
      const piece = new Uint8Array(1 << 20);
      // `getRandomValues` refuses more than 65,536 bytes at once, so a piece of 1,048,576 bytes is
      // filled in 16 steps.
      for (let start = 0; start < piece.length; start += 65_536)
        crypto.getRandomValues(piece.subarray(start, start + 65_536));
      await host.files.append(path, piece);
    }
  },
  upload: (path: string) =>
    timed(async () => {
      const { code, error } = await VideoAPI.upload(path, () => {});
      // Throwing rejects the timed promise, so a failed upload gives no time at all.
      if (code !== 1) throw new Error(error);
    }),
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
