/*
 * Checks that today's program can take over a shop with records of a former one, and that later
 * deeds on those old bills book the right amounts. `open` brings in the records, lets a week pass
 * and upgrades the file. The stories then find an old bill by its customer, do something with it,
 * and name the figures that change.
 */
import { describe, test } from 'vitest';
import { rows } from '../core/records/db';
import { upgradeFile } from '../upgradeFile';
import {
  type Bill,
  bringBack,
  cancel,
  collect,
  correct,
  fetchOrder,
  recharge,
  type Sale,
  saleForm,
  sell,
} from './deeds';
import { bringFormerRecords } from './formerShop';
import { daysLater, nextDay, planShop, shop } from './openStory';
import { expectChanges, storiesIn } from './story';

/**
 * Goods and customers stay empty here because `bringFormerRecords` stores its own and puts their
 * ids into `shop`.
 */
const openFormer = planShop({
  goods: {},
  customers: [],
  suppliers: [],
  prepare: bringFormerRecords,
});
/** Today's program opens it a week after its first morning. */
const open = () => {
  openFormer();
  daysLater(7);
  // Comes last, since it has to meet the old records and the old version that was noted with them.
  upgradeFile();
};

/**
 * Tied only to the start of a name, so `cost of goods` and `taken there today` match, too.
 */
const ignored = /^(stock of|worth|cost of|taken|left)/;
const coat = { coat: 1 };

/** The older bills of a customer. */
const billsOf = (to: string) =>
  rows<{ id: number; kind: Bill['kind'] }>(
    `SELECT id, kind FROM rec WHERE kind IN ('sale', 'order', 'recharge') AND data ->> 'relBillId' IS NULL
     AND json_extract(data, '$.compId') = ? ORDER BY id`,
    shop.customers[to],
  ).map((bill) => ({ ...bill, form: {} }));

/**
 * Bills are sorted by id, so this is the oldest; the customer must have one.
 */
const firstOf = (to: string): Bill => billsOf(to)[0];

const lastOf = (to: string) => billsOf(to).at(-1) as Bill;

test('opening it books nothing', () => {
  open();
  // The drawer, for example: 2,700 for the first day's cash sales, 1,000 from Dora and 100 from
  // Hana; then 96 from Gus, 190 from Ivy, 400 from Emma, 390 from Leo, 200 back to Fay and 1,000
  // from Mia make 5,676.
  const right = `drawer 5676, sales 4276, profit 2126, performance of Mei 3876,
    gift money 40, points 400, coupons 1, gift money of Ben 20,
    balance of Cleo -400, points of Cleo 400, unpaid for coat 400,
    balance of Dora 800, gift money of Dora 220, points of Dora 200,
    gift money of Emma 40, points of Emma 400, coupons of Emma 1,
    gift money of Fay 10, points of Fay 100,
    gift money of Gus 40, points of Gus 96, coupons of Gus 1,
    balance of Hana 100,
    gift money of Ivy 59, points of Ivy 590, level of Ivy 1,
    gift money of Jack 80, points of Jack 800, level of Jack 1, coupons of Jack 1,
    balance of Kim 200, gift money of Kim 20, points of Kim 200,
    gift money of Leo 39, points of Leo 400,
    balance of Mia 700, gift money of Mia 30, points of Mia 300`;
  expectChanges({}, right.replace(/\s+/g, ' '), { ignored });
});

const story = storiesIn(open, { ignored });
/** What a sale of Mei's for so much brings the shop, and where it is paid in cash. */
const sold = (money: number) => `sales ${money}, profit ${money / 2}, performance of Mei ${money}`;
/**
 * For a coat that comes back, `paid(-400)` gives drawer -400, sales -400, profit -200 and
 * performance of Mei -400.
 */
const paid = (money: number) => `drawer ${money}, ${sold(money)}`;

describe('a remark on what was sold then changes nothing', () => {
  const sales: Record<string, Sale & { to: string }> = {
    'paid at once': { to: 'Gus', goods: coat },
    'paid later': { to: 'Emma', goods: coat, pay: {} },
    'paid later, with something let off': { to: 'Leo', goods: coat, pay: {} },
    'paid by a recharge': { to: 'Mia', goods: { dress: 1, shirt: 1 }, pay: {} },
    'still owed': { to: 'Cleo', goods: coat, pay: {} },
    // It counted nothing for its seller then.
    'paid with credit': { to: 'Kim', goods: { dress: 1 }, pay: { own: 200 } },
  };
  for (const [name, sale] of Object.entries(sales)) {
    // Looked up only when the story runs, as the ids aren't known before `open`. Kim's first bill
    // is her coat, so her dress needs the last one.
    const bill = () => (sale.to === 'Kim' ? lastOf : firstOf)(sale.to);
    // Old bills come with an empty form, so `saleForm` has to build again what was sold. How it
    // was paid is taken from the saved page, because no `pay` is given.
    story(name, () => correct({ ...bill(), form: saleForm(sale) }), '');
  }
});

describe('what becomes of it', () => {
  story(
    'Another size for one of Jack’s coats; then it comes back',
    () => {
      // Both sizes get the price of the one that comes back, so this sale comes to 0, and the
      // figures below stem from the next one.
      sell({ to: 'Jack', goods: { coat: -1, 'coat L': 1 } });
      sell({ to: 'Jack', goods: { 'coat L': -1 } });
    },
    `${paid(-400)}, gift money of Jack -40, points of Jack -400, level of Jack -1`,
  );
  // Anna's 400 had brought her 40 and Ben 20; both lose it again.
  story(
    'The coat that Anna had got for another size comes back',
    () => sell({ goods: { 'coat L': -1 } }),
    `${paid(-400)}, gift money -40, gift money of Ben -20, points -400, coupons -1`,
  );
  story(
    'The rest of Fay’s sale comes back',
    () => bringBack(firstOf('Fay')),
    `${paid(-100)}, gift money of Fay -10, points of Fay -100`,
  );
  // The shirt cost 100, of which 400 points paid 4, so 96 goes back. Gus regains 400 points and
  // loses the 96 he earned: 304.
  story(
    'The shirt comes back that points had paid in part',
    () => sell({ to: 'Gus', goods: { shirt: -1 } }),
    `drawer -96, sales -96, profit -46, performance of Mei -96, points of Gus 304`,
  );
  story(
    'The dress comes back that a coupon had made cheaper',
    () => bringBack(lastOf('Ivy')),
    `drawer -190, sales -190, profit -90, performance of Mei -190, gift money of Ivy -19, points of Ivy -190, level of Ivy -1, coupons of Ivy 1`,
  );
  story(
    'Cleo pays her coat: its 400 points she has already',
    () => collect({ to: 'Cleo', cash: 400 }),
    'drawer 400, balance of Cleo 400, unpaid for coat -400, gift money of Cleo 40, coupons of Cleo 1',
  );
  // `billsOf` gives no bill the kind `payment`, so it is set here; otherwise `cancel` would call
  // the method for sales.
  story(
    'Emma’s payment is cancelled',
    () => cancel({ ...lastOf('Emma'), kind: 'payment' }),
    'drawer -400, balance of Emma -400, unpaid for coat 400, gift money of Emma -40, coupons of Emma -1',
  );
  // Of the 220 gift money, 20 came with her dress and stays.
  story(
    'Dora gets back what is left of her recharge',
    () => recharge({ to: 'Dora', cash: -800 }),
    'drawer -800, balance of Dora -800, gift money of Dora -200',
  );
  // The coat costs 400 and 100 is prepaid, so 300 comes in now, while the sale counts in full.
  story(
    'Hana fetches her coat',
    () => fetchOrder(firstOf('Hana')),
    `drawer 300, balance of Hana -100, ${sold(400)}, gift money of Hana 40, points of Hana 400, coupons of Hana 1`,
  );
  story(
    'Kim buys a coat, and pays half of it with her credit',
    () => sell({ to: 'Kim', goods: coat, pay: { own: 200, cash: 200 } }),
    `drawer 200, balance of Kim -200, ${sold(400)}, gift money of Kim 40, points of Kim 400, level of Kim 1, coupons of Kim 1`,
  );
  story(
    'Anna buys a dress',
    () => sell({ goods: { dress: 1 } }),
    `${paid(200)}, gift money 20, gift money of Ben 10, points 200, level 1`,
  );
  // The 300 returns to her balance and not in cash, so the drawer isn't named.
  story(
    'The debt of Mia that her recharge had paid is no more: her sale is cancelled',
    () => cancel(firstOf('Mia')),
    `${sold(-300)}, balance of Mia 300, gift money of Mia -30, points of Mia -300`,
  );
  story(
    'Dora’s recharge is cancelled: nobody has paid her dress',
    () => cancel(firstOf('Dora')),
    'drawer -1000, balance of Dora -1000, unpaid for dress 200, gift money of Dora -220',
  );
  // Only the net of three days is named: the 400 in cash, the gift money and the coupon come with
  // the payment and go with the return.
  story(
    'Cleo pays her coat; next day another size, and the day after it comes back',
    () => {
      collect({ to: 'Cleo', cash: 400 });
      nextDay();
      sell({ to: 'Cleo', goods: { coat: -1, 'coat L': 1 } });
      nextDay();
      sell({ to: 'Cleo', goods: { 'coat L': -1 } });
    },
    `${sold(-400)}, balance of Cleo 400, unpaid for coat -400, points of Cleo -400`,
  );
});
