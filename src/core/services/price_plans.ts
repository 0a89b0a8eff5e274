import { PricePlan } from '@/domain/models/order';
import { parseList } from '@/domain/parse';
import { CatalogCache } from '../globals/catalog_cache';
import { OrderAPI } from './api_order';

/** Member plans, the longest first. False when the service does not tell; what is known then stays. */
export async function loadPricePlans(): Promise<boolean> {
  const { code, data } = await OrderAPI.getPricePlanList();
  if (code !== 1) return false;
  CatalogCache.pricePlans = parseList(data?.list, PricePlan.fromJson).toSorted((a, b) => b.days - a.days);
  return true;
}
