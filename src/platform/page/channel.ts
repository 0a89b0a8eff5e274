import { PlatformFailure } from '../contract/failure';
import type { MethodChannel } from '../contract/phone';
import type { SimulatedPhone } from './phone';

export type ClientCall = (method: string, args?: unknown) => Promise<unknown>;

/** A native component beside the client: it answers calls, and calls the client back through `client`. */
export type NativeComponent = (phone: SimulatedPhone, client: ClientCall) => Record<string, (args: unknown) => unknown>;

export class Channel implements MethodChannel {
  private handler: ((method: string, args: unknown) => unknown) | undefined;
  private readonly methods: Record<string, (args: unknown) => unknown>;

  constructor(
    private readonly phone: SimulatedPhone,
    private readonly name: string,
    component: NativeComponent | undefined,
  ) {
    this.methods = component?.(phone, this.callClient) ?? {};
  }

  /** What the component sends to the client; nobody there is an empty answer. */
  readonly callClient = async (method: string, args?: unknown): Promise<unknown> => this.handler?.(method, args);

  async invoke<T>(method: string, args?: unknown): Promise<T> {
    this.phone.note('channel', { channel: this.name, method, args });
    if (!Object.hasOwn(this.methods, method))
      throw new PlatformFailure('not_found', `${this.name} has no method ${method}`);
    return (await this.methods[method]!(args)) as T;
  }

  handle(handler: ((method: string, args: unknown) => unknown) | undefined): void {
    this.handler = handler;
  }
}
