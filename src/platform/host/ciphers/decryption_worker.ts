import { Worker } from 'node:worker_threads';
import type { CipherBlock } from '../../contract/ciphers';
import type { DecryptRequest, DecryptResponse } from '../workers/aes_worker';
import { bundleOf } from '../workers/bundle_of';

const startLimit = 15_000;
const answerLimit = 10_000;

/** The thread is gone or silent; what it was asked is still to be done. */
export class WorkerLost extends Error {}

interface Pending {
  resolve: (data: Uint8Array) => void;
  reject: (error: Error) => void;
  timer: NodeJS.Timeout;
}

/** `error` is what the thread threw, if that was its end. */
type OnLost = (worker: DecryptionWorker, error?: Error) => void;

/** One thread that decrypts what it is sent, in that order. */
export class DecryptionWorker {
  private readonly pending = new Map<number, Pending>();
  private requests = 0;
  private lost = false;

  private constructor(
    private readonly thread: Worker,
    private readonly onLost: OnLost,
  ) {
    thread.on('message', (response: DecryptResponse) => this.receive(response));
    thread.on('error', (error) => this.dispose(error.message, error));
    thread.on('exit', () => this.dispose('The thread has ended'));
    // An idle thread must not keep the program running.
    thread.unref();
  }

  static async spawn(position: number, onLost: OnLost): Promise<DecryptionWorker> {
    const thread = new Worker(bundleOf('aes_worker'), { name: `AES_Worker_${position}` });
    let timer: NodeJS.Timeout | undefined;
    try {
      await new Promise((resolve, reject) => {
        timer = setTimeout(() => reject(new WorkerLost('The thread does not start')), startLimit);
        thread.once('message', resolve);
        thread.once('error', reject);
        thread.once('exit', () => reject(new WorkerLost('The thread has ended')));
      });
    } catch (error) {
      void thread.terminate();
      throw error;
    } finally {
      clearTimeout(timer);
    }
    return new DecryptionWorker(thread, onLost);
  }

  /** Fails with `WorkerLost` when the thread is to blame, with any other error when the bytes are. */
  decrypt(block: CipherBlock): Promise<Uint8Array> {
    if (this.lost) return Promise.reject(new WorkerLost('Worker 已释放'));
    return new Promise((resolve, reject) => {
      const id = this.requests++;
      const timer = setTimeout(() => this.dispose('解密超时'), answerLimit);
      this.pending.set(id, { resolve, reject, timer });
      this.thread.postMessage({ id, ...block } satisfies DecryptRequest);
    });
  }

  /** Ends the thread; whatever still waits for it fails. */
  dispose(reason = 'Worker 已释放', error?: Error): void {
    if (this.lost) return;
    this.lost = true;
    void this.thread.terminate();
    this.onLost(this, error);
    for (const { reject, timer } of this.pending.values()) {
      clearTimeout(timer);
      reject(new WorkerLost(reason));
    }
    this.pending.clear();
  }

  private receive({ id, data, error }: DecryptResponse): void {
    const request = this.pending.get(id);
    if (!request) return;
    this.pending.delete(id);
    clearTimeout(request.timer);
    if (data) request.resolve(data);
    else request.reject(new Error(error));
  }
}
