import { roundAmount } from '../../src/bill/editor/roundAmount';
import type { Fields, NamedSku } from '../core/forms/form';
import { shopMoney } from '../core/params';
import type { Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { factsFor } from '../standing/facts';
import { standingsOf } from '../standing/standing';
import { type Bought, broughtFrom, takeLatest } from './lastBought';

/** What pieces are worth that their customers still have, or had before the edited bill, with all that was taken off. */
function worthOf(pieces: Bought[], editedBill: number) {
  const sales = new Map<number, number[]>();
  // Who isn't known has each sale alone.
  for (const { bill, compId } of pieces) {
    sales.set(compId || -bill, [...(sales.get(compId) ?? []), bill]);
  }
  const standings = new Map(
    [...sales].flatMap(([who, bills]) => {
      const facts = factsFor(Math.max(0, who), bills);
      return [...standingsOf(facts.filter(({ id }) => id !== editedBill))];
    }),
  );
  return pieces.reduce((all, { bill, id, num }) => {
    const line = standings.get(bill)?.goods?.lines.get(id);
    return all + (line?.num ? (line.money * num) / line.num : 0);
  }, 0);
}

/**
 * What was last really paid for a piece that comes back. Of several pieces it is the average, so that together they don't
 * bring more than they cost. Other lines of the same bill have taken some already.
 */
export function returnPriceOf(
  asked: NamedSku & Fields<'num' | 'compId' | 'id' | 'relBillDetId'>,
  session: Session,
  taken?: Map<number, number>,
): number | undefined {
  const count = Math.abs(amount(asked.num)) || 1;
  const pieces = takeLatest(broughtFrom(asked, asked, session), count, taken);
  if (!pieces.length) return undefined;
  const { decimals, coins } = shopMoney(session);
  const unit = 10 ** decimals;
  const price = worthOf(pieces, amount(asked.id)) / sum(pieces.map(({ num }) => num));
  return pieces.length > 1 || pieces[0].num > 1
    ? Math.floor(price * unit + 1e-6) / unit
    : roundAmount(price, coins, decimals);
}
