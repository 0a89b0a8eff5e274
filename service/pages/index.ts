/*
 * Answers requests for the web pages: their scripts, styles and media as files, and the pages
 * themselves as a small HTML shell with JSON data inside. servePage tries the file pattern first,
 * then lets findPage turn the address into a Page, and returns false if neither fits, so that the
 * caller can go on. GET draws the page through render; POST runs the page's `press` and sends its
 * new data as JSON. The state lives in the world, and a Page is built anew for each request.
 */
import { readFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { dirname, join } from 'node:path';
import { mediaDirectory } from '../delivery/media_files';
import { Refusal } from '../refusal';
import { header, isRecord, readBody } from '../wire/body';
import { invitationOf } from '../world/people/referrals';
import { GAMES, type Game } from '../world/works/games';
import type { World } from '../world/world';
import { liveRooms, say } from './live_rooms';

interface PagePlace {
  world: World;
  /**
   * The bare origin without a closing slash: servePage compares it with the origin header as it
   * stands, and gameDocument adds the slash itself.
   */
  address: string;
}

interface Page {
  title: string;
  /** Names the script and the style sheet. */
  name: string;
  data: object;
  /** What a press on the page does; gives the page's new data. */
  press?: (given: Record<string, unknown>) => object;
}

const pages = join(dirname(mediaDirectory), 'pages');

const TYPES: Record<string, string> = {
  css: 'text/css; charset=utf-8',
  js: 'text/javascript; charset=utf-8',
  webp: 'image/webp',
  jpg: 'image/jpeg',
  mp4: 'video/mp4',
};

/** Names without dots or empty parts, so that no path leaves its folder. */
const FILE = /^\/pages\/((?:media\/)?)((?:[\w-]+\/)*[\w-]+\.(css|js|webp|jpg|mp4))$/;

function findPage(url: URL, { world, address }: PagePlace): Page | undefined {
  // `/pay/A1` gives folder `pay` and key `A1`; `/help` gives an empty key. Folders may hold a dot
  // for `live.html`. A path that doesn't match leaves the folder undefined and ends in the default
  // case.
  const [, folder, key = ''] = /^\/([\w.]+)(?:\/([\w-]+))?$/.exec(url.pathname) ?? [];
  switch (folder) {
    case 'pay': {
      const order = world.orders.find(key);
      if (!order) return undefined;
      // A function, not a value, because press calls it again after the change and must send the
      // order as it is then. Naming the fields keeps the rest of the order out of the page.
      const data = () => {
        const { price, description, order_number, create_time, pay_time, channel, cancelled } = order;
        return { price, description, order_number, create_time, pay_time, channel, cancelled };
      };
      const press = ({ cancel }: Record<string, unknown>) => {
        if (cancel === true) world.orders.cancel(order);
        else world.orders.pay(order);
        return data();
      };
      return { title: '收银台', name: 'pay', data: data(), press };
    }
    case 'nx': {
      const account = world.accountOfPage(key);
      if (!account) return undefined;
      const data = () => ({ balance: account.nxBalance, username: account.username });
      const press = ({ money }: Record<string, unknown>) => {
        const sum = Number(money);
        // Sums are in fen, so 100 to 1,000,000 means ¥1 to ¥10,000. Fractions and texts that are
        // no number fail the integer test, before the balance is touched.
        if (!Number.isSafeInteger(sum) || sum < 100 || sum > 1_000_000) throw new Refusal(-1, '金额有误');
        account.nxBalance += sum;
        return data();
      };
      return { title: 'NX钱包', name: 'wallet', data: data(), press };
    }
    case 'games': {
      const game = GAMES.find((each) => each.code === key);
      // An unknown code passes `undefined` on, which servePage takes as no page.
      return game && gamePage(game);
    }
    case 'live.html': {
      // The account may be missing here: rooms can still be watched, and say refuses only when
      // somebody without an account wants to speak.
      const account = world.accounts.get(url.searchParams.get('guid') ?? '');
      const press = (given: Record<string, unknown>) => say(world, account, given);
      return { title: '直播', name: 'live', data: { rooms: liveRooms(world) }, press };
    }
    case 'invite': {
      const person = world.findPerson(Number(url.searchParams.get('agent')));
      const data = person && { username: person.username, link: invitationOf(person, address) };
      return data && { title: '邀请', name: 'invite', data };
    }
    case 'chat':
      return { title: '在线客服', name: 'chat', data: {} };
    case 'trial':
      return { title: '网页能力', name: 'trial', data: {} };
    case 'help':
      return { title: '使用指南', name: 'help', data: {} };
    default:
      return undefined;
  }
}

const gamePage = ({ code, name }: Game): Page => ({ title: name, name: `games/${code}`, data: { name } });

/** A game as a text that can be shown without an address of its own. */
export const gameDocument = (game: Game, address: string) => render(gamePage(game), `<base href="${address}/">`);

/** A page is its data and a script that shows it; markup in the data stays text. */
function render({ title, name, data }: Page, head = ''): string {
  const json = JSON.stringify(data).replaceAll('<', '\\u003c');
  // Games have a script each but share one style sheet: `games/tower` loads `games/tower.js` and
  // `games/game.css`.
  const style = name.startsWith('games/') ? 'games/game' : name;
  return `<!doctype html>
<html lang="zh-CN">
<head>
<meta charset="utf-8">${head}
<meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover">
<meta name="referrer" content="no-referrer">
<link rel="icon" href="data:,">
<title>${title} · 云帆</title>
<link rel="stylesheet" href="/pages/page.css">
<link rel="stylesheet" href="/pages/${style}.css">
</head>
<body>
<main></main>
<script type="application/json" id="data">${json}</script>
<script type="module" src="/pages/${name}.js"></script>
</body>
</html>
`;
}

async function serveFile(response: ServerResponse, folder: string, path: string, type: string): Promise<void> {
  // Whatever goes wrong while reading, a missing file included, becomes undefined and is answered
  // with 404.
  const bytes = await readFile(join(folder, path)).catch(() => undefined);
  if (!bytes) {
    response.writeHead(404).end();
    return;
  }
  response.writeHead(200, {
    'content-type': type,
    'content-length': bytes.length,
    // Pictures and films never change under their names.
    'cache-control': folder === mediaDirectory ? 'public, max-age=86400' : 'no-cache',
    // Games may be shown as a text, whose page has no origin.
    'access-control-allow-origin': '*',
  });
  response.end(bytes);
}

/** False when the path names no page. */
export async function servePage(
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
  place: PagePlace,
): Promise<boolean> {
  // `/pages/media/clips/shore.mp4` gives `media/`, `clips/shore.mp4` and `mp4`, read from the
  // media directory; `/pages/games/tiles.js` has an empty first part and is read from the pages
  // folder. TYPES needs an entry for each ending that FILE allows.
  const [, inMedia, path, ending] = FILE.exec(url.pathname) ?? [];
  if (path && ending) {
    await serveFile(response, inMedia ? mediaDirectory : pages, path, TYPES[ending]!);
    return true;
  }
  const page = findPage(url, place);
  if (!page) return false;
  if (request.method !== 'POST') {
    response.writeHead(200, { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' });
    response.end(request.method === 'HEAD' ? undefined : render(page));
    return true;
  }
  const answer = (status: number, value: object) =>
    response.writeHead(status, { 'content-type': 'application/json' }).end(JSON.stringify(value));
  // Only the page itself may press its buttons.
  if (!page.press || header(request, 'origin') !== place.address) {
    answer(403, { error: '请在原页面上操作' });
    return true;
  }
  try {
    // An empty body counts as `{}`, and so does JSON that is no record. On the pay page this means
    // paying, since only `cancel: true` cancels.
    const given: unknown = JSON.parse((await readBody(request, 1 << 16)).toString() || '{}');
    answer(200, page.press(isRecord(given) ? given : {}));
  } catch (error) {
    // Refusals carry a text meant for the reader, and broken JSON gets a general one; other errors
    // go on to the caller of servePage.
    const isExpected = error instanceof Refusal || error instanceof SyntaxError;
    if (!isExpected) throw error;
    answer(400, { error: error instanceof Refusal ? error.message : '请求有误' });
  }
  return true;
}
