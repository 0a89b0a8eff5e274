const marker = 'YFN_QR_LOGIN_V1';

/** What the code of an identity card says: which account, and the signature that signs another device in. */
export class IdentityCardQrPayload {
  constructor(
    readonly guid: string,
    readonly signature: string,
  ) {}

  encode(): string {
    return [marker, ...[this.guid, this.signature].map(encodeURIComponent)].join('|');
  }

  static tryDecode(text: string): IdentityCardQrPayload | undefined {
    const read = readCard(text);
    return typeof read === 'string' ? undefined : read;
  }
}

/** The fields as they were before they were written; undefined when they are damaged. */
function decoded(field: string): string | undefined {
  try {
    return decodeURIComponent(field).trim();
  } catch {
    return undefined;
  }
}

/** `invalid` is no card, or one without a signature; `damaged` was one. */
export function readCard(text: string): IdentityCardQrPayload | 'invalid' | 'damaged' {
  if (!text.startsWith(`${marker}|`)) return 'invalid';
  const parts = text.split('|');
  const [, guid = '', signature = ''] = parts.map(decoded);
  if (parts.length < 3 || (parts.length === 3 && decoded(parts[2]!) === '')) return 'invalid';
  return parts.length === 3 && guid !== '' && signature !== '' ? new IdentityCardQrPayload(guid, signature) : 'damaged';
}
