/*
 * Undoes a life bill by bill in random order: a round draws one bill that is still open and
 * cancels it, takes its goods back, or brings goods back without it. A bill that stays open can be
 * drawn again, until none is left or the tries run out.
 */
import type { Form } from '../../core/people/session';
import type { deedsOf } from './deeds';
import type { Life, Saved } from './Life';

const MOST_TRIES = 80;

/** Everything that somebody has bought or paid in is brought back or cancelled, in any order. Gives what stays. */
export function bringAllBack(
  life: Life,
  { takeBack, bringBack, recharge }: ReturnType<typeof deedsOf>,
) {
  const { random } = life;
  const hasGoods = (bill: Saved) =>
    life.page(bill).details.some(({ num, returnNum }: Form) => num > returnNum);
  // Either recharges stay and the balances are evened out at the end, or recharges are cancelled
  // like other bills.
  const isPaidOut = random.chance(0.5);
  const stay = ['refund', 'payment', ...(isPaidOut ? ['recharge'] : [])];
  const open = () =>
    life.bills.filter((bill) =>
      bill.kind === 'sale' ? hasGoods(bill) : !stay.includes(bill.kind),
    );
  for (let tries = 0; tries < MOST_TRIES; tries += 1) {
    const bill = random.pick(open());
    if (!bill) {
      for (const compId of isPaidOut ? life.people : []) {
        const { balance } = life.purse(compId);
        if (balance) recharge(compId, -balance);
      }
      return [];
    }
    if (bill.kind !== 'sale' || life.waits(bill) || random.chance(0.4)) life.cancel(bill);
    else if (!bill.form.main.compId || random.chance(0.5)) {
      takeBack(
        bill,
        bill.form.details.map(() => 99),
      );
    } else bringBack(bill.form.main.compId);
  }
  return open();
}
