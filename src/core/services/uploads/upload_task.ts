import { appLog } from '@/core/utils/log_service';
import { decodeObject, intText, isObject, type JsonObject } from '@/domain/parse';
import { host } from '@/platform/host';

export const chunkSize = 2 * 1024 * 1024;

export interface Chunk {
  readonly index: number;
  readonly start: number;
  /** After its last byte. */
  readonly end: number;
  /** The service has it. */
  uploaded: boolean;
}

const placeOf = (md5: string) => `/temporary/chunked_upload_${md5}.json`;

/** A file on its way to the service, kept on the disk so that it goes on after whatever has happened. */
export class UploadTask {
  private writing: Promise<void> | undefined;
  private isStale = false;

  constructor(
    /** Where the file lies now. */
    readonly filePath: string,
    readonly fileMd5: string,
    readonly fileSize: number,
    readonly uploadId: string,
    readonly chunks: readonly Chunk[] = cut(fileSize),
  ) {}

  /** What an earlier start has sent of the same file; undefined when that can't be told. */
  static async load(filePath: string, md5: string, size: number): Promise<UploadTask | undefined> {
    const record = decodeObject(await host.files.readText(placeOf(md5)).catch(() => ''));
    if (!record || intText(record.fileSize) !== size || !Array.isArray(record.chunks)) return undefined;
    const sent = new Set(record.chunks.filter(isSent).map((chunk) => intText(chunk.index)));
    const whole = cut(size);
    if (record.chunks.length !== whole.length) return undefined;
    for (const chunk of whole) chunk.uploaded = sent.has(chunk.index);
    return new UploadTask(filePath, md5, size, String(record.uploadId ?? ''), whole);
  }

  get missing(): Chunk[] {
    return this.chunks.filter(({ uploaded }) => !uploaded);
  }

  get bytesSent(): number {
    return this.chunks.reduce((sum, { start, end, uploaded }) => sum + (uploaded ? end - start : 0), 0);
  }

  /** Chunks that arrive while the record is being written are in the next one. */
  async save(): Promise<void> {
    this.isStale = true;
    this.writing ??= this.write().finally(() => {
      this.writing = undefined;
    });
    await this.writing;
  }

  /** Resolves when nothing is being written any more. */
  async settled(): Promise<void> {
    await this.writing;
  }

  async forget(): Promise<void> {
    this.isStale = false;
    await this.settled();
    await host.files.remove(placeOf(this.fileMd5)).catch(() => {});
  }

  private async write(): Promise<void> {
    const { filePath, fileMd5, fileSize, chunks, uploadId } = this;
    while (this.isStale) {
      this.isStale = false;
      await host.files
        .write(placeOf(fileMd5), JSON.stringify({ filePath, fileMd5, fileSize, chunks, uploadId }))
        .catch((error: unknown) => appLog(`[ChunkedUpload] 保存任务状态失败: ${error}`));
    }
  }
}

const isSent = (chunk: unknown): chunk is JsonObject => isObject(chunk) && chunk.uploaded === true;

const cut = (size: number): Chunk[] =>
  Array.from({ length: Math.ceil(size / chunkSize) }, (_, index) => ({
    index,
    start: index * chunkSize,
    end: Math.min((index + 1) * chunkSize, size),
    uploaded: false,
  }));
