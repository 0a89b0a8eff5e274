import { int, intText, type RecordOf, record, text, truth, unsent } from '../parse';

/** Where and how much to pay for an order by bank transfer. */
export const OrderExtInfo = record(
  {
    bill_price: intText, // yuan, unlike every other amount
    card_num: text,
    accept_name: text,
    bank_name: text,
    province: text,
    city: text,
    country: text,
    node: text, // the bank's branch
  },
  { checked: { merchant_code: text, merchant_order: text, flash_id: text, message: text, status: int } },
);
export type OrderExtInfo = RecordOf<typeof OrderExtInfo>;

/** A payment order. */
export const Order = record(
  {
    id: int,
    create_time: int, // ms
    description: text,
    price: int, // fen
    order_number: text,
    pay_time: int, // 0 until it is paid
    price_plan: int, // the VIP plan; 0 for a top-up
    ext_info: unsent<OrderExtInfo | null>(null), // stands beside a new order in the answer, not inside it
  },
  { checked: { user_id: int, pay_result: text } },
);
export type Order = RecordOf<typeof Order>;

/** A payment channel. */
export const OrderPayment = record({
  id: int,
  name: text,
  show_index: int,
  description: text,
  arg1: text,
  arg2: text,
  arg3: text,
  arg4: text, // "webview": its page opens inside the client
  enable: truth.or(true),
  icon_url: text,
  balance: text.or(null),
});
export type OrderPayment = RecordOf<typeof OrderPayment>;

/** A VIP plan. */
export const PricePlan = record({
  id: int,
  name: text,
  price: int, // fen
  price_origin: int, // fen; what it cost before
  days: int,
  description: text,
});
export type PricePlan = RecordOf<typeof PricePlan>;

/** A bank of the withdrawal form. */
export const OrderBank = record({ Name: text, BankCode: text }, { checked: { ID: int } });
export type OrderBank = RecordOf<typeof OrderBank>;

/** A withdrawal. */
export const CashOrder = record(
  {
    id: int,
    create_time: int, // ms
    description: text,
    price: int, // fen
    status: int,
    service_fee: text,
    actual_amount: int, // fen; what was paid out
  },
  { checked: { user_id: int, type: int } },
);
export type CashOrder = RecordOf<typeof CashOrder>;

/** An entry of the wallet's ledger. */
export const IncomeOrder = record({
  id: int,
  time: int, // ms
  description: text,
  money: int, // fen
  from_id: int, // the user or the order behind it
});
export type IncomeOrder = RecordOf<typeof IncomeOrder>;

/** The amount's sign says nothing. */
export const isIncome = ({ from_id }: Pick<IncomeOrder, 'from_id'>): boolean => from_id === 2;

/** By which number the service lists the ledger's entries about games. */
export const GameTransfer = { into: 3, outOf: 4, outOfAll: 5 } as const;
