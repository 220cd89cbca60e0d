import { isInSight } from '../bill/billList';
import type { Bill } from '../core/billKinds';
import type { Fields, NamedSku } from '../core/forms/form';
import type { Handler } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { seenCaption } from '../core/records/captions';
import { daysAgo, get } from '../core/records/record';
import { broughtFrom, stillHeld } from './lastBought';

/** Nobody keeps a receipt for longer. */
const RECENT_DAYS = 30;

/**
 * From which sale goods may be that somebody brings back without a receipt: what he bought last himself, or else what was
 * sold last to anybody. One that was opened for them already stays the answer until they have come back there; `left` says
 * which of them still can.
 */
export const lastSale: Handler<Fields<'compId' | 'billId'> & { details?: NamedSku[] }> = (
  { compId, billId, details = [] },
  session,
) => {
  const fromAnybody = details.map((line) => stillHeld(line, {}, session, true));
  const last = [
    ...fromAnybody.flat().filter(({ bill }) => bill === Number(billId)),
    ...details
      .flatMap((line) => broughtFrom(line, { compId }, session))
      .toSorted((a, b) => b.bill - a.bill),
  ].find(({ bill }) => isInSight(get('sale', bill, session) as Bill, session));
  if (!last) return undefined;
  const { bill: id, compId: buyer, proDate } = last;
  const customer = buyer ? seenCaption('compId', buyer, session) : '';
  const left = details.flatMap(({ tenantSpuId, colorId, sizeId }, index) => {
    const num = sum(fromAnybody[index].map((bought) => (bought.bill === id ? bought.num : 0)));
    return num ? { tenantSpuId, colorId, sizeId, num } : [];
  });
  // What somebody brings back of his own is used up with it.
  const isOwn = buyer > 0 && buyer === Number(compId);
  const mayComeAgain = !isOwn && proDate >= daysAgo(RECENT_DAYS);
  return { id, billNo: get('sale', id, session).billNo, customer, left, mayComeAgain };
};
