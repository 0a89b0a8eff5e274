/**
 * A reply of the service, or of the request layer where none came. `Data` names what stands under the keys of
 * `data`; the values come from outside, so each is parsed by its record where it is used.
 */
export interface ApiAnswer<Data extends object = object> {
  /** 1 is a success; -66 a failure on this side. */
  readonly code: number;
  readonly error?: string;
  readonly data?: { readonly [Key in keyof Data]?: unknown };
  readonly [key: string]: unknown;
}
