import { defaultUnit } from '../../core/defaultUnit';
import { stores } from '../../core/stores';
import { COMMAS } from '../../core/texts/figureMarks';
import { marksHere } from '../../core/texts/figureText';
import { i18n } from '../../core/texts/i18n';
import { isCounted } from '../../core/texts/isCounted';
import { type NumberKind, typedNumber } from './typedNumber';

/** Some who read Spanish write 1,250.00 there, and others 1.250,00. */
const WITH_BOTH = ['BOB', 'USD'];

/** Whose people write a hundred thousand as 1,00,000, though pages in English have it so in India alone. */
const IN_PAIRS = ['BDT', 'BTN', 'INR', 'LKR', 'NPR', 'PKR'];

const THOUSAND = /^-?[1-9]\d{0,2}([.,])\d{3}$/;

export interface TypedKind extends Pick<NumberKind, 'isWhole' | 'canBeNegative' | 'isQuantity'> {
  /** Of a quantity. Where nobody says it, it may be any that the shop has. */
  unit?: string;
}

/**
 * What a text says as a number. Where the reader's language and the shop's country have the same mark before
 * cents, it stands before parts; otherwise three digits behind any mark are the rest of a thousand.
 */
export function typedHere(text: string, { unit, ...kind }: TypedKind = {}) {
  const { priceScale, moneyUnitData } = stores.commonStore;
  const currency = moneyUnitData?.abbr || 'CNY';
  const isCommaThere = COMMAS.includes(currency);
  const { thousands, decimal } = marksHere();
  // A thousand pieces, as the page writes them, are no scale's 1.000 kg.
  const isAsWritten = THOUSAND.exec(text)?.[1] === thousands;
  const isPieces = unit ? isCounted(unit) : defaultUnit.areAllCounted;
  const isQuantity = kind.isQuantity && !(isAsWritten && (isPieces || text.endsWith('000')));
  // Who reads English in Denmark may have learnt to write elsewhere.
  const readsComma = decimal === ',' && i18n.locale !== 'en';
  const isEither = priceScale === 0 || (i18n.locale === 'es' && WITH_BOTH.includes(currency));
  return typedNumber(text, {
    ...kind,
    isQuantity,
    hasPairs: IN_PAIRS.includes(currency),
    // Scales and customers there say 1,250 kg, whatever the shopkeeper reads, and fields have his own mark.
    hasDecimalComma: isQuantity
      ? isCommaThere || readsComma
      : isCommaThere && readsComma && !isEither,
    hasPointedThousands: isEither || isCommaThere !== readsComma,
  });
}
