const packetSize = 188;
const packetStart = 0x47;
const firstBoxes = new Set(['styp', 'ftyp', 'moof', 'moov', 'sidx', 'emsg', 'prft']);
/** They hold nothing but other boxes. */
const holders = new Set(['moof', 'traf']);

/**
 * Whether these bytes are a whole piece of film: a transport stream, fragmented MP4 or sound by itself. Looks only at
 * where its packets or boxes begin, so that it costs next to nothing.
 */
export function isFilm(data: Uint8Array): boolean {
  return data[0] === packetStart ? isTransportStream(data) : isSound(data) || isMp4(data);
}

/** It begins with its time. */
const isSound = ([a, b, c]: Uint8Array): boolean => a === 0x49 && b === 0x44 && c === 0x33;

function isTransportStream(data: Uint8Array): boolean {
  for (let at = 0; at < data.length; at += packetSize) if (data[at] !== packetStart) return false;
  return data.length % packetSize === 0;
}

function isMp4({ buffer, byteOffset, length }: Uint8Array): boolean {
  const data = Buffer.from(buffer, byteOffset, length);
  return firstBoxes.has(data.toString('latin1', 4, 8)) && holdsBoxes(data);
}

function holdsBoxes(data: Buffer): boolean {
  const { length } = data;
  for (let at = 0; at < length; ) {
    if (at + 8 > length) return false;
    let size = data.readUInt32BE(at);
    // The last box may reach to the end; a large one has its size behind its name.
    if (size === 0) return true;
    if (size === 1 && at + 16 <= length) size = Number(data.readBigUInt64BE(at + 8));
    if (size < 8 || at + size > length) return false;
    // A player leaves out what it cannot read in here, and says nothing.
    if (holders.has(data.toString('latin1', at + 4, at + 8)) && !holdsBoxes(data.subarray(at + 8, at + size)))
      return false;
    at += size;
  }
  return true;
}
