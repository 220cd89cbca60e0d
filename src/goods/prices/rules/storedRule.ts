import { derivedPrice } from '../derivedPrice';
import { methodOf, modeIn, type PrecisionMode } from './PrecisionMode';

/** A rule as the server keeps it: a price follows from another one by a ratio and an amount. */
export interface StoredRule extends Partial<Record<PrecisionMode, 0 | 1>> {
  /** "-1" for all shops, else their ids, separated by commas. */
  shopIds?: string;
  /** 0 for the purchase price, 1 for the first price type. */
  srcPriceType?: number | string;
  /** Added after the ratio. */
  fixedNum?: number | string;
  /** 1.5 for 150 %. */
  discount?: number | string;
  mantissa?: number | string;
}

/** The settings of a price type. Older ones hold their one rule among them. */
export interface PriceTypeProps extends StoredRule {
  /** Whether the price is worked out at all. */
  autoCountSalesPrice?: number | string;
  shopRules?: StoredRule[];
  isShow?: number;
}

export const ALL_SHOPS = '-1';

const isSet = (value: unknown) => value !== undefined && value !== null && value !== '';

/** The rule that older records hold among their other settings; it is for all shops. */
function plainRule(props: PriceTypeProps): StoredRule[] {
  const { srcPriceType, fixedNum, discount } = props;
  const hasRule = isSet(srcPriceType) || Number(fixedNum) || Number(discount);
  return hasRule ? [{ ...props, shopIds: ALL_SHOPS }] : [];
}

export function storedRulesOf(props: PriceTypeProps): StoredRule[] {
  const { shopRules, autoCountSalesPrice } = props;
  if (Array.isArray(shopRules) && shopRules.length) return shopRules;
  return Number(autoCountSalesPrice) ? plainRule(props) : [];
}

/**
 * The rule by which goods get a price. They have one price in all shops, so there is one rule: also where older records
 * hold several, each for some shops.
 */
export function ruleInForce(props: PriceTypeProps): StoredRule | undefined {
  if (!Number(props.autoCountSalesPrice)) return undefined;
  const rules = storedRulesOf(props);
  return rules.find(({ shopIds }) => shopIds === ALL_SHOPS) ?? rules[0];
}

/** The price that a rule makes of another one. */
export function ruledPrice(base: number | string, rule: StoredRule, priceScale: number) {
  const { discount, fixedNum, mantissa } = rule;
  const [ratio, amount] = [Number(discount) || 0, Number(fixedNum) || 0];
  return derivedPrice(
    base,
    { ratio, amount, method: methodOf(modeIn(rule)), mantissa },
    priceScale,
  );
}
