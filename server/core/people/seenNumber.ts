import { Features } from '../../../src/core/rights/Features';
import { HIDDEN } from '../../../src/core/texts/hidden';
import { may } from './rights';
import type { Session } from './session';

/** A customer's number for whoever may not see it: enough to find him by what he says of it. */
export const numberEnd = (mobile: unknown) => (mobile ? `***${String(mobile).slice(-4)}` : '');

/** Such an end comes back in a form: it stands for the number that is known. */
export const isNumberHidden = (given: unknown) => String(given ?? '').startsWith(HIDDEN);

export const seenNumber = (mobile: unknown, session: Session) =>
  may(Features.customer.checkPhone, session) ? mobile : numberEnd(mobile);
