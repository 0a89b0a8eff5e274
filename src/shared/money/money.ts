/** Money is held in whole fen. Texts in yuan are read digit by digit: a binary fraction would now and then lose one. */

/** Nobody pays what they have not seen. */
export const noPrice = '暂时无法读取价格，请稍后再试';
/** Nor what they have not agreed to. */
export const newPrice = '价格有变化，请重新确认';

/** "12.50" */
export function yuan(fen: number): string {
  const digits = String(Math.abs(Math.trunc(fen))).padStart(3, '0');
  return `${fen <= -1 ? '-' : ''}${digits.slice(0, -2)}.${digits.slice(-2)}`;
}

/** Of what an account holds: while it has not been reached nobody knows. */
export const knownYuan = (fen: number | undefined): string => (fen === undefined ? '--' : yuan(fen));

/** "12", and "12.50" where the price is not whole. */
export const price = (fen: number): string => (fen % 100 === 0 ? String(fen / 100) : yuan(fen));

/**
 * "12.5" → 1250. What lies below a fen falls away, so that nobody is offered more than there is. Undefined for
 * whatever is no sum.
 */
export function fenOf(text: unknown): number | undefined {
  const [all, whole = '', part = ''] = /^(\d{0,12})(?:\.(\d*))?$/.exec(String(text ?? '').trim()) ?? [];
  if (all === undefined || whole + part === '') return undefined;
  return Number(whole) * 100 + Number(part.slice(0, 2).padEnd(2, '0'));
}

/**
 * What an amount field takes over of an edit: digits with at most one point and so many of them behind it. Undefined
 * where the edit is refused.
 */
export function editedAmount(text: string, decimals = 2): string | undefined {
  if (decimals > 0 && text === '.') return '0.';
  const allowed = decimals > 0 ? new RegExp(`^\\d{0,9}(\\.\\d{0,${decimals}})?$`) : /^\d{0,9}$/;
  return allowed.test(text) ? text : undefined;
}
