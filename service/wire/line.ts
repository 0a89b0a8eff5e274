import type { ServerResponse } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';

type Chunk = string | Uint8Array;
type Done = () => void;

/** About as much as a packet carries. */
const PACKET = 1400;
/** A fast line takes more at once than a timer could count in packets. */
const TURN = 5;

/** The line to the client, which all answers share: each sends a piece and waits for its next turn. */
export class Line {
  /** Bytes in a millisecond; 0 knows no limit. */
  private speed = 0;
  private freeAt = 0;

  get isSlow(): boolean {
    return this.speed > 0;
  }

  setSpeed(kilobits: number): void {
    this.speed = kilobits / 8;
    this.freeAt = 0;
  }

  /** Resolves with the size of the next piece once the line has carried it. */
  async carry(left: number): Promise<number> {
    if (!this.isSlow) return left;
    const size = Math.min(left, Math.max(PACKET, Math.round(this.speed * TURN)));
    const now = performance.now();
    this.freeAt = Math.max(now, this.freeAt) + size / this.speed;
    await wait(this.freeAt - now);
    return size;
  }
}

/** Sends what is written to this answer as fast as the line allows, and the first of it only after `hold` ms. */
export function pace(response: ServerResponse, line: Line, hold = 0): void {
  const write = response.write.bind(response) as (bytes: Buffer) => boolean;
  const end = response.end.bind(response) as () => ServerResponse;
  let sent: Promise<unknown> | undefined;

  const send = async (chunk: Chunk) => {
    const bytes = Buffer.from(chunk as Uint8Array);
    for (let at = 0; at < bytes.length && !response.destroyed; ) {
      const size = await line.carry(bytes.length - at);
      write(bytes.subarray(at, at + size));
      at += size;
    }
  };
  const after = (work: () => unknown) => {
    sent = (sent ?? wait(hold)).then(work);
  };

  response.write = ((chunk: Chunk, ...more: unknown[]) => {
    after(() => send(chunk));
    after(() => {
      response.emit('drain');
      (more.at(-1) as Done | undefined)?.();
    });
    return false;
  }) as typeof response.write;
  response.end = ((chunk?: Chunk) => {
    if (chunk !== undefined) after(() => send(chunk));
    after(end);
    return response;
  }) as typeof response.end;
}
