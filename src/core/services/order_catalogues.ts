import { OrderBank, OrderPayment, PricePlan } from '@/domain/models/order';
import { isObject } from '@/domain/parse';
import { CatalogCache } from '../globals/catalog_cache';
import { rowsOf } from '../utils/rows_of';
import { OrderAPI } from './api/api_order';

/*
 * What can be bought and through whom. Each answers false when the service does not tell; what is known then stays.
 */

/** Member plans, the longest first. One without a price can't be sold. */
export async function loadPricePlans(): Promise<boolean> {
  const { code, data } = await OrderAPI.getPricePlanList();
  if (code !== 1) return false;
  const plans = rowsOf(data?.list, PricePlan.fromJson, '会员套餐').filter(({ price }) => price > 0);
  CatalogCache.pricePlans = plans.toSorted((a, b) => b.days - a.days);
  return true;
}

export async function loadPaymentList(): Promise<boolean> {
  const { code, data } = await OrderAPI.getPaymentList();
  if (code !== 1) return false;
  CatalogCache.orderPaymentList = rowsOf(data?.payment, OrderPayment.fromJson, '支付渠道');
  return true;
}

/** The national banks first. */
export async function loadOrderBankList(): Promise<boolean> {
  const { code, data } = await OrderAPI.getBankList();
  if (code !== 1) return false;
  const rows = isObject(data?.bank_list) ? Object.values(data.bank_list) : [];
  const banks = rowsOf(rows, OrderBank.fromJson, '银行列表');
  const isNational = ({ Name }: OrderBank) => Name.includes('中国');
  CatalogCache.orderBankList = [...banks.filter(isNational), ...banks.filter((bank) => !isNational(bank))];
  return true;
}
