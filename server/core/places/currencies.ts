import type { Session } from '../people/session';
import { find } from '../records/record';
import { currencyIn } from '../texts/currencyIn';
import { spokenNow } from '../texts/say';

/** The money in which the unit reckons, in the words of whoever asks. */
export const currencyOf = ({ unitId }: Pick<Session, 'unitId'>) =>
  currencyIn(spokenNow(), find('unit', unitId, { unitId })?.currency ?? 'CNY');
