import { Decoder, Encoder } from '@msgpack/msgpack';
import { type FailureKind, PlatformFailure } from '../contract/failure';

/** What the page may ask of the host over the link. */
export interface HostEnd {
  call(id: number, module: string, method: string, args: unknown[], callbacks: string[]): Promise<Outcome>;
  cancel(id: number, reason: string): void;
}

/** What the host may ask of the page: one of the callbacks of a call that is still running. */
export interface PageEnd {
  callback(id: number, name: string, args: unknown[]): void;
}

export type Outcome = { value: unknown } | { failure: { kind: FailureKind; message: string; status?: number } };

const encoder = new Encoder({ ignoreUndefined: true });
const decoder = new Decoder();

export const serialize = (data: unknown): Uint8Array<ArrayBuffer> => encoder.encode(data);
export const deserialize = (data: ArrayBuffer | Uint8Array): unknown => decoder.decode(data);

export function toOutcome(error: unknown): Outcome {
  const { kind, message, status } = PlatformFailure.of(error);
  return { failure: status === undefined ? { kind, message } : { kind, message, status } };
}
