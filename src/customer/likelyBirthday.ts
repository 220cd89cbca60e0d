import { shopNow } from '../core/numbers/DateUtl';

const USUAL_AGE = 35;

/** Where a birthday is looked for that nobody has entered: today is far from nearly everybody's. */
export const likelyBirthday = () => new Date(shopNow().getFullYear() - USUAL_AGE, 0, 1);
