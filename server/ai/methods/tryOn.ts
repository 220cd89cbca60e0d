/*
 * Answers the client's calls about trying on clothes. Price, flags and balance are returned
 * directly, while sharing and the list of records are left to `../tryOn`; sharing stores a record,
 * so it runs inside `writing`.
 */
import type { Handlers } from '../../core/forms/handlers';
import { allow, everybody } from '../../core/people/rights';
import { writing } from '../../core/people/session';
import { shareForTryOn, TRY_ON_PRICE, tryOnCredits, tryOnRecords } from '../tryOn';

export default {
  'vx-omc-aiFitting-seller-getConfig': () => ({
    price: TRY_ON_PRICE,
    // Nothing here puts clothes on people.
    serviceFlag: 0,
  }),
  'vx-omc-aiFitting-seller-getAiFittingEntranceConfig': () => ({ showFlag: 1 }),
  'vx-omc-aiFitting-seller-getAccount': (_form, session) => ({ balance: tryOnCredits(session) }),
  'vx-omc-aiFitting-seller-genShareId': allow(everybody, writing(shareForTryOn)),
  'vx-rofa-aiTryOn-recordList': tryOnRecords,
} satisfies Handlers;
