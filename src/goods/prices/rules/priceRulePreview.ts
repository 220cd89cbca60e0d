import { divide, minus, round, times } from '../../../core/numbers/DecimalMath';
import { percentText } from '../../../core/texts/figureText';
import type { TextKey } from '../../../core/texts/i18n';
import { amountText } from '../../../core/texts/moneyText';
import { derivedPrice } from '../derivedPrice';
import { methodOf } from './PrecisionMode';
import { mantissaOf, type PriceRule, ratioOf } from './PriceRule';

export const EMPTY_PREVIEW_TEXT = '--';

export const isValidMantissa = (mantissa: unknown) => mantissaOf(mantissa) !== undefined;

/** Whether an amount may read so while it is being typed. */
export function isValidTrialPurchasePriceInput(text: string, priceScale: number) {
  const decimals = priceScale > 0 ? `(\\.\\d{0,${priceScale}})?` : '';
  return new RegExp(`^(\\d{1,8}${decimals})?$`).test(text);
}

interface Trial {
  rule: PriceRule;
  trialPurchasePrice: string;
  priceScale: number;
}

/**
 * What a rule makes of a price, and the part of it that stays with the shop. That isn't known where the
 * rule starts from another sale price.
 */
export function calculatePriceRulePreview({ rule, trialPurchasePrice, priceScale }: Trial) {
  const { srcPriceType, discount, fixedNum: amount, precisionMode, mantissa } = rule;
  const cost = Number(trialPurchasePrice);
  const lacksDigit = precisionMode === 'isMantissa' && !isValidMantissa(mantissa);
  const price =
    cost > 0 && !lacksDigit
      ? derivedPrice(
          trialPurchasePrice,
          { ratio: ratioOf(discount), amount, method: methodOf(precisionMode), mantissa },
          priceScale,
        )
      : 0;
  if (!(price > 0)) {
    return { previewPriceText: EMPTY_PREVIEW_TEXT, marginRateText: EMPTY_PREVIEW_TEXT };
  }
  const margin = round(times(divide(minus(price, cost), price), 100), 1);
  const marginRateText = Number(srcPriceType) ? EMPTY_PREVIEW_TEXT : percentText(margin);
  return { previewPriceText: amountText(price), marginRateText };
}

export interface RecommendedRatio {
  key: string;
  titleKey: TextKey;
  tagKey?: TextKey;
  rangeKey: TextKey;
  marginKey: TextKey;
  /** In percent. */
  ratio: number;
}

/** What kinds of shops usually add to the purchase price. */
export const RECOMMENDED_RATIO_ITEMS: readonly RecommendedRatio[] = [
  {
    key: 'wholesale',
    titleKey: 'ratioWholesale',
    ratio: 130,
    rangeKey: 'ratioWholesaleRange',
    marginKey: 'ratioWholesaleMargin',
  },
  {
    key: 'discount',
    titleKey: 'ratioDiscount',
    ratio: 180,
    rangeKey: 'ratioDiscountRange',
    marginKey: 'ratioDiscountMargin',
  },
  {
    key: 'street',
    titleKey: 'ratioStreet',
    tagKey: 'ratioMostChosen',
    ratio: 250,
    rangeKey: 'ratioStreetRange',
    marginKey: 'ratioStreetMargin',
  },
  {
    key: 'mall',
    titleKey: 'ratioMall',
    ratio: 300,
    rangeKey: 'ratioMallRange',
    marginKey: 'ratioMallMargin',
  },
  {
    key: 'boutique',
    titleKey: 'ratioBoutique',
    ratio: 400,
    rangeKey: 'ratioBoutiqueRange',
    marginKey: 'ratioBoutiqueMargin',
  },
];
