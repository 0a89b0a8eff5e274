/** What a client and this service must agree on. Every value can be replaced when the service starts. */
export interface ServiceSettings {
  /** Key and IV of name records and playlists, as plain characters. */
  discoveryKey: string;
  discoveryIv: string;
  /** A code that signs any phone in, for tests. Empty: each phone gets a fresh one by text message. */
  fixedCode: string;
  /** Takes a copy of the text messages, which stand on the service's output otherwise. */
  sendText: (phone: string, text: string) => void;
  /** The version offered by the update check; "0.0.0" offers none. */
  publishedVersion: string;
  /** Signs the packages of new versions: an Ed25519 seed in hex. The client knows the key that belongs to it. */
  signingKey: string;
  /** Nothing opens by itself: no splash picture, no pop-ups. */
  quiet: boolean;
}

export const defaultSettings: ServiceSettings = {
  discoveryKey: '3c9a71e0d5b84f26a1e7c39d0b52f8e4',
  discoveryIv: '7d2e94b1c06a3f58',
  fixedCode: '',
  sendText: (phone, text) => console.log(`发给 ${phone} 的短信：${text}`),
  publishedVersion: '0.0.0',
  signingKey: 'caea732d501855b0e59f886a913ff36b3d92feccf3cddd9e685be1b379132c0d',
  quiet: false,
};
