/*
 * Holds the shops that a price rule is for as a plain value: a choice starts from the rule's ids,
 * and a toggle returns a new one.
 */
import type { PriceRule, ShopChoice } from './PriceRule';

type TakenShops = 'all' | (number | string)[];

export const startChoice = (shopIds: PriceRule['shopIds']): ShopChoice => ({
  isAllSelected: shopIds === 'all',
  selectedShopIds: Array.isArray(shopIds) ? shopIds : [],
});

/** Ids come as numbers and as texts. */
export const isTaken = (id: number | string, taken: TakenShops) =>
  taken === 'all' || taken.some((one) => String(one) === String(id));

/**
 * The text 'all' has a length of 3, so it counts like a list with an id.
 */
export const isAllDisabled = (taken: TakenShops) => taken.length > 0;

export function toggleShopSelection({ selectedShopIds }: ShopChoice, id: number): ShopChoice {
  const others = selectedShopIds.filter((one) => Number(one) !== id);
  // Equal lengths mean that nothing was dropped: 5 joins [3, 4], while 4 leaves [3].
  const isAdded = others.length === selectedShopIds.length;
  return { isAllSelected: false, selectedShopIds: isAdded ? [...others, id] : others };
}
