// Shows what the local service has to offer, without the client: covers side by side, and films that play.
//
//   node tools/media/show.mjs [port]
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { rolldown } from 'rolldown';
import { root } from '../setup.mjs';

/** The service's own modules, bundled because Node does not read TypeScript. */
async function load() {
  // Below the root and not in the system's temporary folder, because packages stay outside the
  // bundle and Node looks for them from the importing file upwards. `dist` must exist already:
  // mkdtempSync makes only the last folder.
  const folder = mkdtempSync(join(root, 'dist/show-'));
  // Both entries go through one bundle, so a module that they share is loaded once and keeps one
  // state. Their keys become the names of the files that are imported below.
  const bundle = await rolldown({
    input: { content: join(root, 'service/content/index.ts'), delivery: join(root, 'service/delivery/index.ts') },
    platform: 'node',
    external: /^[^./]/,
  });
  await bundle.write({ dir: folder, format: 'esm' });
  const read = (name) => import(pathToFileURL(join(folder, `${name}.js`)).href);
  // Spread into one object, so the caller need not know which module exports what; for a name in
  // both, delivery wins.
  const modules = { ...(await read('content')), ...(await read('delivery')) };
  // Both imports have finished by now and Node runs them from memory, so the files can go.
  rmSync(folder, { recursive: true });
  return modules;
}

const { Delivery, longVideos, shortVideos } = await load();
/**
 * One object for the whole run: the server offers it each request first, and its `films` also
 * answer for the playlists.
 */
const delivery = new Delivery({ discoveryKey: '0'.repeat(32), discoveryIv: '0'.repeat(16) });

/**
 * Expects whole seconds and knows no hours: 125 gives 2:05, 3725 gives 62:05.
 */
const length = (seconds) => `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
/**
 * 万 is ten thousand: 9999 stays as it is, 12345 becomes 1.2万.
 */
const plays = (count) => (count < 10_000 ? `${count}` : `${(count / 10_000).toFixed(1)}万`);
/**
 * The picture gets no src, since the cover arrives encrypted: the page's script fetches
 * data-cover, derives key and IV from the file name up to its first underscore, and shows the
 * result as a blob. A price of 1900 reads ¥19; zero or none leaves the tag out.
 */
const card = ({ hash, image, title, played, duration, price }) => `
  <a href="#${hash}"><span><img data-cover="/${image}_2.f1d" alt=""><i>▶ ${plays(played)}</i><b>${length(duration)}</b>
  ${price ? `<em>¥${price / 100}</em>` : ''}</span>${title}</a>`;

/**
 * Both lists need at least one film, because the script starts with the first of each. The players
 * are muted so that browsers let them start without a click; a clicked card changes the hash,
 * which switches only the wide one.
 */
const page =
  () => `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><title>片库</title><link rel="icon" href="data:,">
<style>
  body { margin: 24px auto; max-width: 1240px; padding: 0 16px; font: 14px/1.45 system-ui, sans-serif; color: #1d1d1f; }
  section { display: grid; grid-template-columns: repeat(5, 1fr); gap: 18px 12px; margin-bottom: 32px; }
  section.tall { grid-template-columns: repeat(8, 1fr); }
  a { color: inherit; text-decoration: none; }
  span { position: relative; display: block; margin-bottom: 6px; aspect-ratio: 16/9; border-radius: 10px; overflow: hidden; background: #eee; }
  .tall span { aspect-ratio: 9/14; }
  img { width: 100%; height: 100%; object-fit: cover; }
  span::after { content: ''; position: absolute; inset: 60% 0 0; background: linear-gradient(#0000, #0009); }
  i, b, em { position: absolute; z-index: 1; bottom: 6px; font: 12px system-ui; color: #fff; }
  i { left: 8px; } b { right: 8px; } em { top: 6px; right: 8px; bottom: auto; padding: 1px 6px; border-radius: 9px; background: #e5392f; }
  #players { display: flex; gap: 16px; justify-content: center; margin-bottom: 32px; }
  video { height: 420px; border-radius: 14px; background: #000; }
</style>
<div id="players"><video controls muted></video><video controls muted></video></div>
<section>${longVideos.slice(0, 50).map(card).join('')}</section><section class="tall">${shortVideos.map(card).join('')}</section>
<script type="module">
  import Hls from '/hls.mjs';
  const aes = async (name, bytes) => {
    const text = new TextEncoder().encode(name.repeat(4));
    const key = await crypto.subtle.importKey('raw', text.slice(0, 32), 'AES-CBC', false, ['decrypt']);
    return crypto.subtle.decrypt({ name: 'AES-CBC', iv: text.slice(0, 16) }, key, bytes);
  };
  for (const img of document.querySelectorAll('[data-cover]')) {
    const { cover } = img.dataset;
    const bytes = await (await fetch(cover)).arrayBuffer();
    img.src = URL.createObjectURL(new Blob([await aes(cover.split('/').pop().split('_')[0], bytes)]));
  }
  const [tall, wide] = document.querySelectorAll('video');
  const play = (video, hash) => {
    video.hls?.destroy();
    video.hls = new Hls();
    video.hls.loadSource('/playlist/' + hash);
    video.hls.attachMedia(video);
    video.play();
  };
  play(tall, '${shortVideos[0].hash}');
  play(wide, '${longVideos[0].hash}');
  addEventListener('hashchange', () => { play(wide, location.hash.slice(1)); scrollTo({ top: 0, behavior: 'smooth' }); });
</script></html>`;

const send = (response, type, body) => response.writeHead(200, { 'content-type': type }).end(body);
const server = createServer(async (request, response) => {
  const path = request.url.split('?')[0];
  // A true answer means that the request is taken, so nothing more may be written to the response.
  if (delivery.answer(request, response, path)) return;
  // The playlist branch cuts ten characters, the length of '/playlist/', and looks up the rest as
  // a film's hash.
  if (path === '/') send(response, 'text/html', page());
  else if (path === '/hls.mjs')
    send(response, 'text/javascript', readFileSync(join(root, 'node_modules/hls.js/dist/hls.mjs')));
  else if (delivery.films.has(path.slice(10)))
    send(response, 'application/vnd.apple.mpegurl', await delivery.films.playlist(path.slice(10)));
  else response.writeHead(404).end();
});
server.listen(Number(process.argv[2] ?? 0), '127.0.0.1', () => {
  // Without an argument the port is 0 and the system picks a free one, known only once the server
  // listens.
  console.log(`http://127.0.0.1:${server.address().port}/`);
});
