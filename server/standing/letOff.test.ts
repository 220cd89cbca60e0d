/*
 * Sells goods on credit, collects payments that let part of the price off, then checks what
 * customers have to their credit. One table of deeds drives the first test, which tries them in
 * ordered pairs on a newly opened shop; the others fix which sale bears a discount.
 */
import { expect, test } from 'vitest';
import type { Form } from '../core/people/session';
import {
  type Bill,
  bringBack,
  cancel,
  cents,
  collect,
  correct,
  pageOf,
  sell,
} from '../stories/deeds';
import { figures } from '../stories/figures';
import { planShop, shop } from '../stories/openStory';
import { ask } from '../stories/people';

const open = planShop();

interface Bills {
  sale: Bill;
  payment: Bill;
}

/**
 * The line takes the id of the sale's first stored line, so this suits only a sale with a single
 * line.
 */
const costs = (price: number) => (bills: Bills) => {
  const details = bills.sale.form.details.map((line: Form) => ({
    ...line,
    id: pageOf(bills.sale).details[0].id,
    realPrice: price,
    money: price,
  }));
  correct(bills.sale, { form: { details, main: { totalMoney: price } } });
};

const letsOff =
  (favorMoney: number) =>
  ({ payment }: Bills) =>
    correct(payment, { form: { main: { ...payment.form.main, favorMoney } } });

/**
 * Each key is both a test name and a second deed, so nine deeds make 81 pairs, a deed after itself
 * included.
 */
const DEEDS: Record<string, (bills: Bills) => unknown> = {
  'the sale is cancelled': ({ sale }) => cancel(sale),
  'the payment is cancelled': ({ payment }) => cancel(payment),
  'the coat comes back': ({ sale }) => bringBack(sale),
  'it had cost 300': costs(300),
  'it had cost 500': costs(500),
  'it was paid at once': ({ sale }) => correct(sale, { pay: { cash: 400 } }),
  'it was Ben’s': ({ sale }) => correct(sale, { to: 'Ben' }),
  'nothing was let off': letsOff(0),
  'more was let off': letsOff(150),
};
const NAMES = Object.keys(DEEDS);

function attempt(deed: () => unknown) {
  try {
    deed();
  } catch {
    // What can't be done any more leaves everything as it was.
  }
}

/** What customers have to their credit beyond the money that the shop got from them. */
function gained() {
  // With 300 paid and 100 let off, a returned coat leaves 300 on the balance and 300 in the
  // drawer: 0.
  const { drawer, balance, 'balance of Ben': bens } = figures();
  return cents(balance + bens - drawer);
}

test.each(NAMES)(
  'of a coat of which 300 were paid and 100 let off nobody has more or less once it is back: %s, and then whatever else',
  (first) => {
    // Collects the second deeds that leave a difference, so a failure names them.
    const found = NAMES.filter((then) => {
      open();
      const before = gained();
      const sale = sell({ goods: { coat: 1 }, pay: {} });
      const bills = { sale, payment: collect({ cash: 300, letOff: 100 }) };
      attempt(() => DEEDS[first](bills));
      attempt(() => DEEDS[then](bills));
      attempt(() => bringBack(sale, { as: 'credit' }));
      return gained() !== before;
    });
    expect(found).toEqual([]);
  },
);

test('a month’s discount comes off its largest purchase, and a small one still brings its price', () => {
  open();
  sell({ goods: { coat: 1 }, pay: {} });
  const belt = sell({ goods: { belt: 1 }, pay: {} });
  collect({ cash: 350, letOff: 60 });
  const { balance } = figures();
  // Had the belt borne a share of the 60, less than 50 would come back.
  bringBack(belt, { as: 'credit' });
  expect(figures().balance).toBe(cents(balance + 50));
});

test('a discount lowers what was sold, also for who owes more from before', () => {
  open();
  shop.customers.Dora = ask('vx-mdm-saveCustomer', { userName: 'Dora', balance: -1000 }).val;
  sell({ to: 'Dora', goods: { shirt: 1 }, pay: {} });
  collect({ to: 'Dora', cash: 1050, letOff: 50 });
  // The debts are 1000 and 100 for the shirt; the 50 comes off the shirt, leaving sales of 50.
  expect(figures()).toMatchObject({ sales: 50, 'balance of Dora': 0 });
});
