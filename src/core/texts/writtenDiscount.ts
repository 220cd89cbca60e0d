import { divide, minus, times } from '../numbers/DecimalMath';
import { percentText } from './figureText';
import { i18n, isChineseLocale, t } from './i18n';
import { bracketed } from './punctuation';

/** Chinese and Japanese name what is paid of a price, the other languages what comes off it. */
export const namesWhatIsPaid = () => isChineseLocale() || i18n.locale === 'ja';

/**
 * The percentage of a price that is paid, as the user writes a discount: 90, or "10" where that is
 * what comes off.
 */
export const writtenPercent = (paid: number | string) =>
  namesWhatIsPaid() || paid === '' ? String(paid) : String(minus(100, paid));

/** Chinese names a discount in tenths of the price, too: who types 8 or 8.5 means 80 or 85 percent. */
const isTypedInTenths = (written: number | string) =>
  isChineseLocale() && written !== '' && Number(written) < 10;

/** The percentage that is paid, from what the user has typed. */
export const paidPercent = (written: number | string) =>
  isTypedInTenths(written) ? String(times(Number(written), 10)) : writtenPercent(written);

/** What stands behind a discount while it is typed, and behind the percentage that it becomes. */
export const typedUnit = (written?: number | string) =>
  written !== undefined && isTypedInTenths(written) ? '折' : '%';

/** Why a discount can't be given: at most the whole price comes off. */
export const belowNothing = (paid: number | string) =>
  Number(paid) < 0 ? t('discountBelowNothing') : undefined;

/**
 * Why somebody can't pay this percentage wherever a discount is kept. 0 says there that there is none, so
 * that whoever gave everything away would ask the whole price.
 */
export const partFault = (paid: string) =>
  Number(paid) > 0 && Number(paid) <= 100 ? undefined : t('discountPercentLimit');

/** Tenths of a price, such as the 8.5 of a coupon, as the user writes them: Chinese counts in them. */
export const writtenTenths = (tenths: string) =>
  isChineseLocale() || !tenths ? tenths : writtenPercent(times(tenths, 10));

/** What the user has written, in tenths. In Chinese 8.5 and 85 are the same discount. */
export function tenthsFromWritten(written: string) {
  if (!written || (isChineseLocale() && !(Number(written) > 10))) return written;
  return String(divide(paidPercent(written), 10));
}

/** A discount the other way round, to stand beside what was written: "pays 90%" or "减10%". */
export function otherWayRound(paid: number | string) {
  if (paid === '' || Number(paid) === 100) return '';
  const other = namesWhatIsPaid() ? minus(100, paid) : Number(paid);
  // Who pays more than the price has no part of it taken off.
  return other < 0 ? '' : t('discountOtherWay', { percent: percentText(other) });
}

/** The unit behind a written discount, and the discount the other way round: "% (pays 90%)". */
export function unitAndOtherWay(unit: string, paid: number | string) {
  const other = otherWayRound(paid);
  return other ? unit + bracketed(other) : unit;
}
