import { expect, test } from 'vitest';
import { accountOf, openBalances } from './account';
import type { Entry } from './entry';

const bill = (id: number, facts: Partial<Entry>): Entry => ({ id, money: 0, ...facts });

/** Pieces of one line, whose number is that of the sale. */
const sale = (id: number, price: number, money: number, num: number, more: Partial<Entry> = {}) =>
  bill(id, { price, money, sold: [{ id, num, money: price }], shop: { decimals: 2 }, ...more });

const back = (of: number, num: number, money: number) => [{ sale: of, line: of, num, money }];

const told = (bills: Entry[]) => {
  const { bills: all } = accountOf(bills);
  return [...all.values()].map(({ worth, owed, credit }) => [worth, owed, credit]);
};

test.each<[string, Entry[], number[][]]>([
  [
    'goods end their own debt, and those that were got for them are owed',
    [
      sale(1, 500, 0, 5),
      sale(2, 200, 200, 2, { returned: back(1, 1, 100) }),
      bill(3, { money: 100, returned: back(1, 1, 100) }),
    ],
    [
      [300, 300, 0],
      [200, 100, 0],
      [0, 0, 0],
    ],
  ],
  [
    'money pays the debts that its bill settles, its own goods, and then the oldest debts',
    [
      sale(1, 100, 0, 1),
      sale(2, 100, 0, 1, { settledBy: 3 }),
      sale(3, 50, 170, 1),
      bill(4, { money: 100 }),
    ],
    [
      [100, 0, 0],
      [100, 0, 0],
      [50, 0, 0],
      [0, 0, 20],
    ],
  ],
  [
    'an older bill pays its own goods and what was owed then, and is credit for newer ones',
    [
      sale(1, 40, 0, 1),
      sale(2, 100, 0, 1, { settledBy: 4 }),
      sale(3, 100, 350, 1),
      sale(4, 50, 150, 1, { settledBy: 3 }),
      sale(5, 250, 0, 1, { settledBy: 3 }),
    ],
    [
      [40, 0, 0],
      [100, 0, 0],
      [100, 0, 0],
      [50, 0, 0],
      [250, 40, 0],
    ],
  ],
  [
    'credit for goods that came back pays what is bought next, and then his recharged money',
    [
      sale(1, 400, 400, 1),
      bill(2, { money: 400, returned: back(1, 1, 400) }),
      bill(3, { money: 300, recharge: 'money' }),
      sale(4, 500, 0, 1),
      sale(5, 300, 0, 1),
    ],
    [
      [0, 0, 0],
      [0, 0, 0],
      [0, 0, 0],
      [500, 0, 0],
      [300, 100, 0],
    ],
  ],
  [
    'credit and debts that one bill settles pay each other, also where nothing else is one purse',
    [
      bill(1, { money: 150, settledBy: 3, stored: 0 }),
      sale(2, 100, 0, 1, { settledBy: 3, stored: 0 }),
      sale(3, 400, 350, 1, { stored: 0 }),
    ],
    [
      [0, 0, 0],
      [100, 0, 0],
      [400, 0, 0],
    ],
  ],
  [
    'a deposit pays its own order and nothing else',
    [sale(1, 100, 0, 1), bill(2, { deposit: 100 }), sale(3, 400, 300, 1, { orderId: 2 })],
    [
      [100, 100, 0],
      [0, 0, 0],
      [400, 0, 0],
    ],
  ],
  [
    'what is left of an ended order pays later debts, also where other credit waits until it is named',
    [
      bill(1, { money: 30, stored: 0 }),
      bill(2, { money: 80, deposit: 0, stored: 0 }),
      sale(3, 100, 0, 1, { stored: 0 }),
    ],
    [
      [0, 0, 30],
      [0, 0, 0],
      [100, 20, 0],
    ],
  ],
  [
    'an older bill pays what the newer one that it settles was to pay of a still newer one',
    [
      sale(1, 100, 140, 1),
      sale(2, 50, 50, 1, { settledBy: 1 }),
      sale(3, 40, 0, 1, { settledBy: 2 }),
    ],
    [
      [100, 0, 0],
      [50, 0, 0],
      [40, 0, 0],
    ],
  ],
  [
    'what is let off lowers the newest debts, and what nobody owed is credit',
    [sale(1, 100, 40, 1), sale(2, 100, 0, 1), bill(3, { letOff: 170, money: 0 })],
    [
      [30, 0, 0],
      [0, 0, 0],
      [0, 0, 10],
    ],
  ],
  [
    'what is let off of debts that its bill settles lowers these, though another one is newer',
    [sale(1, 100, 0, 1, { settledBy: 3 }), sale(2, 100, 0, 1), bill(3, { letOff: 5, money: 95 })],
    [
      [95, 0, 0],
      [100, 100, 0],
      [0, 0, 0],
    ],
  ],
  [
    'what is paid out too much is of his credit, and then owed again for his goods',
    [
      sale(1, 200, 200, 2),
      bill(2, { money: 30 }),
      bill(3, { money: 0, isRefund: true, returned: back(1, 1, 100) }),
      bill(4, { money: -150, returned: [] }),
    ],
    [
      [100, 100, 0],
      [0, 0, 0],
      [0, 0, 0],
      [0, 20, 0],
    ],
  ],
])('%s', (_what, bills, expected) => {
  expect(told(bills)).toEqual(expected);
});

test('dearer goods are the same purchase up to what the first ones had cost, with the gifts that had paid it', () => {
  const first = sale(1, 500, 500, 5, { gift: 100 });
  const cheaper = sale(2, 60, 60, 1, { returned: back(1, 5, 500) });
  const same = sale(3, 60, 60, 1, { returned: back(2, 1, 60) });
  const more = sale(4, 300, 300, 3, { returned: back(3, 1, 60) });
  const paid = [2, 3, 4].map((num) => {
    return accountOf([first, cheaper, same, more].slice(0, num)).bills.get(1)?.paid;
  });
  expect(paid).toMatchObject([60, 60, 300].map((money) => ({ money, gift: 60, owed: 0 })));
});

test.each([
  ['another size keeps what it had brought', 359, 379],
  ['nothing of it is left once the goods are back', 0, 0],
])('a fee stays with the shop: %s', (_what, price, left) => {
  const rule = { money: 1, score: 1, round: '3', times: 1, beside: 0 };
  const terms = { ...rule, byStored: true, byGift: true, byPoints: true };
  const points = { score: 0, usedScore: 0, terms };
  const first = sale(1, 379, 379, 1, { fee: 20, points: { ...points, score: 379 } });
  const second = sale(2, price, price, 1, { returned: back(1, 1, 359), points });
  const own = accountOf([first, second]).bills.get(1);
  expect([own?.paid.money, own?.score]).toEqual([left, left]);
});

test('a fee counts once where one piece was exchanged, and the other came back but leaves what it had brought', () => {
  const first = sale(1, 220, 220, 2, { fee: 20 });
  const exchange = sale(2, 100, 100, 1, { returned: back(1, 1, 100) });
  const refund = bill(3, { money: 0, isRefund: true, returned: back(1, 1, 100) });
  const own = accountOf([first, exchange, refund]).bills.get(1);
  const left = own?.returns.find((one) => one.bill === 3);
  expect([own?.paid.money, left?.money]).toEqual([120, 100]);
});

test('gift money that went back with one piece paid none of the others, though their recharge was cancelled since', () => {
  const first = sale(1, 500, 300, 5, { gift: 100 });
  const piece = bill(2, { money: 80, gift: -20, returned: back(1, 1, 100) });
  const own = accountOf([first, piece]).bills.get(1);
  expect([own?.gift, own?.owed]).toEqual([80, 120]);
});

test('what is let off of goods that somebody got in exchange, nobody owes for the first ones', () => {
  const exchange = sale(2, 500, 500, 5, { returned: back(1, 5, 500) });
  const payment = bill(3, { money: 499.5, letOff: 0.5 });
  const first = accountOf([sale(1, 500, 0, 5), exchange, payment]).bills.get(1);
  expect(first?.paid).toMatchObject({ money: 499.5, gift: 0, owed: 0 });
});

test('a recharge pays the debts of its day, and others like goods that are bought from it', () => {
  const recharge = bill(2, { money: 1000, recharge: 'money', paidDebt: 100 });
  const { bills, money } = accountOf([sale(1, 400, 0, 1), recharge]);
  expect([bills.get(1)?.owed, money.recharges.get(2), money.recharged]).toEqual([0, 900, 600]);
});

test('money that was recharged last is paid out first', () => {
  const recharges = [1, 2, 3].map((id) => bill(id, { money: 100, recharge: 'money' }));
  const payout = bill(4, { money: -150, recharge: 'money' });
  const { money } = accountOf([...recharges, payout]);
  expect([...money.recharges.values()]).toEqual([100, 50, 0]);
});

test('without decimals what comes back is whole money, and all of it together', () => {
  const parts = [1, 2].map((num) => {
    const returned = num > 1 ? back(1, 1, 26) : [];
    const { bills } = accountOf([
      sale(1, 78, 78, 3, { shop: { decimals: 0 } }),
      bill(2, { money: 0, returned }),
    ]);
    return bills.get(1)?.worth;
  });
  expect(parts).toEqual([78, 52]);
});

test('what is left open of a settled bill stands with the one that settled it', () => {
  // An older program settled a collection without what was let off with it.
  const bills = [
    sale(1, 100, 100, 1),
    bill(2, { money: 15, letOff: 3, settledBy: 3 }),
    sale(3, 100, 85, 1),
  ];
  expect([...openBalances(accountOf(bills))]).toEqual([[3, 3]]);
});

test('a debt that goes on from bill to bill for years is told at once', () => {
  const count = 2000;
  const bills = Array.from({ length: count }, (_, index) =>
    sale(index + 1, 100, index ? 100 : 70, 1, { settledBy: index + 1 < count ? index + 2 : 0 }),
  );
  expect([...openBalances(accountOf(bills))]).toEqual([[count, -30]]);
});
