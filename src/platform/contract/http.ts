import type { CallOptions } from './call';

export interface HttpTimeouts {
  /** Milliseconds until the connection stands. */
  connect?: number;
  /** Milliseconds for sending the whole body. */
  send?: number;
  /** Milliseconds until the reply's head; `receive` unless said otherwise. */
  head?: number;
  /** Milliseconds without any byte of the reply. */
  receive?: number;
  /** Milliseconds for everything together. */
  total?: number;
}

export type HttpPart =
  | { name: string; value: string }
  | { name: string; filename: string; type?: string; file: string }
  | { name: string; filename: string; type?: string; bytes: Uint8Array };

export type HttpBody =
  | string
  | Uint8Array
  /** A file of the phone, or a range of it, sent in pieces straight from the disk. */
  | { file: string; offset?: number; length?: number; pieceSize?: number }
  | { parts: HttpPart[] };

export interface HttpRequest {
  url: string;
  method?: 'GET' | 'POST' | 'HEAD' | 'PUT' | 'DELETE';
  /** Any header, `host` included. */
  headers?: Record<string, string>;
  body?: HttpBody;
  timeouts?: HttpTimeouts;
  /** A reply with more bytes is given up as a `bad_response`. What is held in memory has a limit in any case. */
  largest?: number;
  /** Follow redirects. Never done with a body: it may pay for something, or be meant for this server alone. */
  redirects?: boolean;
  /**
   * How the reply's body comes back. `stream` hands it to `onChunk`;
   * `{ file }` writes it there and renames it into place when it is whole.
   */
  answer?: 'text' | 'bytes' | 'stream' | { file: string; append?: boolean };
}

export interface HttpReply {
  status: number;
  /** Names in lower case. */
  headers: Record<string, string>;
  text?: string;
  bytes?: Uint8Array;
  /** Bytes of the body that were received. */
  length: number;
}

export interface HttpOptions extends CallOptions {
  /** The connection stands and the request leaves: from here on it may arrive. */
  onStart?: () => void;
  /** Bytes sent, and the whole length, or -1 where it is not known. */
  onSent?: (sent: number, total: number) => void;
  onReceived?: (received: number, total: number) => void;
  /** Called with the reply's head before any chunk. */
  onHead?: (status: number, headers: Record<string, string>) => void;
  onChunk?: (chunk: Uint8Array) => void;
}

/** Replies come back whatever their status is; only transport failures are thrown. */
export interface HttpClient {
  request(request: HttpRequest, options?: HttpOptions): Promise<HttpReply>;
}
