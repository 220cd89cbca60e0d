// @vitest-environment jsdom

import { expect } from 'vitest';
import { Features } from '../core/rights/Features';
import { LanguageType } from '../print/LanguageType';
import { paperPictures } from '../print/paper/drawing';
import { buy, count, fetch, order } from './goodsDeeds';
import { openDay, prepareDay, pricesChangeBy, set, setRole, soldAt } from './openDay';
import type { Till } from './openTill';
import {
  labelPurchase,
  nameWholesaler,
  papers,
  photographBill,
  printSale,
  scanBill,
  sendJackets,
  setUpPrinter,
} from './paperDeeds';

const sold = soldAt({ coat: 200, shirt: 50, belt: 25, scarf: 10, jacket: 50 });

const story = openDay(
  (shop) => {
    prepareDay(shop, { scarf: { price: 19.9, cost: 10 } });
    nameWholesaler();
  },
  {
    ignored: /^(points|level)/,
  },
);

const rounded = { sales_roundoff_mode: '1' };
const withoutCents = { price_scale: '0' };
const withoutCredit = { sales_bill_allow_balance: '0' };
const countedOut = { invinout_checknum: '1' };

async function remark(till: Till, sale: number) {
  await till.correct(sale);
  till.remark('No wool');
  await till.pay();
}

// --- Rounding and cents

const roundedScarf = async (till: Till) => {
  await set(till, rounded);
  return till.sell('scarf');
};

story('Bills are rounded to whole sums, and a scarf is sold', roundedScarf, sold(20, { scarf: 1 }));

story(
  'The same, and it comes back next day',
  async (till) => {
    const sale = await roundedScarf(till);
    till.nextDay();
    await till.refund(sale);
  },
  '',
);

story(
  'The same, and it is given for another size next day',
  async (till) => {
    await roundedScarf(till);
    till.nextDay();
    await till.takeBack('scarf');
    await till.scan('scarf', { size: 'L' });
    await till.pay();
  },
  sold(20, { scarf: 1 }),
);

story(
  'A scarf is sold for 19.90; from the next day on bills are rounded, and it comes back',
  async (till) => {
    const sale = await till.sell('scarf');
    till.nextDay();
    await set(till, rounded);
    await till.refund(sale);
  },
  ['', sold(-0.1, {})],
);

story(
  'A scarf is sold for 19.90; from the next day on bills are rounded, and that one gets a remark',
  async (till) => {
    const sale = await till.sell('scarf');
    till.nextDay();
    await set(till, rounded);
    await remark(till, sale);
  },
  sold(19.9, { scarf: 1 }),
);

story(
  'Bills are rounded, and a scarf comes from Lee for 10.40, on credit',
  async (till) => {
    await set(till, rounded);
    await buy(till, 'scarf', { S: 1 }, { cost: 10.4, onCredit: true });
  },
  'owed to Lee 10.4, purchases 10.4, stock of scarf 1, worth 10',
);

const PRICES = { shirt: 100, trousers: 200, coat: 400, belt: 50, scarf: 19.9 };

/** What is asked for a scarf once there are no cents. */
const wholePrices = [
  ...['S', 'L'].flatMap((size) => [
    `price of scarf ${size} 0.1`,
    `price of scarf ${size} for Anna 0.09`,
    `label of scarf ${size} 0.1`,
    `label of scarf ${size} there 0.1`,
  ]),
  'price of scarf in lists 0.1',
].join(', ');

story(
  'The shop reckons without cents, and ten scarves are sold',
  async (till) => {
    await set(till, withoutCents);
    await till.scan('scarf', { num: 5 });
    await till.scan('scarf', { size: 'L', num: 5 });
    await till.pay();
  },
  `${sold(200, { scarf: 10 })}, ${wholePrices}`,
);

story(
  'A scarf is sold for 19.90; from the next day on the shop has no cents, and that one gets a remark',
  async (till) => {
    const sale = await till.sell('scarf');
    till.nextDay();
    await set(till, withoutCents);
    await remark(till, sale);
  },
  `${sold(19.9, { scarf: 1 })}, ${wholePrices}`,
);

// --- Stock

const sixBelts = async (till: Till) => {
  await till.scan('belt', { num: 6 });
  await till.pay();
  till.nextDay();
};

story(
  'Six belts are sold of five, and next day five come for 125',
  async (till) => {
    await sixBelts(till);
    await buy(till, 'belt', { S: 5 });
  },
  `${sold(300, { belt: 1 })}, drawer 175, cost of goods 150, profit 150, profit by goods 150, left 150, purchases 125`,
);

story(
  'Six belts are sold of five, and three are counted',
  async (till) => {
    await sixBelts(till);
    await count(till, 'belt', { S: 3 });
  },
  `${sold(300, { belt: 6 })}, stock of belt -2, worth -50`,
);

story(
  'Nothing may go out that isn’t there: six belts are scanned, then five are sold',
  async (till) => {
    await set(till, countedOut);
    await till.scan('belt', { num: 6 });
    await till.pay();
  },
  sold(250, { belt: 5 }),
  true,
);

story(
  'Nothing may go out that isn’t there: the last belts in S are sold; next day one comes back for another size, and both are scanned',
  async (till) => {
    await set(till, countedOut);
    await till.scan('belt', { num: 5 });
    await till.pay();
    till.nextDay();
    await till.scan('belt');
    await till.scan('belt', { size: 'L' });
    await till.pay();
  },
  sold(250, { belt: 5 }),
);

// --- Returns, prices and credit

const afterDays = (days: number) => async (till: Till) => {
  await set(till, { sales_backmat_expiredays: '7', sales_back_expiredays_level: '2' });
  await till.sell('coat', 'Ben');
  for (let day = 0; day < days; day += 1) till.nextDay();
  await till.name('Ben');
  await till.takeBack('coat');
  await till.pay();
};

story('Goods are taken back for 7 days: a coat comes on the seventh', afterDays(7), '');

story(
  'Goods are taken back for 7 days: a coat comes on the eighth',
  afterDays(8),
  sold(400, { coat: 1 }),
  true,
);

story(
  'Everybody pays what members do, and a coat is sold',
  async (till) => {
    await set(till, { default_stdprice: '2' });
    await till.sell('coat');
  },
  `${sold(360, { coat: 1 })}, ${pricesChangeBy(-0.1, PRICES, [
    ...['S', 'L'].flatMap((size) => [
      `price of * ${size}`,
      `label of * ${size}`,
      `label of * ${size} there`,
    ]),
    'price of * in lists',
  ])}`,
);

story(
  'There is one price for everybody, and Anna buys a coat',
  async (till) => {
    await set(till, { enable_multiple_stdprice: '0' });
    await till.sell('coat', 'Anna');
  },
  `${sold(400, { coat: 1 })}, ${pricesChangeBy(0.1, PRICES, [
    'price of * S for Anna',
    'price of * L for Anna',
  ])}`,
);

story(
  'The till remembers what a customer paid: Anna got a shirt for 80, and buys another one',
  async (till) => {
    await set(till, { sales_use_lastsaleprice: '1' });
    await till.name('Anna');
    await till.scan('shirt');
    await till.price('shirt', 80);
    await till.pay();
    till.nextDay();
    await till.sell('shirt', 'Anna');
  },
  sold(160, { shirt: 2 }),
);

story(
  'Nobody may owe anything: Anna wants a coat on credit, and then pays',
  async (till) => {
    await set(till, withoutCredit);
    await till.name('Anna');
    await till.scan('coat');
    await till.pay({ money: 0 });
    await till.pay();
  },
  sold(360, { coat: 1 }),
  true,
);

story(
  'Nobody may owe anything: Anna orders a coat with 100 paid, and fetches it',
  async (till) => {
    await set(till, withoutCredit);
    await fetch(await order(till, 'coat', 100));
  },
  sold(360, { coat: 1 }),
);

story(
  'Anna owes a coat; from the next day on nobody may, and its sale gets a remark',
  async (till) => {
    await till.name('Anna');
    await till.scan('coat');
    const sale = Number(await till.pay({ money: 0 }));
    till.nextDay();
    await set(till, withoutCredit);
    await remark(till, sale);
  },
  `${sold(360, { coat: 1 })}, drawer 0, taken 0, balance -360, unpaid for coat 360`,
);

// --- What people may do

story(
  'Cashiers may take nothing off a bill: one tries to take off 5',
  async (till) => {
    setRole('cashier', { withoutRight: Features.sale.wipeZero });
    await till.logIn('cashier');
    await till.scan('coat');
    await till.pay({ off: 5 });
  },
  `${sold(400, { coat: 1 })}, performance of the owner 0, performance of Tom 400`,
  true,
);

story(
  'Managers may give 10 % at most: one types 350 for a coat, and then 360',
  async (till) => {
    setRole('manager', { leastShare: 0.9 });
    await till.logIn('manager');
    await till.scan('coat');
    await till.price('coat', 350);
    await till.price('coat', 360);
    await till.pay();
  },
  `${sold(360, { coat: 1 })}, performance of the owner 0, performance of Mei 360`,
  true,
);

// --- Receipts and labels

const says = (paper: string, money: number) => expect(paper).toContain(`${money}.00`);

const aCoat = sold(400, { coat: 1 });

story(
  'A receipt is printed, and once more',
  async (till) => {
    await setUpPrinter('bill');
    const sale = await till.sell('coat');
    await printSale(sale);
    await printSale(sale);
    expect(papers()).toHaveLength(2);
    for (const paper of papers()) says(paper, 400);
  },
  aCoat,
);

story(
  'Each receipt comes out twice, in English',
  async (till) => {
    const copies = new Map([['1', 2]]);
    await setUpPrinter('bill', { printLanguage: LanguageType.EN, printNumMap: copies });
    await printSale(await till.sell('coat'));
    const [both] = papers();
    expect(paperPictures(both)).toHaveLength(2);
    says(both, 400);
    expect(both).toContain('Total');
  },
  aCoat,
);

story(
  'The printer stops within a receipt, which is printed once more',
  async (till) => {
    const printer = await setUpPrinter('bill', {}, true);
    const sale = await till.sell('coat');
    printer.breaksAfter = 50;
    await printSale(sale);
    printer.breaksAfter = Number.POSITIVE_INFINITY;
    printer.tearOff();
    await printSale(sale);
    says(printer.text, 400);
  },
  aCoat,
  true,
);

story(
  'A receipt is printed; 380 were agreed for the coat, which is corrected, and printed again',
  async (till) => {
    await setUpPrinter('bill');
    const sale = await till.sell('coat');
    await printSale(sale);
    await till.correct(sale);
    await till.price('coat', 380);
    await till.pay();
    await printSale(sale);
    const [before, after] = papers();
    says(before, 400);
    says(after, 380);
  },
  sold(380, { coat: 1 }),
);

/** So many labels say what a piece costs. */
function expectLabels(num: number, price: number) {
  const [labels] = papers();
  expect(labels).toContain(`￥${price}.00`);
  expect(labels).toMatch(new RegExp(`^! 0 200 200 \\d+ ${num}\\r$`, 'm'));
}

story(
  'Five coats come, and each gets its label',
  async (till) => {
    await setUpPrinter('barcode');
    await labelPurchase(await buy(till, 'coat', { S: 5 }));
    expectLabels(5, 400);
  },
  'drawer -1000, purchases 1000, stock of coat 5, worth 1000',
);

// --- Scanners, and scanned bills

story(
  'A scanner reads two coats and a belt for an open sale',
  async (till) => {
    await till.scan('coat', { num: 2 });
    await till.scan('belt');
    await till.pay();
  },
  sold(850, { coat: 2, belt: 1 }),
);

/** So many jackets have come, of which the shop owes 50 each. */
const jackets = (num: number) => {
  const prices = pricesChangeBy(1, { jacket: 100 }, [
    'price of * S',
    'label of * S',
    'label of * S there',
    'price of * in lists',
  ]);
  return [
    prices,
    'price of jacket S for Anna 90',
    `stock of jacket ${num}`,
    'cost of jacket 50',
    `worth ${50 * num}`,
    `purchases ${50 * num}`,
    `owed to the wholesaler ${50 * num}`,
  ].join(', ');
};

story(
  'His bill is scanned, the jackets get labels, and one is sold',
  async (till) => {
    await setUpPrinter('barcode');
    await labelPurchase(await scanBill(till, sendJackets(10)));
    expectLabels(10, 100);
    await till.sell('jacket');
  },
  `${jackets(10)}, ${sold(100, { jacket: 1 })}, stock of jacket 9, worth 450`,
);

story(
  'Only eight have come',
  async (till) => {
    await scanBill(till, sendJackets(10), 8);
  },
  jackets(8),
);

story(
  'His bill is photographed, and then scanned by somebody else',
  async (till) => {
    const bill = sendJackets(10);
    await photographBill(till, bill);
    await till.logIn('manager');
    await scanBill(till, bill).catch(({ message }: Error) => till.refused.push(message));
  },
  jackets(10),
  true,
);
