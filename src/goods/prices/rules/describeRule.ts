import { Generals } from '../../../core/rights/Generals';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { stores } from '../../../core/stores';
import { percentText } from '../../../core/texts/figureText';
import { t } from '../../../core/texts/i18n';
import { sightOfPrice } from '../../editor/goodsRights';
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
  const price = `${getPriceTypeLabel(srcPriceType)} * ${percentText(discount)}${amount}`;
  return `${price}${stores.commonStore.curMoneyUnit}, ${rounding}`;
}

/** 0 stands for the purchase price. */
const seesPrice = (type: number) =>
  type === 0
    ? PermissionSvc.hasGeneralPermission(Generals.purprice)
    : PermissionSvc.hasPermission(sightOfPrice[`stdprice${type}`]);

/** How goods get this price. Who sees one of two prices could tell the other by the rule. */
export function describePriceType(priceType: PriceType) {
  try {
    const rule = ruleInForce(readProps(priceType));
    if (!rule) return t('priceByHand');
    const isOpen = [priceType.codeValue, Number(rule.srcPriceType)].every(seesPrice);
    return isOpen ? describeRule(toScreen(rule)) : t('autoCountPrice');
  } catch {
    return t('priceTypeUnreadable');
  }
}
