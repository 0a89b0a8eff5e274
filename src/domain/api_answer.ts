import { isObject, type JsonObject } from './parse';

/** The code where no answer came that could be read: what was asked for may have been done all the same. */
export const noAnswer = -66;

/**
 * A reply of the service, or of the request layer where none came. `Data` names what stands under the keys of
 * `data`; the values come from outside, so each is parsed by its record where it is used.
 */
export interface ApiAnswer<Data extends object = object> {
  /** 1 is a success. */
  readonly code: number;
  readonly error?: string;
  readonly data?: { readonly [Key in keyof Data]?: unknown };
  readonly [key: string]: unknown;
}

const envelope = new Set(['code', 'error', 'msg', 'message', 'data']);

/**
 * Some services put rows and records beside the code instead of under `data`, or wrap `data` once more. It all reads
 * the same; what stands deeper counts first.
 */
export function gathered<Data extends object>(answer: ApiAnswer<Data>): ApiAnswer<Data> {
  const data: unknown = answer.data ?? {};
  if (!isObject(data)) return answer;
  const deeper = isObject(data.data) ? data.data : undefined;
  const beside = Object.entries(answer).filter(([key]) => !envelope.has(key));
  const hasContent = beside.some(([, value]) => typeof value === 'object' && value !== null);
  if (!deeper && !hasContent) return answer;
  return {
    ...answer,
    data: { ...(hasContent && Object.fromEntries(beside)), ...data, ...deeper } as ApiAnswer<Data>['data'],
  };
}

/** The rows under `name`. Nothing there is an empty list; anything else there, or a list somewhere else, is not. */
export function listUnder(data: JsonObject, name: string): readonly unknown[] {
  const rows = data[name];
  if (Array.isArray(rows)) return rows;
  if (isObject(rows) || Object.values(data).some((one) => isObject(one) && name in one))
    throw new Error('返回内容异常');
  return [];
}
