import type { Session } from '../people/session';
import { find } from '../records/record';
import { sayingIn, spokenNow } from '../texts/say';
import { currencyOf } from './currencies';

/** What a shop tells its customers by itself is in its own language, whoever works there, or nobody. */
export function toCustomers<Told>({ unitId }: Pick<Session, 'unitId'>, tell: () => Told): Told {
  const { language = spokenNow() } = find('unit', unitId, { unitId }) ?? {};
  return sayingIn(language, tell, currencyOf({ unitId }));
}
