import { Features } from '../core/rights/Features';
import { stores } from '../core/stores';

/** The filter text for all shops of the account. */
export const ALL_SHOPS = '-1';

export interface ShopItem {
  name: string;
  /** The shop's id as text. */
  key: string;
}

const maySeeSeveral = () => stores.commonStore.hasPermission(Features.diary.multiShop);

/** With what reports begin: all shops, or the own one for who may see no other. */
export const firstShops = () => (maySeeSeveral() ? ALL_SHOPS : String(stores.commonStore.shopId));

/** The shops among which a report can choose; none for who has no choice. */
export async function loadShopItems(): Promise<ShopItem[]> {
  if (!maySeeSeveral()) return [];
  const shops = await stores.shopManageStore.getShopListByDevice();
  const own = shops.filter(({ unitId }) => unitId === stores.commonStore.unitId);
  return own.length > 1 ? own.map(({ id, name }) => ({ key: String(id), name: name ?? '' })) : [];
}

/** The field of a request; all shops need none. */
export const shopIdsField = (filter: string): Record<string, string> =>
  filter && filter !== ALL_SHOPS ? { shopIds: filter } : {};

/** A filter from what a choice of shops reports: a list of ids or one value. */
export function shopFilter(choice: string | readonly string[] = []): string {
  const chosen = [choice].flat().filter(Boolean);
  return !chosen.length || chosen.includes(ALL_SHOPS) ? ALL_SHOPS : chosen.join();
}
