import { t } from '../../../core/i18n';
import { stores } from '../../../core/stores';
import type { PriceType } from '../PriceTypeStore';
import { PrecisionMode, PrecisionModeLabelMap } from './PrecisionMode';
import { getPriceTypeLabel, type PriceRule, readProps, toScreen } from './PriceRule';
import { ruleInForce } from './storedRule';

/** A rule in one line: "purchase price * 150% + 5元, rounded". */
export function describeRule(rule: PriceRule) {
  const { srcPriceType, discount, fixedNum = 0, precisionMode, mantissa } = rule;
  const amount = `${fixedNum < 0 ? ' - ' : ' + '}${Math.abs(fixedNum)}`;
  const digit = precisionMode === PrecisionMode.Mantissa ? `: ${mantissa ?? ''}` : '';
  const rounding = t(PrecisionModeLabelMap[precisionMode]) + digit;
  const price = `${getPriceTypeLabel(srcPriceType)} * ${discount}%${amount}`;
  return `${price}${stores.commonStore.curMoneyUnit}, ${rounding}`;
}

/** How the current shop gets this price. */
export function describePriceType(priceType: PriceType) {
  try {
    const rule = ruleInForce(readProps(priceType), stores.commonStore.shopId);
    return rule ? describeRule(toScreen(rule)) : t('priceByHand');
  } catch {
    return t('priceTypeUnreadable');
  }
}
