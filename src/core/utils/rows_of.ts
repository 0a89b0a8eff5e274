import { type Kind, parseList } from '@/domain/parse';
import { appLog } from './log_service';

/** The rows of an answer. One that can't be read costs none of the others; the log names it. */
export const rowsOf = <T>(value: unknown, parse: (row: unknown) => T, what: string): T[] =>
  parseList(value, parse as Kind<T>, (reason) => appLog(`${what}中的一项无法读取：${reason.message}`));
