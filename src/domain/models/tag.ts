import { type RecordOf, record, text, whole } from '../parse';

/** A video tag and how many videos carry it. */
export const Tag = record({ id: whole, tag: text, count: whole });
export type Tag = RecordOf<typeof Tag>;
