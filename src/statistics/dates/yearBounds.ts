import { shopNow } from '../../core/numbers/DateUtl';

export const MIN_YEAR = 2000;

/** The last year to choose: the end of this decade, or of the next one when this one is nearly over. */
export function maxYear(year = shopNow().getFullYear()) {
  const nextDecade = (Math.floor(year / 10) + 1) * 10;
  return nextDecade - year < 2 ? nextDecade + 10 : nextDecade;
}
