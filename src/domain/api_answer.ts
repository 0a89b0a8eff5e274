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
