const zero = '00000000-0000-0000-0000-000000000000';

export class GuidError extends Error {
  override readonly name = 'GuidError';

  constructor(text: string) {
    super(`Value '${text}' is not a valid UUID`);
  }
}

/** A UUID; an empty one reads as all zeros. */
export class Guid {
  private readonly text: string;

  constructor(text = '') {
    if (text !== '' && !/^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i.test(text)) throw new GuidError(text);
    this.text = text || zero;
  }

  static newGuid(): Guid {
    return new Guid(crypto.randomUUID());
  }

  equals(other: unknown): boolean {
    return other != null && String(other).toLowerCase() === this.text.toLowerCase();
  }

  toString(): string {
    return this.text;
  }
}

/** The 16 hexadecimal digits that name a request and its key. */
export const newRequestId = (): string => Guid.newGuid().toString().replaceAll('-', '').slice(0, 16);
