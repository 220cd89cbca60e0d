/*
 * Plays out how goods are bought, ordered, returned, counted, moved between two shops and sold,
 * and compares what each story changes with a short text. A story passes `story` a title, a deed
 * and the expected text, whose numbers are differences from the shop that `open` prepares, not
 * totals: "coats 10" means ten more than the ten already there. The deeds hand bills to one
 * another, so a saved bill goes straight into its correction, cancellation or receipt, and
 * `nextDay` separates steps that belong to different days. One plain test opens the shop itself,
 * because it looks back at the figures of a past day.
 */
import { expect, test } from 'vitest';
import type { Form } from '../core/people/session';
import { dateText } from '../core/records/record';
import { send, unpack } from './chainDeeds';
import {
  act,
  bringBack,
  correct,
  head,
  payways,
  pieceOf,
  recharge,
  type Sale,
  sell,
} from './deeds';
import { nextDay, planShop } from './openStory';
import { joinPartner } from './partners';
import { ask, HERE, THERE } from './people';
import {
  buy,
  buyWaiting,
  cancelBought,
  changeCard,
  correctBought,
  count,
  dueTo,
  enterBatch,
  enterGoods,
  finishThere,
  goodsForm,
  orderThere,
  paySupplier,
  receive,
  refuseGoods,
  sellThere,
  sendBack,
  sendOver,
  setStock,
  storeOrdered,
} from './stockDeeds';
import { storiesIn, type Words } from './story';

/**
 * Short words for the expected texts. One word may stand for two facts: "jackets 9" claims a stock
 * of 9 and also a cost of 50, so each way of entering jackets has to end at the same cost.
 */
const words: Words = {
  coats: (num) => `stock of coat ${num}`,
  'coats there': (num) => `stock of coat there ${num}`,
  'coat costs': (money) => `cost of coat ${money}`,
  belts: (num) => `stock of belt ${num}`,
  jackets: (num) => `stock of jacket ${num}, cost of jacket 50`,
  scarves: (num) => `stock of scarf ${num}, cost of scarf 10`,
  cash: (money) => `drawer ${money}`,
  owed: (money) => `owed to Lee ${money}`,
};

/**
 * The start that the numbers are measured from: here 10 coats at 50 and 10 belts at 20, in the
 * other shop 5 coats. Jackets and scarves are left out because the stories enter them themselves.
 */
const open = planShop({
  goods: {},
  suppliers: ['Lee', 'Kim'],
  prepare() {
    enterGoods('coat', 100, 50, 10);
    enterGoods('belt', 40, 20, 10);
    // Comes after the coat is entered, since `setStock` needs the id that `enterGoods` puts into
    // `shop.goods`.
    setStock('coat', 5, THERE);
    joinPartner('the wholesaler');
  },
});

/** The wholesaler's books are on the page of shops together. */
const ignored = /^(performance|points|level|taken|income|left)|(at|of) the wholesaler$/;
/**
 * The pattern drops phrases ending in "at" or "of the wholesaler", but not "owed to the
 * wholesaler", so our own debt to him still counts.
 */
const story = storiesIn(open, { words, ignored });

const coat = { coat: 1 };
/** To nobody known, so that only money and goods move. */
const sellOne = (name: string, sale: Partial<Sale> = {}) =>
  sell({ goods: { [name]: 1 }, to: 'nobody', ...sale });

// --- New goods by each way: 10 at 50, one is sold for 100 -----------------------------------------

const oneIsSold = 'sales 100, cost of goods 50, profit 50, cash 100';

// 10 jackets at 50 are worth 500; selling one leaves 9, worth 450, and 100 less its cost of 50 is
// the profit. The other ways of entering jackets must reach the same figures.
story(
  'New jackets are entered with their stock',
  () => {
    enterGoods('jacket', 100, 50, 10);
    sellOne('jacket');
  },
  `jackets 9, worth 450, ${oneIsSold}`,
);
story(
  'New jackets are entered in a batch with their stock',
  () => {
    enterBatch([goodsForm('jacket', 100, 50, 10)], true);
    sellOne('jacket');
  },
  `jackets 9, worth 450, ${oneIsSold}`,
);
story(
  'New jackets are entered without a cost, and bought on credit',
  () => {
    enterGoods('jacket', 100);
    // The card was sent without a cost, so the 50 can only come from this purchase. Nothing is
    // paid, which leaves 10 × 50 = 500 owed.
    buy({ goods: { jacket: 10 }, price: 50 });
    sellOne('jacket');
  },
  `jackets 9, worth 450, owed 500, purchases 500, ${oneIsSold}`,
);
story(
  'New jackets are entered in a batch as still to come, and come',
  () => {
    enterBatch([goodsForm('jacket', 100, 50, 10)], false);
    // Takes the first purchase in the waiting list, so the batch has to be the one waiting there.
    // The bill carries no payment, hence the whole 500 is owed.
    buyWaiting();
    sellOne('jacket');
  },
  `jackets 9, worth 450, owed 500, purchases 500, ${oneIsSold}`,
);

story(
  'New jackets come with a wholesaler’s bill',
  () => {
    unpack(send({ goods: { jacket: 10 } }));
    sellOne('jacket');
  },
  `jackets 9, worth 450, owed to the wholesaler 500, purchases 500, ${oneIsSold}`,
);

// --- Purchases ------------------------------------------------------------------------------------

const tenCoats = { goods: { coat: 10 }, price: 50 };
const tenCome = 'coats 10, worth 500, purchases 500';

// With nothing to change, `correctBought` reads the bill again, keeps its lines and payment and
// only adds a dot to the remark. Saving it under the same id must not book the goods or the 500
// twice.
story(
  'Buys 10 coats at 50 in cash, and changes the remark',
  () => correctBought(buy({ ...tenCoats, pay: { cash: 500 } })),
  `${tenCome}, cash -500`,
);
story(
  'Buys 10 coats at 50 in cash, and cancels it',
  () => cancelBought(buy({ ...tenCoats, pay: { cash: 500 } })),
  '',
);
story(
  'Buys 10 coats at 50, pays 200 by card at once, and 100 in cash later',
  () => {
    buy({ ...tenCoats, pay: { card: 200 } });
    nextDay();
    // Paid out of the drawer, so it counts as cash: 500 − 200 by card − 100 leaves 200 owed.
    paySupplier(100);
  },
  `${tenCome}, owed 200, cash -100, card -200`,
);
story(
  'Pays a supplier 500 in advance, and buys 10 coats at 50',
  () => {
    paySupplier(500);
    nextDay();
    // `dueTo` is asked before the bill is saved, while the 500 still stand as credit: 500 − 500 =
    // 0, so no more cash leaves the drawer.
    buy({ ...tenCoats, pay: { cash: dueTo(500) } });
  },
  `${tenCome}, cash -500`,
);
story(
  'Types 500 for 50 when 10 coats come, and corrects it',
  () => correctBought(buy({ ...tenCoats, price: 500 }), { price: 50 }),
  `${tenCome}, owed 500`,
);
// No new payment is given, so the 500 already paid are sent again with a bill of 8 × 50 = 400. The
// first text leaves the extra 100 as credit with Lee, the second puts them back into the drawer.
story(
  'Pays 10 coats at 50 in cash, and corrects them to 8',
  () => correctBought(buy({ ...tenCoats, pay: { cash: 500 } }), { num: 8 }),
  [
    'coats 8, worth 400, owed -100, cash -500, purchases 400',
    'coats 8, worth 400, cash -400, purchases 400',
  ],
);
// In the first text the cost stays 50: 20 coats are worth 1000, which is 500 more. In the second
// it rises to 60: 20 × 60 = 1200 is 700 more, and the 5 coats in the other shop gain 5 × 10 = 50.
story('Buys 10 more coats at 60 while their card says 50', () => buy({ ...tenCoats, price: 60 }), [
  'coats 10, worth 500, owed 600, purchases 600',
  'coats 10, coat costs 10, worth 700, worth there 50, owed 600, purchases 600',
]);
// Without a price the lines go out with 0, yet 500 are expected to be owed: the cost of 50 has to
// come from the card, not from what the receiver sent.
story(
  'A receiver who sees no costs takes 10 coats in',
  () => buy({ goods: { coat: 10 }, who: 'the storekeeper' }),
  `${tenCome}, owed 500`,
);
story(
  'A receiver takes in 10 scarves that have no cost, and the owner writes 10 each on the bill',
  () => {
    enterGoods('scarf', 30);
    correctBought(buy({ goods: { scarf: 10 }, who: 'the storekeeper' }), { price: 10 });
  },
  'scarves 10, worth 100, owed 100, purchases 100',
);

// --- Orders: 10 coats at 50, with 200 paid in advance ---------------------------------------------

const orderTen = () => orderThere({ ...tenCoats, pay: { cash: 200 } });

// An order moves no stock and no worth. The 200 paid in advance show as a negative debt until
// goods come.
story(
  'Orders 10 coats, and changes the remark',
  () => correctBought(orderTen()),
  'ordered 10, owed -200, cash -200',
);
story('Orders 10 coats, and cancels it', () => cancelBought(orderTen()), '');
story(
  'Of 10 ordered coats first 4 come, then 6',
  () => {
    const order = orderTen();
    storeOrdered(order, 4);
    // `storeOrdered` reads the order anew each time, so the second delivery carries the version
    // left by the first. In the end 500 − 200 = 300 are owed.
    storeOrdered(order, 6);
  },
  `${tenCome}, owed 300, cash -200`,
);
story(
  'Of 10 ordered coats 2 come, the order is finished, and 2 others are bought',
  () => {
    const order = orderTen();
    storeOrdered(order, 2);
    // Two coats use up 100 of the 200 paid. Finishing the order frees the other 100, so
    // `dueTo(100)` below proposes 0; it has to come before that purchase.
    finishThere(order);
    buy({ goods: { coat: 2 }, price: 50, pay: { cash: dueTo(100) } });
  },
  'coats 4, worth 200, cash -200, purchases 200',
);
story(
  '10 coats are ordered, 2 others are bought before they come, and then all do',
  () => {
    const order = orderTen();
    // The order is still open and holds on to its 200, so `dueTo` proposes the full 100. Cash is
    // then 200 + 100, and 500 − 200 = 300 remain owed for the order.
    buy({ goods: { coat: 2 }, price: 50, pay: { cash: dueTo(100) } });
    storeOrdered(order, 10);
  },
  'coats 12, worth 600, cash -300, owed 300, purchases 600',
);
story(
  'No ordered coat comes, the order is finished, and the 200 are paid back',
  () => {
    finishThere(orderTen());
    // A negative payment brings the money back into the drawer and evens out the advance.
    paySupplier(-200);
  },
  '',
);

// --- Goods go back to suppliers -------------------------------------------------------------------

story(
  'A supplier takes 2 faulty coats back and brings 2 others',
  () => {
    sendBack({ coat: 2 }, { from: 'Lee' });
    buy({ goods: { coat: 2 }, price: 50 });
  },
  '',
);
story(
  'Buys 10 coats at 50 in cash, and 2 go back for cash',
  () => {
    buy({ ...tenCoats, pay: { cash: 500 } });
    // Goods that go back make a bill with negative amounts, so the payment is negative too: −500 +
    // 100 leaves cash at −400.
    sendBack({ coat: 2 }, { from: 'Lee', pay: { cash: -100 } });
  },
  'coats 8, worth 400, cash -400, purchases 400',
);
// 10 × 50 + 80 = 580 are owed at first. The first text takes back the one at 80 and four at 50,
// 280 in all, leaving 300; the second takes back five at 50, leaving 330.
story('Buys 10 coats at 50 and one at 80, and 5 go back', () => {
  buy(tenCoats);
  buy({ goods: coat, price: 80 });
  sendBack({ coat: 5 }, { from: 'Lee' });
}, ['coats 6, worth 300, owed 300, purchases 300', 'coats 6, worth 300, owed 330, purchases 330']);
story('Buys 10 coats at 50 of one supplier and 1 of another, and 5 go back to whom they came from', () => {
  buy(tenCoats);
  buy({ goods: coat, price: 50, from: 'Kim' });
  // No supplier is named, so the bill asks for one to be matched. Either one coat goes to Kim and
  // four to Lee (500 − 200 = 300), or all five go to Lee (500 − 250 = 250) and Kim is still owed
  // 50.
  sendBack({ coat: 5 });
}, [
  'coats 6, worth 300, owed 300, purchases 300',
  'coats 6, worth 300, owed 250, owed to Kim 50, purchases 300',
]);

story(
  'Pays a wholesaler 500, who notes it on his bill; a receiver takes the 10 jackets in',
  () => {
    paySupplier(500, 'the wholesaler');
    unpack(send({ goods: { jacket: 10 }, paid: 500 }), { who: 'the storekeeper' });
  },
  'jackets 10, worth 500, cash -500, purchases 500',
);

// --- Counting -------------------------------------------------------------------------------------

story('Of 10 coats 8 are counted', () => count('coat', [8]), 'coats -2, worth -100');
// Both numbers are booked under one plan and add up to the 10 in stock, so neither may replace the
// other.
story('4 coats are counted in the shop, 6 in the back room', () => count('coat', [4, 6]), '');
// The sale runs after the count is written down and before it is booked. Booking 10 must not bring
// the sold coat back, so the stock still ends one lower.
story(
  '10 coats are counted, and one is sold before the count is booked',
  () => count('coat', [10], () => sellOne('coat')),
  `coats -1, worth -50, ${oneIsSold}`,
);

// --- Two shops ------------------------------------------------------------------------------------

const fourCoats = { coat: 4 };

story(
  '4 coats are on the way to the other shop',
  () => sendOver(fourCoats),
  'coats -4, coat on the way there 4, worth -200',
);
story('4 coats are sent there, and refused', () => refuseGoods(sendOver(fourCoats)), '');
story(
  '4 coats are sent there, and 4 come back',
  () => {
    receive(sendOver(fourCoats));
    // `receive` books in the other shop by default, so the way back has to name this one.
    receive(sendOver(fourCoats, { from: THERE }), HERE);
  },
  '',
);
story(
  '4 coats are sent, 3 arrive, and the sender corrects it',
  () => {
    const id = sendOver(fourCoats);
    // With an id, `sendOver` fetches the current version and saves the same bill with 3 coats. The
    // fourth never leaves, so both shops change by 3.
    receive(sendOver({ coat: 3 }, { id }));
  },
  'coats -3, coats there 3, worth -150, worth there 150',
);
story(
  '4 coats are sent there, and one of them is sold',
  () => {
    receive(sendOver(fourCoats));
    sellThere(coat);
  },
  'coats -4, coats there 3, worth -200, worth there 150, drawer there 100, sales there 100, cost of goods there 50, profit there 50',
);

// --- Sales, and what they earn --------------------------------------------------------------------

story('Sells a coat, and takes it back', () => bringBack(sellOne('coat')), '');
story(
  'Sells a coat, and takes it back the next day',
  () => {
    const sale = sellOne('coat');
    nextDay();
    bringBack(sale);
  },
  'sales today -100, cost of goods today -50, profit today -50, taken today -100',
);

test('Sells a coat, and takes it back the next day: what the first day’s pages say then', () => {
  open();
  // Taken before `nextDay`, so that `pages` keeps asking about the day of the sale.
  const day = dateText();
  const pages = () => {
    const days = { proDateGte: day, proDateLte: day, shopIds: `${HERE}`, pageSize: 0 };
    const { money, costMoney, profit } = ask('vx-rofa-diary-findProfitSum', days);
    const { invDiary } = ask('vx-rofa-index-diary', { startDate: day, endDate: day, shopId: HERE });
    return { money, costMoney, profit, worth: invDiary.stockMoney };
  };
  // The worth before the sale. The first day must keep its sale and end 50 lower, even though the
  // coat is back the day after.
  const { worth } = pages();
  const sale = sellOne('coat');
  nextDay();
  bringBack(sale);
  expect(pages()).toEqual({ money: 100, costMoney: 50, profit: 50, worth: worth - 50 });
});
story(
  'Sells a coat for 100, and corrects that to 80',
  () => {
    const sale = sellOne('coat');
    const [line] = sale.form.details;
    const details = [{ ...line, realPrice: 80, money: 80 }];
    correct(sale, { pay: { cash: 80 }, form: { details, main: { totalMoney: 80 } } });
  },
  'coats -1, worth -50, cash 80, sales 80, cost of goods 50, profit 30',
);
// The 9 coats left are worth 9 × 60 = 540, 40 more than the 500 at the start. The sale keeps its
// cost of 50, although it is saved again after the card has changed.
story(
  'Sells a coat; its card says 60 from now on; the remark on the sale is changed',
  () => {
    const sale = sellOne('coat');
    changeCard('coat', { purPrice: 60 });
    correct(sale);
  },
  `coats -1, coat costs 10, worth 40, worth there 50, ${oneIsSold}`,
);
story(
  'Sells a coat, exchanges it for 2 belts and 20 in cash, and exchanges back',
  () => {
    sellOne('coat');
    // A coat for 100 comes back and two belts for 80 go out, so 20 are paid back. The next line
    // reverses just this, and the first sale remains.
    sellOne('coat', { goods: { coat: -1, belt: 2 } });
    sellOne('coat', { goods: { belt: -2, coat: 1 } });
  },
  `coats -1, worth -50, ${oneIsSold}`,
);

/** A sale with lines of its own: what is done for the customer, or given to her. */
function sellLines(lines: Form[]) {
  // The line is spread last, so it can override these defaults: a gift keeps its price of 40 while
  // its money is 0.
  const details: Form[] = lines.map((line) => ({
    num: 1,
    price: line.money,
    realPrice: line.money,
    ...line,
  }));
  const totalMoney = details.reduce((sum, { money }) => sum + money, 0);
  const form = { isPend: 0, details, payways: payways({ cash: totalMoney }), fin: { balance: 0 } };
  act('Mei', 'vx-rofa-saveBill', {
    ...form,
    main: { ...head(), compId: 0, srcType: 1, totalMoney },
  });
}

story(
  'Gives a belt away with a coat',
  () => {
    const gift = { ...pieceOf('belt'), price: 40, realPrice: 0, money: 0, typeId: 2 };
    sellLines([{ ...pieceOf('coat'), money: 100 }, gift]);
  },
  'coats -1, belts -1, worth -70, cash 100, sales 100, cost of goods 70, profit 30',
);
story(
  'Shortens sleeves for 20, sells a coat, and pays the cleaner 30 out of the drawer',
  () => {
    const service = { name: 'sleeves', servFlag: 1, stdprice1: 20 };
    // The service is not entered through `enterGoods`, so `pieceOf` has no id for it; the line
    // takes the id from this answer.
    const { val: tenantSpuId } = ask('vx-dres-saveGoods', { spuCommonDto: service });
    sellLines([
      { ...pieceOf('coat'), money: 100 },
      { tenantSpuId, colorId: 0, sizeId: 0, money: 20 },
    ]);
    // The drawer gets 120 and gives 30, which leaves 90. The profit stays 120 − 50 = 70, because
    // the expense is counted on its own.
    act('the owner', 'vx-rofa-finExpBill-saveBill', {
      main: { ...head(), rem: '' },
      details: [{ catId: 'out1', money: 30 }],
      payways: payways({ cash: 30 }),
    });
  },
  'coats -1, worth -50, cash 90, expenses 30, sales 120, cost of goods 50, profit 70',
);
story(
  'Anna recharges 200 here, and buys a coat there with it',
  () => {
    recharge({ cash: 200 });
    // The 100 from her balance cover the whole price, so no cash is left to pay and the drawer
    // there does not move; 200 − 100 stay on her balance.
    sellThere(coat, { to: 'Anna', own: 100 });
  },
  'coats there -1, worth there -50, cash 200, balance 100, sales there 100, cost of goods there 50, profit there 50',
);
