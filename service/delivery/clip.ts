import {
  ALL_FORMATS,
  type AudioCodec,
  BufferSource,
  BufferTarget,
  EncodedAudioPacketSource,
  EncodedPacket,
  EncodedPacketSink,
  EncodedVideoPacketSource,
  FilePathSource,
  Input,
  Mp4OutputFormat,
  Output,
  type VideoCodec,
} from 'mediabunny';

/** Segments are at least this long; each starts with a keyframe. */
const SEGMENT = 2;
/** What browser engines play from MP4 on every system. */
const PLAYABLE: readonly (string | null | undefined)[] = ['avc', 'vp9', 'av1'];
/** Two times closer than this are the same. */
const TINY = 0.0005;

interface Group {
  start: number;
  end: number;
  packets: EncodedPacket[];
}

interface Sound {
  sink: EncodedPacketSink;
  codec: AudioCodec;
  config: AudioDecoderConfig;
  packets: EncodedPacket[];
  /** Seconds that one packet plays. */
  step: number;
}

export interface Span {
  start: number;
  duration: number;
}

/** The packets of a track; those of a file are only counted, and read when somebody sees them. */
async function readPackets(sink: EncodedPacketSink, metadataOnly: boolean): Promise<EncodedPacket[]> {
  const packets: EncodedPacket[] = [];
  for await (const packet of sink.packets(undefined, undefined, { metadataOnly })) packets.push(packet);
  return packets;
}

const whole = async (sink: EncodedPacketSink, packet: EncodedPacket): Promise<EncodedPacket> =>
  packet.isMetadataOnly ? (await sink.getPacket(packet.timestamp))! : packet;

/** Cuts packets, which come in decoding order, before keyframes. */
function cut(packets: EncodedPacket[], end: number): Group[] {
  const groups: Group[] = [];
  for (const packet of packets) {
    const last = groups.at(-1);
    if (!last || (packet.type === 'key' && packet.timestamp - last.start >= SEGMENT - TINY)) {
      if (last) last.end = packet.timestamp;
      groups.push({ start: packet.timestamp, end, packets: [packet] });
    } else last.packets.push(packet);
  }
  return groups;
}

/**
 * A piece of film that can be played in a loop for any length, in segments that need nothing but themselves:
 * each is a small MP4 of its own whose times continue those of the segment before.
 */
export class Clip {
  private constructor(
    readonly width: number,
    readonly height: number,
    readonly duration: number,
    private readonly codec: VideoCodec,
    private readonly config: VideoDecoderConfig,
    private readonly sink: EncodedPacketSink,
    private readonly groups: Group[],
    private readonly sound: Sound | undefined,
  ) {}

  /** Takes bytes, or a file of any size. Fails when it holds no video a browser engine could play from MP4. */
  static async read(film: Uint8Array | string): Promise<Clip> {
    const isFile = typeof film === 'string';
    const source = isFile ? new FilePathSource(film) : new BufferSource(film);
    const input = new Input({ formats: ALL_FORMATS, source });
    const track = await input.getPrimaryVideoTrack();
    const codec = await track?.getCodec();
    const config = await track?.getDecoderConfig();
    if (!track || !codec || !config || !PLAYABLE.includes(codec)) throw new Error('no playable video track');
    const sink = new EncodedPacketSink(track);
    const packets = await readPackets(sink, isFile);
    const end = Math.max(...packets.map((packet) => packet.timestamp + packet.duration));
    return new Clip(
      await track.getDisplayWidth(),
      await track.getDisplayHeight(),
      end,
      codec,
      config,
      sink,
      cut(packets, end),
      await Clip.readSound(input, isFile),
    );
  }

  private static async readSound(input: Input, isFile: boolean): Promise<Sound | undefined> {
    const track = await input.getPrimaryAudioTrack();
    const codec = await track?.getCodec();
    const config = await track?.getDecoderConfig();
    if (!track || !codec || !config) return undefined;
    const sink = new EncodedPacketSink(track);
    const all = await readPackets(sink, isFile);
    const step = all[0]?.duration ?? 0;
    // Encoders begin with a packet of silence and end with a part of one: neither belongs into a loop.
    const packets = all.filter((packet) => packet.timestamp > -TINY && packet.duration > step - TINY);
    return packets.length && step ? { sink, codec, config, packets, step } : undefined;
  }

  /** The segments of a video of this length. */
  spans(length: number): Span[] {
    const spans: Span[] = [];
    for (let index = 0; ; index++) {
      const { start, end } = this.place(index);
      if (start >= length - TINY) return spans;
      spans.push({ start, duration: Math.min(end, length) - start });
    }
  }

  private place(index: number) {
    const group = this.groups[index % this.groups.length]!;
    const shift = Math.floor(index / this.groups.length) * this.duration;
    return { group, shift, start: group.start + shift, end: group.end + shift };
  }

  async segment(index: number, length: number): Promise<Uint8Array> {
    const { group, shift, start, end } = this.place(index);
    const output = new Output({
      format: new Mp4OutputFormat({ fastStart: 'fragmented', minimumFragmentDuration: Number.POSITIVE_INFINITY }),
      target: new BufferTarget(),
    });
    const video = new EncodedVideoPacketSource(this.codec);
    output.addVideoTrack(video);
    const audio = this.sound && new EncodedAudioPacketSource(this.sound.codec);
    if (audio) output.addAudioTrack(audio);
    await output.start();

    // Decoding order differs from showing order: what the last shown picture refers to has to stay.
    const last = group.packets.findLastIndex((packet) => packet.timestamp + shift < length - TINY);
    for (const packet of group.packets.slice(0, last + 1)) {
      const { data, type, timestamp, duration } = await whole(this.sink, packet);
      await video.add(new EncodedPacket(data, type, timestamp + shift, duration), { decoderConfig: this.config });
    }
    if (audio && this.sound) {
      // Sound runs on by its own count, so that no packet is cut or doubled where the pictures start over.
      const { sink, packets, step, config } = this.sound;
      const stop = Math.min(end, length);
      for (let at = Math.ceil(start / step - TINY); at * step < stop - TINY; at++) {
        const { data, type } = await whole(sink, packets[at % packets.length]!);
        await audio.add(new EncodedPacket(data, type, at * step, step), { decoderConfig: config });
      }
    }
    await output.finalize();
    return new Uint8Array(output.target.buffer!);
  }
}
