import type { Fields, NamedSku } from '../core/forms/form';
import type { Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import {
  type Bought,
  broughtFrom,
  roundReturn,
  stillHeld,
  takeLatest,
  worthsOf,
} from './lastBought';
import { offeredNow, priceNow } from './priceNow';

const numOf = (pieces: Bought[]) => sum(pieces.map(({ num }) => num));

/** What somebody got for nothing says nothing of what others paid: where they paid, it comes last. */
function paidFirst(held: readonly Bought[], count: number, editedBill: number) {
  const free = new Set<Bought>();
  let open = count;
  for (const bought of held) {
    if (open <= 0) break;
    if (bought.money && worthsOf([bought], editedBill)[0]) open -= bought.num;
    else free.add(bought);
  }
  return [...held.filter((bought) => !free.has(bought)), ...free];
}

/**
 * What a piece brings that comes back: what its customer last really paid for it, or what the line cost that is named.
 * Pieces that he didn't buy bring what somebody else paid, but no more than he would pay for them now: else they come off
 * the rack, and he buys them for less. Of several pieces it is the average, so that together they don't bring more than
 * they cost. Other lines of the same bill have taken some already.
 */
export function returnPriceOf(
  asked: NamedSku & Fields<'num' | 'compId' | 'id' | 'relBillDetId'>,
  session: Session,
  taken = new Map<number, number>(),
): number | undefined {
  const count = Math.abs(amount(asked.num)) || 1;
  const held = Number(asked.relBillDetId) ? broughtFrom : stillHeld;
  const own = takeLatest(held(asked, asked, session), count, taken);
  const open = sum([count, -numOf(own)]);
  const editedBill = amount(asked.id);
  const fromAnybody = open ? stillHeld(asked, asked, session, true) : [];
  const before = sum(fromAnybody.map(({ id }) => taken.get(id) ?? 0));
  const others = takeLatest(paidFirst(fromAnybody, open + before, editedBill), open, taken);
  const known = numOf([...own, ...others]);
  const now = open ? offeredNow(asked, open, session) : undefined;
  // Pages know what goods cost, but not what an activity would take off them.
  if (!known && !(Number(now) < Number(priceNow(asked, session)))) return undefined;

  const worths = worthsOf([...own, ...others], editedBill).map((worth, index) => {
    const other = others[index - own.length];
    return other && now !== undefined ? Math.min(worth, now * other.num) : worth;
  });
  const unknown = now === undefined ? 0 : sum([count, -known]);
  const price = sum([...worths, unknown * (now ?? 0)]) / sum([known, unknown]);
  return roundReturn(price, count, session);
}
