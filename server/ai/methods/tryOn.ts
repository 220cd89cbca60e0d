import { allow, everybody } from '../../core/rights';
import { type Handler, writing } from '../../core/session';
import { shareForTryOn, TRY_ON_PRICE, tryOnCredits, tryOnRecords } from '../tryOn';

const seller = 'vx-omc-aiFitting-seller-';

export default {
  [`${seller}getConfig`]: () => ({ price: TRY_ON_PRICE }),
  [`${seller}getAiFittingEntranceConfig`]: () => ({ showFlag: 1 }),
  [`${seller}getAccount`]: (_form, session) => ({ balance: tryOnCredits(session) }),
  [`${seller}genShareId`]: allow(everybody, writing(shareForTryOn)),
  'vx-rofa-aiTryOn-recordList': tryOnRecords,
} satisfies Record<string, Handler>;
