import { Features } from '../../src/core/rights/Features';
import type { Bill } from '../core/billKinds';
import { may } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { CENT, sum } from '../core/records/amounts';
import { total } from '../core/records/ledger';
import { factsFor } from '../standing/facts';
import { type Standing, standingsOf } from '../standing/standing';
import { balancesOf } from './billMoney';
import { openToSettle } from './openToSettle';

const owedIn = (standings: ReadonlyMap<number, Standing>) =>
  sum(Array.from(standings.values(), ({ owed }) => owed));

/**
 * Money that goes out is the customer's: his credit, or what he had paid for goods that come back. More would be a loan
 * out of the drawer, which is for those to give who may cancel sales. What was paid out before stays.
 */
export function checkPaidOut(bill: Bill, session: Session, old?: Bill) {
  const { payMoney, compId, due } = bill;
  if (payMoney >= 0 || !compId || may(Features.sale.invalidate, session)) return;
  const isKept = old?.compId === compId && payMoney >= old.payMoney - CENT && due <= old.due + CENT;
  // Some credit is of no sale: what is left of an order's deposit.
  const credit = Math.min(total('balance', compId), balancesOf(compId, session).balance);
  if (isKept || credit >= -CENT) return;
  const facts = factsFor(compId);
  const standings = standingsOf(facts);
  const before = owedIn(standingsOf(facts.filter(({ id }) => id !== bill.id)));
  const lentOn = (editedBill?: number) => openToSettle(compId, session, editedBill).lent;
  const isLent =
    (standings.get(bill.id)?.owed ?? 0) > CENT ||
    owedIn(standings) > before + CENT ||
    lentOn() > lentOn(bill.id) + CENT;
  if (isLent) refuse('退款金额超过可退金额');
}
