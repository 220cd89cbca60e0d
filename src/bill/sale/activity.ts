import type { Activity } from '../../core/Activity';
import type { GoodsItem } from '../../db/GoodsItem';

const ALL_GOODS = 1;
const ALL_BUT_SPECIAL_OFFERS = 2;
const ALL_SHOPS = -1;

const listed = new WeakMap<Activity, Set<number>>();

/** Each row of the bill asks, and an activity may list the whole shop. */
function isListed(act: Activity, spuId: number) {
  let ids = listed.get(act);
  if (!ids) {
    ids = new Set((act.spuList ?? []).map((entry) => Number(entry.spuId)));
    listed.set(act, ids);
  }
  return ids.has(spuId);
}

/** Whether an activity takes the goods in. */
export function coversGoods(act: Activity, { spuID, isSpecialPrice }: GoodsItem) {
  if (act.spuRange === ALL_GOODS) return true;
  if (act.spuRange === ALL_BUT_SPECIAL_OFFERS) return !isSpecialPrice;
  return isListed(act, spuID);
}

export function isInShop(act: Activity, shopId: number) {
  return (act.netOrgs?.orgs ?? []).some(
    ({ value }) => Number(value) === shopId || Number(value) === ALL_SHOPS,
  );
}

/** The ids of the styles that the activity takes in among these goods, or of those it lists. */
export function coveredStyles(act: Activity, goods: readonly GoodsItem[]): number[] {
  const isOpen = act.spuRange === ALL_GOODS || act.spuRange === ALL_BUT_SPECIAL_OFFERS;
  if (!isOpen) return (act.spuList ?? []).map((entry) => Number(entry.spuId));
  return [...new Set(goods.filter((item) => coversGoods(act, item)).map((item) => item.spuID))];
}
