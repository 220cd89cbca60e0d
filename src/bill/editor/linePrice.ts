import type { Activity } from '../../core/Activity';
import { times } from '../../core/numbers/DecimalMath';
import { discountFrom } from '../../core/numbers/discount';
import type { GoodsItem } from '../../db/GoodsItem';

/** A time-limited discount on one style. */
export interface TimeLimitRule {
  spuId: number;
  /** `execType` 1: a discount in tenths, so 8 stands for 80%; otherwise `execNum` is the price. */
  execVal: { execType: number | string; execNum?: number | string | null };
}

interface Terms {
  price: number;
  isReturn: boolean;
  /** Covered by an activity whose goods sell at their list price. */
  isHeld: boolean;
  rule?: TimeLimitRule;
  discount: number;
  /** What somebody takes off the whole bill. */
  typedDiscount?: number;
}

/** The rules of the discounts in progress by style; the first discount that names a style counts. */
export function timeLimitRulesOf(acts: readonly Pick<Activity, 'spuList'>[]) {
  const rules = new Map<number, TimeLimitRule>();
  for (const { spuId, execVal } of acts.flatMap((act) => act.spuList ?? [])) {
    if (execVal && !rules.has(Number(spuId)))
      rules.set(Number(spuId), { spuId: Number(spuId), execVal });
  }
  return rules;
}

/**
 * What a piece costs at a discount, 0.8 for 80%. It stays exact: how a shop rounds its prices is decided
 * once, where they are shown and booked (`roundRealPrice`). 9.996 rounded down is 9, not 10.
 */
export const discounted = (price: number, rate: number) => times(price, rate);

/**
 * What is left of a price that has a discount of its own where another one is typed for the whole bill: they don't add up,
 * the better one counts. Above 1 the shop asks for more, and was asked whether it means that.
 */
export const bestDiscount = (own: number, typed = own) =>
  typed > 1 ? typed : Math.min(own, typed);

export function timeLimitPrice({ execVal }: TimeLimitRule, price: number) {
  const { execType, execNum } = execVal;
  if (String(execType) === '1') return discounted(price, discountFrom('tenths', execNum ?? 10));
  return execNum == null ? price : Number(execNum);
}

/** Whether it makes a piece cheaper. For others it doesn't hold: no offer raises a price. */
export const isCheaper = (rule: TimeLimitRule, price: number) =>
  !price || timeLimitPrice(rule, price) < price;

/** What the customer gets back for goods that he bought, on whatever offer; nothing if he didn't. */
export function formerPriceOf({ returnPrice, lastPrice }: GoodsItem) {
  // Points or a coupon may have paid all of it: then there is nothing to give back.
  return returnPrice == null ? Number(lastPrice) || undefined : Number(returnPrice);
}

/**
 * What a piece costs on the bill. The first that applies: special offer, time-limited discount, activity,
 * what the customer paid last, discount. Returned goods earn no new favour.
 */
export function linePrice(goods: GoodsItem, terms: Terms) {
  const { price, isReturn, isHeld, rule, discount, typedDiscount } = terms;
  const usual = goods.isSpecialPrice ? price : discounted(price, discount);
  // What nobody knows to have been sold is worth what it costs now.
  if (isReturn) {
    return formerPriceOf(goods) ?? (rule ? Math.min(usual, timeLimitPrice(rule, price)) : usual);
  }
  if (goods.isSpecialPrice) return price;
  if (rule) return timeLimitPrice(rule, price);
  if (isHeld) return price;
  const last = Number(goods.lastPrice);
  if (!last) return usual;
  return typedDiscount === undefined ? last : Math.min(last, discounted(price, typedDiscount));
}
