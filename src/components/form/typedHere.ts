import { stores } from '../../core/stores';
import { hasDecimalComma, hasPointedThousands } from '../../core/texts/figureMarks';
import { i18n } from '../../core/texts/i18n';
import { type NumberKind, typedNumber } from './typedNumber';

/** What a text says as a number, by the marks of who reads the page and of the shop's currency. */
export function typedHere(text: string, kind?: Pick<NumberKind, 'isWhole' | 'canBeNegative'>) {
  const { priceScale, moneyUnitData } = stores.commonStore;
  return typedNumber(text, {
    ...kind,
    hasDecimalComma: hasDecimalComma(i18n.locale),
    // Where money has no decimals, three digits behind a point can only be the rest of a thousand.
    hasPointedThousands: priceScale === 0 || hasPointedThousands(moneyUnitData?.abbr),
  });
}
