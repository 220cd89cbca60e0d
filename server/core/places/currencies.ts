import type { Session } from '../people/session';
import { find } from '../records/record';
import { currencyIn } from '../texts/currencyIn';
import { sayingIn, spokenNow } from '../texts/say';

/** The money in which the unit reckons, in the words of whoever asks. */
export const currencyOf = ({ unitId }: Pick<Session, 'unitId'>) =>
  currencyIn(spokenNow(), find('unit', unitId, { unitId })?.currency ?? 'CNY');

/** What stands on a page about a unit: points and pieces have the same marks as its money. */
export const inMoneyOf = <Said>(unit: Pick<Session, 'unitId'>, say: () => Said) =>
  sayingIn(spokenNow(), say, currencyOf(unit));
