import { eachName } from '../identity';
import { anyText, type Kind, parseList, type RecordOf, record, text, whole } from '../parse';

/** The tags that something carries. */
export const tagNames: Kind<readonly string[]> = (value) => eachName(parseList(value, anyText));

/** A video tag and how many videos carry it. */
export const Tag = record({ id: whole, tag: text, count: whole });
export type Tag = RecordOf<typeof Tag>;
