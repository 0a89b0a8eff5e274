import { readFile } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import {
  ALL_FORMATS,
  BufferSource,
  BufferTarget,
  EncodedPacket,
  EncodedPacketSink,
  EncodedVideoPacketSource,
  Input,
  Mp4OutputFormat,
  Output,
} from 'mediabunny';

/** Tells the farthest second that a film can have come to since now, with one to spare. */
export function farthestFrom(second: number): () => number {
  const began = Date.now();
  return () => second + (Date.now() - began) / 1000 + 1;
}

/** One of the service's clips, played over and over until the film is this long. */
export async function filmOf(clip: string, seconds: number): Promise<Buffer> {
  const place = fileURLToPath(new URL(`../../service/media/clips/${clip}.mp4`, import.meta.url));
  const input = new Input({ formats: ALL_FORMATS, source: new BufferSource(await readFile(place)) });
  const track = (await input.getPrimaryVideoTrack())!;
  const decoderConfig = (await track.getDecoderConfig())!;
  const packets: EncodedPacket[] = [];
  for await (const packet of new EncodedPacketSink(track).packets()) packets.push(packet);
  const length = Math.max(...packets.map(({ timestamp, duration }) => timestamp + duration));

  const output = new Output({ format: new Mp4OutputFormat(), target: new BufferTarget() });
  const film = new EncodedVideoPacketSource((await track.getCodec())!);
  output.addVideoTrack(film);
  await output.start();
  for (let start = 0; start < seconds; start += length)
    for (const { data, type, timestamp, duration } of packets)
      await film.add(new EncodedPacket(data, type, start + timestamp, duration), { decoderConfig });
  await output.finalize();
  return Buffer.from(output.target.buffer!);
}
