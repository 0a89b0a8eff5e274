import { PlatformFailure } from '../../contract/failure';

/**
 * Heads the line of a saved playlist that names the hosts which serve the same segments, the preferred one first.
 * Other players take the line for a comment.
 */
export const contentHostsTag = '#CONTENT-HOSTS:';

export interface Place {
  /** Hosts that give the same bytes, the preferred one first. */
  hosts: string[];
  /** What follows behind each host. */
  path: string;
  /** False where the address may give other bytes tomorrow. */
  lasting: boolean;
}

/** A segment or an initialisation section, as the playlist names it. */
export interface Part extends Place {
  /** The pieces behind it cannot be read without it. */
  isHead?: true;
  key?: { place: Place; iv: Buffer };
}

export interface Playlist {
  /** For the player: no keys, and each part under its number. */
  text: string;
  parts: Part[];
  /** What the first picture needs. */
  opening: Part[];
}

const attribute = (line: string, name: string): string | undefined => {
  const match = new RegExp(`[:,]\\s*${name}=(?:"([^"]*)"|([^,]*))`).exec(line);
  return match?.[1] ?? match?.[2];
};

/** Without an IV of its own a segment takes its sequence number. */
function readIv(text: string | undefined, sequence: number): Buffer {
  const digits = text?.replace(/^0x/i, '') ?? sequence.toString(16);
  return Buffer.from(digits.padStart(32, '0').slice(-32), 'hex');
}

/**
 * Reads a media playlist. `variant` gives the address under which the player finds another playlist, for the
 * master playlists that name several.
 */
export function readPlaylist(text: string, base: string, variant: (address: string) => string): Playlist {
  const lines = text.split(/\r?\n/);
  if (lines[0]?.trim() !== '#EXTM3U') throw new PlatformFailure('bad_response', 'This is no playlist');
  const hosts =
    lines
      .find((line) => line.startsWith(contentHostsTag))
      ?.slice(contentHostsTag.length)
      .split(' ') ?? [];
  const parts: Part[] = [];
  let map: Part | undefined;
  let first: Part | undefined;
  let key: { place: Place; iv?: string } | undefined;
  let sequence = 0;

  /** Where lengths are told, a line without one names nothing that plays. */
  const tellsLengths = text.includes('#EXTINF');
  let isDue = false;

  const find = (uri: string): Place => {
    if (/^\/(?!\/)/.test(uri) && hosts.length > 0) return { hosts, path: uri.slice(1), lasting: true };
    const address = URL.canParse(uri, base) ? new URL(uri, base) : undefined;
    if (!address || !/^https?:$/.test(address.protocol))
      throw new PlatformFailure('bad_response', 'A playlist names something that is not on the network');
    const own = hosts.find((host) => uri.startsWith(host));
    if (own === undefined)
      return { hosts: [address.origin], path: address.href.slice(address.origin.length), lasting: false };
    return { hosts, path: uri.slice(own.length), lasting: true };
  };
  const add = (uri: string): Part => {
    const part: Part = find(uri);
    if (key) part.key = { place: key.place, iv: readIv(key.iv, sequence) };
    parts.push(part);
    return part;
  };

  const written = lines.flatMap((raw, index) => {
    const line = raw.trim();
    if (line === '' || line.startsWith(contentHostsTag)) return [];
    if (line.startsWith('#EXT-X-MEDIA-SEQUENCE:')) sequence = Number.parseInt(line.split(':')[1]!, 10) || 0;
    if (line.startsWith('#EXT-X-KEY:')) {
      const method = attribute(line, 'METHOD');
      if (method !== 'AES-128' && method !== 'NONE')
        throw new PlatformFailure('bad_response', `No player for the cipher ${method}`);
      key = method === 'NONE' ? undefined : { place: find(attribute(line, 'URI') ?? ''), iv: attribute(line, 'IV') };
      return [];
    }
    if (line.startsWith('#EXT-X-MAP:')) {
      const part = add(attribute(line, 'URI') ?? '');
      part.isHead = true;
      if (!first) map = part;
      return [line.replace(/URI="[^"]*"/, `URI="${parts.length - 1}"`)];
    }
    if (line.startsWith('#EXTINF')) isDue = true;
    if (line.startsWith('#')) return [line];
    if (lines[index - 1]?.startsWith('#EXT-X-STREAM-INF')) return [variant(new URL(line, base).href)];
    if (tellsLengths && !isDue) return [];
    isDue = false;
    const part = add(line);
    first ??= part;
    sequence++;
    return [String(parts.length - 1)];
  });
  return { text: `${written.join('\n')}\n`, parts, opening: [map, first].filter((part) => part !== undefined) };
}
