import { type RecordOf, record, text, whole } from '../parse';

/** Words searched on this device; `date` in ms. */
export const SearchHistory = record({ keyword: text, date: whole });
export type SearchHistory = RecordOf<typeof SearchHistory>;
