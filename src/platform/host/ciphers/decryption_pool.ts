import { type CipherBlock, checkBlock, type DevicePerformanceLevel } from '../../contract/ciphers';
import { decryptBlock } from './decrypt_block';
import { DecryptionWorker, WorkerLost } from './decryption_worker';

const workersOf: Record<DevicePerformanceLevel, number> = { low: 1, medium: 2, high: 3, flagship: 4 };

/** Below this many bytes a picture is decrypted sooner than a thread has been told of it. */
const smallest = 512 * 1024;
const pauseAfterFailure = 30_000;
/** A block that loses this many threads is not given to another one. */
const attempts = 2;

/** Decrypts pictures, the large ones on threads of their own; each is decrypted as a whole. */
export class DecryptionPool {
  private level: DevicePerformanceLevel = 'medium';
  private workers: DecryptionWorker[] = [];
  private next = 0;
  private filling: Promise<void> | undefined;
  private pausedUntil = 0;
  private closed = false;

  constructor(
    private readonly spawn = DecryptionWorker.spawn,
    private readonly onFault: (error: Error) => void = () => {},
  ) {}

  /** Starts the threads, as many as the level allows; true when there is at least one. */
  async initialize(level = this.level): Promise<boolean> {
    this.level = level;
    if (this.workers.length === 0) await this.fill();
    return this.workers.length > 0;
  }

  /** Fails for a key or IV of the wrong length, and for bytes that do not fit the key. */
  async decrypt(block: CipherBlock): Promise<Uint8Array> {
    checkBlock(block);
    if (block.data.length < smallest) return decryptBlock(block);
    const shared = { ...block, data: share(block.data) };
    for (let attempt = 0; attempt < attempts && (await this.initialize()); attempt++) {
      try {
        return await this.nextWorker().decrypt(shared);
      } catch (error) {
        if (!(error instanceof WorkerLost)) throw error;
      }
    }
    // No screen waits for this thread, so a large block may hold it up for a moment.
    return decryptBlock(block);
  }

  close(): void {
    this.closed = true;
    for (const worker of [...this.workers]) worker.dispose();
  }

  /** Brings the threads up to their number, at the start and after one was lost. */
  private async fill(): Promise<void> {
    if (this.closed || Date.now() < this.pausedUntil) return;
    this.filling ??= this.start().finally(() => {
      this.filling = undefined;
    });
    return this.filling;
  }

  private async start(): Promise<void> {
    const lost = (worker: DecryptionWorker, error?: Error) => {
      if (error) this.onFault(error);
      this.workers = this.workers.filter((one) => one !== worker);
      void this.fill();
    };
    while (this.workers.length < workersOf[this.level]) {
      const worker = await this.spawn(this.workers.length, lost).catch(() => undefined);
      if (!worker) break;
      this.workers.push(worker);
      if (this.closed) return worker.dispose();
    }
    if (this.workers.length === 0) this.pausedUntil = Date.now() + pauseAfterFailure;
  }

  private nextWorker(): DecryptionWorker {
    this.next = (this.next + 1) % this.workers.length;
    return this.workers[this.next]!;
  }
}

/** Memory that threads read without a copy; a thread that dies takes nothing with it. */
function share(data: Uint8Array): Uint8Array {
  if (data.buffer instanceof SharedArrayBuffer) return data;
  const shared = new Uint8Array(new SharedArrayBuffer(data.length));
  shared.set(data);
  return shared;
}
