/** Where bank withdrawals go. The service keeps it as one text. */
export interface BankAccount {
  card: string;
  bank: string;
  code: string;
  holder: string;
}

const mark = '|';

/** Undefined for a text that is no whole account. */
export function readBankAccount(payment: string): BankAccount | undefined {
  const parts = payment.split(mark);
  const [card = '', bank = '', code = '', holder = ''] = parts;
  return parts.length === 4 ? { card, bank, code, holder } : undefined;
}

export const writeBankAccount = ({ card, bank, code, holder }: BankAccount): string =>
  [card, bank, code, holder].join(mark);

/** What is typed into a field of the account: the sign between its parts can't be part of one. */
export const withoutMark = (text: string): string => text.replaceAll(mark, '');

/** The number stands in groups on the card, and is copied so. */
export const cardNumber = (text: string): string => withoutMark(text).replace(/[\s-]/g, '');
