// @vitest-environment jsdom
import { expect } from 'vitest';
import { saveParam } from '../../server/core/params';
import { insert } from '../../server/core/records/record';
import { Features } from '../core/rights/Features';
import { CustomerEditStore } from '../customer/edit/CustomerEditStore';
import {
  buy,
  callOff,
  correctBought,
  countAtHand,
  enter,
  fetch,
  order,
  payLee,
  sendOver,
  takeIn,
} from './goodsDeeds';
import { recharge, SESSION } from './membership';
import { set, setRole } from './openDay';
import { openStories, paid, type Till } from './openTill';

/**
 * Plays short scenes from the shop's working day, each as one story, and checks what they do to
 * the shop's figures. A story has a title, the deeds to do, the expected change of each figure
 * and, where it matters, how often the till asks or that it refuses. The deeds run in order on the
 * till that is handed in, so whoever logged in last does what follows. What happens inside
 * till.yesterday belongs to the starting point and stays out of the expected figures. The names in
 * till.shop are shared, so stories that add one take it out again. The sums rest on 100 for a
 * shirt, 50 for a belt, 200 for trousers, 400 for a coat, and a tenth off for Anna.
 */
const story = openStories();

// --- At the till

story(
  'a cashier sells a shirt to somebody without a name',
  async (till) => {
    await till.logIn('cashier');
    await till.scan('shirt');
    await till.pay();
  },
  paid(100, { shirt: 1 }),
);

// Anna pays 90 of 100. This story and the next differ only in the order of name and scan, and must
// end alike: goods already on the bill get her price as soon as she is named.
story(
  'a cashier names Anna, then scans her shirt',
  async (till) => {
    await till.logIn('cashier');
    await till.name('Anna');
    await till.scan('shirt');
    await till.pay();
  },
  paid(90, { shirt: 1 }),
);

story(
  'a cashier scans a shirt, then names Anna',
  async (till) => {
    await till.logIn('cashier');
    await till.scan('shirt');
    await till.name('Anna');
    await till.pay();
  },
  paid(90, { shirt: 1 }),
);

// Ben has no discount, so naming him after the scan has to leave the 100 as it is.
story(
  'a trainee scans a shirt, then names Ben',
  async (till) => {
    await till.logIn('trainee');
    await till.scan('shirt');
    await till.name('Ben');
    await till.pay();
  },
  paid(100, { shirt: 1 }),
);

// Two shirts and a belt come to 2 × 100 + 50 = 250, and the 5 go off the whole bill: 245.
story(
  'a cashier takes 5 off two shirts and a belt',
  async (till) => {
    await till.logIn('cashier');
    await till.scan('shirt', { num: 2 });
    await till.scan('belt');
    await till.pay({ off: 5 });
  },
  paid(245, { shirt: 2, belt: 1 }),
);

story(
  'a cashier puts Anna’s shirt aside, and takes it up again',
  async (till) => {
    await till.logIn('cashier');
    await till.name('Anna');
    await till.scan('shirt');
    await till.putAside();
    await till.takeUp();
    await till.pay();
  },
  paid(90, { shirt: 1 }),
);

story(
  'a trainee goes on with a shirt that a cashier has put aside with 5 off, and adds a second one',
  async (till) => {
    await till.logIn('cashier');
    await till.scan('shirt');
    // The reduction is typed but not paid, so it has to travel with the bill that is put aside. It
    // stays at 5 when the trainee adds a second shirt: 200 − 5 = 195.
    await till.typePayment({ off: 5 });
    await till.putAside();
    await till.logIn('trainee');
    await till.takeUp();
    await till.scan('shirt');
    await till.pay();
  },
  paid(195, { shirt: 2 }),
);

// Run for both positions, since neither may lose what the owner granted. Anna's tenth comes off
// first, and the owner's 50 stay whole: 200 − 20 − 50 = 130.
for (const who of ['cashier', 'trainee'] as const) {
  story(
    `a ${who} goes on with trousers that the owner has put aside with 50 off, and names Anna`,
    async (till) => {
      await till.logIn('owner');
      await till.scan('trousers');
      await till.typePayment({ off: 50 });
      await till.putAside();
      await till.logIn(who);
      await till.takeUp();
      await till.name('Anna');
      await till.pay();
    },
    paid(130, { trousers: 1 }),
  );
}

for (const who of ['cashier', 'trainee'] as const) {
  story(
    `a ${who} takes the 150 that the owner has agreed to for trousers, and put aside`,
    async (till) => {
      await till.logIn('owner');
      await till.scan('trousers');
      // Here the owner fixes the sum to pay, not the amount to take off. Whoever takes the bill up
      // has to get 150 without typing it again.
      await till.typePayment({ to: 150 });
      await till.putAside();
      await till.logIn(who);
      await till.takeUp();
      await till.pay();
    },
    paid(150, { trousers: 1 }),
  );
}

// Unlike a name, taking goods off the bill cuts into what the owner granted. For Anna the trousers
// alone come to 180, and the expected 170 leaves 10 of the 60.
story(
  'a cashier goes on with trousers and a belt that the owner has put aside with 60 off; Anna leaves the belt',
  async (till) => {
    await till.logIn('owner');
    await till.scan('trousers');
    await till.scan('belt');
    await till.typePayment({ off: 60 });
    await till.putAside();
    await till.logIn('cashier');
    await till.takeUp();
    await till.name('Anna');
    await till.takeBack('belt');
    await till.pay();
  },
  paid(170, { trousers: 1 }),
);

story(
  'a cashier who sells at no wholesale price goes on with a shirt that the owner put aside at it, and adds another',
  async (till) => {
    const { shirt: id } = till.shop.goods;
    till.ask('vx-dres-saveGoods', { id, spuCommonDto: { stdprice1: 100, stdprice2: 40 } });
    // Both rights have to go before the cashier logs in: the one to the second price, and the one
    // to change prices by hand.
    for (const right of [Features.goods.stdprice2, Features.sale.modifyPrice]) {
      setRole('cashier', { withoutRight: right });
    }
    await set(till, { enable_multiple_stdprice: '1' });
    await till.scan('shirt');
    // Moves the shirt that is already on the bill to the second price, 40. The cashier's own shirt
    // is scanned later at 100, so the bill comes to 140: the first keeps its price, and the new
    // one doesn't inherit it.
    till.store.setPriceType(2);
    await till.putAside();
    await till.logIn('cashier');
    await till.takeUp();
    await till.scan('shirt', { size: 'L' });
    await till.pay();
  },
  paid(140, { shirt: 2 }),
);

// A price set by hand outlasts the name that follows. Anna's tenth neither replaces it, which
// would give 90, nor comes off it, which would give 85.5.
story(
  'a manager sells a shirt for 95, and then names Anna',
  async (till) => {
    await till.logIn('manager');
    await till.scan('shirt');
    await till.price('shirt', 95);
    await till.name('Anna');
    await till.pay();
  },
  paid(95, { shirt: 1 }),
);

story(
  'a cashier sells a shirt that a manager has just marked down to 80',
  async (till) => {
    await till.logIn('cashier');
    await till.markDown('shirt', 80);
    await till.sell('shirt');
  },
  paid(80, { shirt: 1 }),
);

// A belt marked down to 0 has no ordinary price, so the till asks once before it goes on. The belt
// adds nothing to the 400, but still leaves the stock.
story(
  'a cashier sells a coat, and a belt that has only a price for members, as the till says',
  async (till) => {
    await till.logIn('cashier');
    await till.markDown('belt', 0);
    await till.scan('coat');
    await till.scan('belt');
    await till.pay();
  },
  paid(400, { coat: 1, belt: 1 }),
  { asked: 1 },
);

story(
  'a cashier notes a new customer, and sells him a shirt',
  async (till) => {
    await till.logIn('cashier');
    const page = new CustomerEditStore();
    await page.loadCustDetails();
    page.setField({ key: 'userName' }, 'Dora', 'Dora');
    // The till looks customers up by name in this list, so Dora's new id has to be there before
    // the sale, and synchronise has to bring her to the till.
    till.shop.customers.Dora = (await page.save()).id;
    await till.synchronise();
    await till.sell('shirt', 'Dora');
    // Puts the names back to Anna and Ben, as later stories expect them.
    till.shop.customers = { Anna: till.shop.customers.Anna, Ben: till.shop.customers.Ben };
  },
  paid(100, { shirt: 1 }),
);

// --- Goods that come back

/** Anna has bought a small shirt yesterday. */
const annasShirt = (till: Till) =>
  till.yesterday(async () => {
    await till.logIn('cashier');
    return till.sell('shirt', 'Anna');
  });

/**
 * Swaps the small shirt for a large one. Whoever is logged in does it, so callers log in first;
 * after annasShirt that is still the cashier. The name comes before the return, as the shirt was
 * sold to Anna.
 */
async function exchangeAnnas(till: Till) {
  await till.name('Anna');
  await till.takeBack('shirt');
  await till.scan('shirt', { size: 'L' });
  await till.pay();
}

// Nothing changes in the figures: 90 come back and 90 are due, and stock is counted per goods, not
// per size, so one in and one out cancel each other.
story(
  'a cashier gives Anna a large shirt for the small one of yesterday',
  async (till) => {
    await annasShirt(till);
    await exchangeAnnas(till);
  },
  {},
);

// Today's price would be lower than what Anna paid, but an exchange for another size must not pay
// out the difference. The same holds for the week's 30% in the next story.
story(
  'the same, and shirts have been marked down to 80 since',
  async (till) => {
    await annasShirt(till);
    await till.markDown('shirt', 80);
    await exchangeAnnas(till);
  },
  {},
);

story(
  'the same, and shirts are 30% off this week',
  async (till) => {
    await annasShirt(till);
    till.discount('shirt', 30);
    await exchangeAnnas(till);
  },
  {},
);

story(
  'a trainee gives somebody without a name another size',
  async (till) => {
    await till.yesterday(async () => {
      await till.logIn('cashier');
      await till.sell('shirt');
    });
    await till.logIn('trainee');
    await till.takeBack('shirt');
    await till.scan('shirt', { size: 'L' });
    await till.pay();
  },
  {},
);

// The trousers cost 200 and the returned shirt is worth 100, so Ben pays the 100 between them.
story(
  'a cashier takes Ben’s shirt of yesterday, and gives him trousers',
  async (till) => {
    await till.logIn('cashier');
    await till.yesterday(() => till.sell('shirt', 'Ben'));
    await till.name('Ben');
    await till.takeBack('shirt');
    await till.scan('trousers');
    await till.pay();
  },
  paid(100, { shirt: -1, trousers: 1 }),
);

// This time the return outweighs the purchase, 100 − 200 = −100, and money leaves the drawer. The
// cashier can prepare such a bill, and the manager finishes it.
story(
  'a manager takes up Ben’s trousers against a shirt, which a cashier has put aside',
  async (till) => {
    await till.logIn('cashier');
    await till.yesterday(() => till.sell('trousers', 'Ben'));
    await till.name('Ben');
    await till.takeBack('trousers');
    await till.scan('shirt');
    await till.putAside();
    await till.logIn('manager');
    await till.takeUp();
    await till.pay();
  },
  paid(-100, { trousers: -1, shirt: 1 }),
);

// With nothing bought in exchange the whole 100 is paid out, and the till asks once before that. A
// cashier who tries the same further down gets nowhere.
story(
  'the owner takes a shirt back from somebody without a name',
  async (till) => {
    await till.logIn('owner');
    await till.yesterday(() => till.sell('shirt'));
    await till.takeBack('shirt');
    await till.pay();
  },
  paid(-100, { shirt: -1 }),
  { asked: 1 },
);

// Anna gets back the 90 she paid, not the 100 of the list price. The sale that annasShirt returns
// is what the refund needs to find its page.
story(
  'a manager takes Anna’s shirt back, on the page of its sale',
  async (till) => {
    const sale = await annasShirt(till);
    await till.logIn('manager');
    await till.refund(sale);
  },
  paid(-90, { shirt: -1 }),
);

// --- Sales that are corrected

const shirtOfYesterday = (till: Till) =>
  till.yesterday(async () => {
    await till.logIn('cashier');
    return till.sell('shirt');
  });

story(
  'a cashier gives yesterday’s sale a remark',
  async (till) => {
    await till.correct(await shirtOfYesterday(till));
    till.remark('No wool');
    await till.pay();
  },
  {},
);

// Both rows expect the same outcome. A correction starts from the price of the day of sale, so
// Anna's tenth is 10 of 100 even when shirts cost 80 by now. The drawer stays as it is, because
// the 10 go to her balance instead of being paid out.
for (const [name, price] of [
  ['a manager notes that yesterday’s shirt, sold for 100 without a name, was Anna’s', 100],
  ['the same, and shirts have been marked down to 80 since', 80],
] as const) {
  story(
    name,
    async (till) => {
      const sale = await shirtOfYesterday(till);
      await till.logIn('manager');
      if (price < 100) await till.markDown('shirt', price);
      await till.correct(sale);
      await till.name('Anna');
      await till.pay();
    },
    { sales: -10, performance: -10, 'Anna’s balance': 10 },
    { asked: 2 },
  );
}

// The total of the sale stays at 100 and only its way of payment changes, so the amount moves from
// the drawer to the card and no sales figure shows up.
story(
  'a cashier notes that a shirt was paid by card, and not in cash',
  async (till) => {
    await till.correct(await shirtOfYesterday(till));
    await till.pay({ on: '银行卡' });
  },
  { drawer: -100, card: 100 },
);

// The figures move by the added belt alone. The shirt was paid yesterday and must not be counted
// again.
story(
  'a cashier adds a belt to yesterday’s sale',
  async (till) => {
    await till.correct(await shirtOfYesterday(till));
    await till.scan('belt');
    await till.pay();
  },
  paid(50, { belt: 1 }),
  { asked: 1 },
);

// --- Customers’ money and orders

/** Ben has trousers since yesterday, and owes their 200. */
const owedTrousers = (till: Till) =>
  till.yesterday(async () => {
    await till.logIn('cashier');
    await till.name('Ben');
    await till.scan('trousers');
    // Paying 0 is what makes the debt: the goods are gone, and Ben's balance falls by 200.
    await till.pay({ money: 0 });
  });

// Collecting a debt is no sale. The money and the balance rise by 200, while the sales were
// counted yesterday.
story(
  'a cashier collects the 200 that Ben owes since yesterday',
  async (till) => {
    await owedTrousers(till);
    await till.collect('Ben', 200);
  },
  { drawer: 200, 'Ben’s balance': 200 },
);

story(
  'the same, but he pays 195, and 5 are let off',
  async (till) => {
    await owedTrousers(till);
    // The order of the keys matters: drawer stands after the spread, so 195 replaces what paid(-5)
    // says about it. The 5 let off lower the sales, and the balance rises by the full 200, as 195
    // + 5 settle the debt.
    await till.collect('Ben', 195, { off: 5 });
  },
  { ...paid(-5), drawer: 195, 'Ben’s balance': 200 },
);

// The 50 on top of the 500 are kept as gift money, apart from the balance that Anna paid for.
story(
  'a cashier recharges 500 for Anna',
  async (till) => {
    await till.logIn('cashier');
    await recharge(till, 500);
  },
  { drawer: 500, 'Anna’s balance': 500, 'Anna’s gift money': 50 },
);

// The deposit of 50 and the remaining 150 add up to one sale of 200, although they are paid on
// different days.
story(
  'a cashier orders trousers for Ben, who pays 50, and delivers them next day',
  async (till) => {
    await till.logIn('cashier');
    const id = await order(till, 'trousers', 50, 'Ben');
    till.nextDay();
    await fetch(id);
  },
  paid(200, { trousers: 1 }),
);

// The deposit comes in and goes out again, so every figure ends where it began. The till asks once
// before it cancels.
story(
  'a cashier cancels such an order, and Ben has his 50 back',
  async (till) => {
    await till.logIn('cashier');
    await callOff(await order(till, 'trousers', 50, 'Ben'));
  },
  {},
  { asked: 1 },
);

// --- Goods

story(
  'a storekeeper buys ten shirts from Lee, and pays',
  async (till) => {
    await till.logIn('storekeeper');
    await buy(till, 'shirt', { S: 10 });
  },
  { drawer: -500, 'shirt in stock': 10 },
);

story(
  'the same, and Lee lets 50 off',
  async (till) => {
    await till.logIn('storekeeper');
    await buy(till, 'shirt', { S: 10 }, { off: 50 });
  },
  { drawer: -450, 'shirt in stock': 10 },
);

// Yesterday's 500 already cover the purchase, so the drawer stays untouched and the advance is
// used up. The check of till.said makes sure that this happens without a word from the till.
story(
  'a storekeeper buys ten shirts from Lee, who has had 500 for them since yesterday',
  async (till) => {
    await till.yesterday(async () => {
      await till.logIn('owner');
      await payLee(till, 500);
    });
    await till.logIn('storekeeper');
    await buy(till, 'shirt', { S: 10 });
    expect(till.said).toBe(0);
  },
  { 'owed to Lee': 500, 'shirt in stock': 10 },
);

/** The storekeeper has bought, or ordered, ten shirts yesterday. */
const tenShirts = (till: Till, terms?: Parameters<typeof buy>[3]) =>
  till.yesterday(async () => {
    await till.logIn('storekeeper');
    return buy(till, 'shirt', { S: 10 }, terms);
  });

// Nine shirts cost 450, but 500 were paid. The 50 too much stay with Lee as a negative debt
// instead of coming back into the drawer.
story(
  'a storekeeper notes that of yesterday’s ten paid shirts only nine came',
  async (till) => {
    await correctBought(till, await tenShirts(till), { num: 9 });
  },
  { 'owed to Lee': -50, 'shirt in stock': -1 },
  { asked: 1 },
);

// An order alone neither fills the stock nor makes a debt. Both follow what is taken in: 8 shirts,
// and 8 × 50 = 400.
story(
  'a receiver takes in eight of ten ordered shirts',
  async (till) => {
    const id = await tenShirts(till, { isOrder: true, onCredit: true });
    await till.logIn('receiver');
    await takeIn(till, id, 8);
  },
  { 'owed to Lee': 400, 'shirt in stock': 8 },
);

// A negative number sends goods back. The 2 × 50 come off the debt to Lee, and the drawer isn't
// touched.
story(
  'a receiver sends two of ten unpaid shirts back',
  async (till) => {
    await tenShirts(till, { onCredit: true });
    await till.logIn('receiver');
    await buy(till, 'shirt', { S: -2 });
  },
  { 'owed to Lee': -100, 'shirt in stock': -2 },
);

story(
  'a storekeeper sends three shirts to the other shop, where they are taken in',
  async (till) => {
    await till.logIn('storekeeper');
    await sendOver('shirt', 3);
  },
  { 'shirt in stock': -3 },
);

story(
  'a receiver counts nine shirts where there should be ten',
  async (till) => {
    await till.logIn('receiver');
    await countAtHand('shirt', 9);
  },
  { 'shirt in stock': -1 },
);

// The storekeeper enters the goods and sells them in one go, so the till has to know the scarf
// right after it was noted.
story(
  'a storekeeper notes a new scarf for 60, and sells one',
  async (till) => {
    await till.logIn('storekeeper');
    await enter(till, 'scarf', { price: 60 });
    await till.sell('scarf');
    // Takes the scarf out of the shared list again, so that later stories start with the usual
    // goods.
    delete till.shop.goods.scarf;
  },
  paid(60),
);

// --- What a position doesn’t allow

story(
  'a cashier can’t pay somebody out for a shirt',
  async (till) => {
    await till.logIn('cashier');
    await till.yesterday(() => till.sell('shirt'));
    await till.takeBack('shirt');
    await till.pay();
  },
  {},
  { asked: 1 },
);

// The refusal concerns the reduction, not the sale: the coat is still paid, at its full 400.
story(
  'a cashier can’t take 20 off a coat',
  async (till) => {
    await till.logIn('cashier');
    await till.scan('coat');
    await till.pay({ off: 20 });
  },
  paid(400, { coat: 1 }),
  { isRefused: true },
);

// With a least share of 0.9 a coat of 400 may go down to 360. The share is measured on the list
// price and covers price and reduction together: 380 − 20 = 360 passes, while 360 − 20 = 340
// fails, though it is more than 0.9 × 360 = 324. After a refusal the price that was set remains
// due.
for (const [deed, price, off, due, isRefused] of [
  ['takes 40 off a coat', 400, 40, 360, false],
  ['can’t take 41 off a coat', 400, 41, 400, true],
  ['sells a coat for 380, and takes 20 off', 380, 20, 360, false],
  ['sells a coat for 360, and can’t take 20 off as well', 360, 20, 360, true],
] as const) {
  story(
    `a manager who may give 10% ${deed}`,
    async (till) => {
      setRole('manager', { leastShare: 0.9 });
      await till.logIn('manager');
      await till.scan('coat');
      await till.price('coat', price);
      await till.pay({ off });
    },
    paid(due, { coat: 1 }),
    { isRefused },
  );
}

// The offer takes 100 off from 400 on, so the coat costs 300, already below the 360 that this
// manager may go down to. Her own 40 are refused on top, and the offer's price stays.
story(
  'a manager who may give 10% can’t take 40 off a coat whose price an offer holds',
  async (till) => {
    setRole('manager', { leastShare: 0.9 });
    saveParam('shop', SESSION.shopId, 'full_reduction_model', '0', SESSION);
    const execVal = { execType: 22, execOther: [{ num: 400, value: 100 }] };
    // The days reach far to both sides, so the offer is valid whatever day the story is played on.
    const days = { startDate: '2020-01-01 00:00:00', endDate: '2099-12-31 23:59:59' };
    const offer = { ...days, actType: 8, shopIds: '-1', spuRange: 1, ruleType: 2, execVal };
    insert('activity', offer, SESSION);
    await till.logIn('manager');
    await till.scan('coat');
    await till.pay({ off: 40 });
  },
  paid(300, { coat: 1 }),
  { isRefused: true },
);

story(
  'a cashier can’t set another price for shirts',
  async (till) => {
    await till.logIn('cashier');
    await till.scan('shirt');
    await till.price('shirt', 80);
    await till.pay();
  },
  paid(100, { shirt: 1 }),
  { isRefused: true },
);

// The refusal comes on opening the correction, before there is anything to type or to pay.
story(
  'a trainee can’t give a sale a remark',
  async (till) => {
    const sale = await shirtOfYesterday(till);
    await till.logIn('trainee');
    await till.correct(sale);
  },
  {},
  { isRefused: true },
);
