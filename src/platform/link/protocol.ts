import { Decoder, Encoder, ExtensionCodec } from '@msgpack/msgpack';
import { type FailureKind, PlatformFailure } from '../contract/failure';

/** What the page may ask of the host over the link. */
export interface HostEnd {
  /**
   * `callbacks` names the functions that the last argument had on the page; it is null when that argument
   * held neither functions nor a signal.
   */
  call(id: number, module: string, method: string, args: unknown[], callbacks: string[] | null): Promise<unknown>;
  cancel(id: number, reason: string): void;
  /** Any answer shows that the host is alive. */
  ping(): Promise<void>;
}

/** What the host may ask of the page. */
export interface PageEnd {
  /** One of the functions of a call that is still running; resolves when the page is done with it. */
  callback(id: number, name: string, args: unknown[]): Promise<void>;
}

/** The code with which the host ends the link of a page when another one has taken its phone. */
export const takenAway = 4001;

/** Bytes of one message; whatever is larger goes by an address. */
export const largestMessage = 64 * 1024 * 1024;

/** Errors keep their kind on the way across. */
const extensionCodec = new ExtensionCodec();
extensionCodec.register({
  type: 1,
  encode(value) {
    if (!(value instanceof Error)) return null;
    const { kind, message, status } = PlatformFailure.of(value);
    return encoder.encode([kind, message, status]);
  },
  decode(data) {
    const [kind, message, status] = new Decoder().decode(data) as [FailureKind, string, number | null];
    return new PlatformFailure(kind, message, status ?? undefined);
  },
});
const encoder = new Encoder({ extensionCodec, ignoreUndefined: true });
const decoder = new Decoder({ extensionCodec });

export function serialize(data: unknown): Uint8Array<ArrayBuffer> {
  const message = encoder.encode(data);
  if (message.byteLength > largestMessage)
    throw new PlatformFailure('refused', 'Too large for the link: the host serves such bytes under an address');
  return message;
}

export const deserialize = (data: ArrayBuffer | Uint8Array): unknown => decoder.decode(data);
