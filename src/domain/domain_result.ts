/** The outcome of one operation. `error` is the service's text and may be empty. */
export type DomainResult<T> =
  | { readonly isSuccess: true; readonly data: T; readonly error: '' }
  | { readonly isSuccess: false; readonly data?: undefined; readonly error: string };

export const DomainResult = {
  success: <T>(data: T): DomainResult<T> => ({ isSuccess: true, data, error: '' }),
  failure: (error: string): DomainResult<never> => ({ isSuccess: false, error }),
};

export interface DomainPage<T> {
  readonly items: readonly T[];
  /** The cursor of the next page; 0 when the service gave none. */
  readonly lastId: number;
  readonly hasMore: boolean;
}

export const DomainPage = {
  of: <T>(items: readonly T[], lastId: number): DomainPage<T> => ({
    items,
    lastId,
    hasMore: lastId !== 0 && items.length > 0,
  }),
};
