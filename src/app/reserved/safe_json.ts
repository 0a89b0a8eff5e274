import { anyText, decodeObject, type JsonObject, looseInt } from '@/domain/parse';

/** A view of decoded JSON that never fails: what is no object has no data. */
export class SafeJson {
  private constructor(readonly data: JsonObject | null) {}

  /** Takes an object or its JSON text. */
  static from(value: unknown): SafeJson {
    return new SafeJson(decodeObject(value));
  }

  get(key: string): unknown {
    return this.data?.[key];
  }

  get rawOrEmpty(): JsonObject {
    return this.data ?? {};
  }

  getInt(key: string, fallback: number): number {
    const value = this.get(key);
    return typeof value === 'boolean' ? Number(value) : (looseInt(value) ?? fallback);
  }

  toString(): string {
    return JSON.stringify(this.data);
  }
}

class TypedApiResultException extends Error {
  override readonly name = 'TypedApiResultException';
}

/** An answer of the service with its data parsed. The caller judges by the code. */
export class TypedApiResult<T> {
  private constructor(
    readonly code: number,
    readonly message: string,
    readonly data: T | null,
  ) {}

  static fromDynamic<T>(value: unknown, parse: (data: SafeJson) => T | null, fallback: string): TypedApiResult<T> {
    return TypedApiResult.fromMap(SafeJson.from(value).rawOrEmpty, parse, fallback);
  }

  static fromMap<T>(answer: JsonObject, parse: (data: SafeJson) => T | null, fallback: string): TypedApiResult<T> {
    const texts = [answer.error, answer.msg, answer.message].map(anyText);
    return new TypedApiResult(
      SafeJson.from(answer).getInt('code', -1),
      texts.find((text) => text !== '') ?? fallback,
      parse(SafeJson.from(answer.data)),
    );
  }

  requireData(message = '响应数据为空'): T {
    if (this.data === null) throw new TypedApiResultException(message);
    return this.data;
  }
}
