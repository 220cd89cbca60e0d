import type { Form } from '../../core/people/session';
import type { deedsOf } from './deeds';
import type { Life, Saved } from './Life';

const MOST_TRIES = 80;

/** Everything that somebody has bought or paid in is brought back or cancelled, in any order. Gives what stays. */
export function bringAllBack(life: Life, { takeBack, bringBack }: ReturnType<typeof deedsOf>) {
  const { random } = life;
  const hasGoods = (bill: Saved) =>
    life.page(bill).details.some(({ num, returnNum }: Form) => num > returnNum);
  const open = () =>
    life.bills.filter((bill) =>
      bill.kind === 'sale' ? hasGoods(bill) : !['refund', 'payment'].includes(bill.kind),
    );
  for (let tries = 0; tries < MOST_TRIES; tries += 1) {
    const bill = random.pick(open());
    if (!bill) return [];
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
