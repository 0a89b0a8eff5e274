import { PlatformFailure } from '@/platform/contract/failure';
import { host } from '@/platform/host';
import { hideOwnSecrets } from './about_client';

/** A list that waits on the disk until it can be handed on. It is always replaced as a whole. */
export class PendingFile {
  private writing: Promise<void> | undefined;
  private next: Promise<void> | undefined;
  private readonly path: string;

  constructor(name: string) {
    this.path = `/documents/${name}`;
  }

  /** Undefined when there is no file; fails for one that cannot be read, with a `SyntaxError` for one that is no JSON. */
  async read(): Promise<unknown> {
    try {
      return JSON.parse(await host.files.readText(this.path));
    } catch (error) {
      if (error instanceof PlatformFailure && error.kind === 'not_found') return undefined;
      throw error;
    }
  }

  /** One write at a time, with the list as it is by then; calls that arrive meanwhile share the next one. */
  write(list: () => readonly unknown[]): Promise<void> {
    const begin = async () => {
      await this.writing?.catch(() => {});
      this.writing = this.next;
      this.next = undefined;
      await host.files.write(this.path, hideOwnSecrets(JSON.stringify(list())));
    };
    this.next ??= begin();
    return this.next;
  }

  remove(): Promise<void> {
    return host.files.remove(this.path);
  }
}
