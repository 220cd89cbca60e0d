import { stores } from '../../core/stores';
import { hasDecimalComma, hasPointedThousands } from '../../core/texts/figureMarks';
import { i18n } from '../../core/texts/i18n';
import { type NumberKind, typedNumber } from './typedNumber';

/** What a text says as a number, by the marks of who reads the page and of the shop's currency. */
export function typedHere(
  text: string,
  kind?: Pick<NumberKind, 'isWhole' | 'canBeNegative' | 'isQuantity'>,
) {
  const { priceScale, moneyUnitData } = stores.commonStore;
  const isPointed = hasPointedThousands(moneyUnitData?.abbr);
  return typedNumber(text, {
    ...kind,
    // Scales and customers there say 1,250 kg, whatever the shopkeeper reads.
    hasDecimalComma: hasDecimalComma(i18n.locale) || (kind?.isQuantity && isPointed),
    // Where money has no decimals, three digits behind a point can only be the rest of a thousand.
    hasPointedThousands: priceScale === 0 || isPointed,
  });
}
