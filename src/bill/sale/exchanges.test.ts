/*
 * Sells a small size, takes it back on the next bill and sells another size of the style there, to
 * check that the other one costs what the first one had cost. The usual path is buySmall for the
 * first sale, beginFor for a new bill of that customer, add with a negative and a positive
 * quantity, and then a look at totalMoney. The tests share one store, one shop and the goods
 * chosen in beforeAll. What they record stays in that shop, so buySmall clears the activities and
 * sets its parameters afresh.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { insert, records, update } from '../../../server/core/records/record';
import type { Kind } from '../../../server/core/records/recordFields';
import * as entries from '../../../server/standing/entries';
import { stores } from '../../core/stores';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { ActivityType, ruleRecord } from '../../marketing/activities/activityRule';
import { exchangeSale } from '../copyAs/exchangeGoods';
import type { BillFullLine, BillFullRecord } from '../details/BillFullRecord';
import { BillApiSvc } from '../editor/BillApiSvc';
import { BillDetailItem } from '../editor/BillDetailItem';
import { BillModel } from '../editor/BillModel';
import type { LoadedBill } from '../editor/LoadedBill';
import { isGiftLine } from '../giftLine';
import { BillDetailEditorStore } from '../grid/BillDetailEditorStore';
import { DiffPriceGroupGoodsSelStore } from '../grid/DiffPriceGroupGoodsSelStore';
import { GroupGoodsSelectionStore } from '../grid/GroupGoodsSelectionStore';
import { RoundMode } from '../RoundMode';
import { answerWith, ask, openTestShop, removeAll, setParameters } from '../testShop';
import type { SaleEditorStore } from './SaleEditorStore';

let store: SaleEditorStore;
/** Of a style that costs 100. */
let small: GoodsItem;
let large: GoodsItem;
/** Nobody has bought any of these. */
let unsold: GoodsItem;

/**
 * Stands for the signed-in user in direct writes to the server's records. These go round the
 * client, so a changed price reaches the goods only after DbSyncSvc.execTasks and a new read.
 */
const session = () => {
  const { unitId, shopId, userId } = stores.commonStore;
  return { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
};
const record = (kind: Kind, fields: object) => insert(kind, fields, session()).id;
const change = (style: number, fields: object) => update('dres_style', style, fields, session());

// The style needs more than two entries so that `small`, `large` and `unsold` are three different
// goods. They come from a second read, after the sync, because goods of the first read still carry
// the old price. With priceBySku at 0, the 100 is the price of the whole style.
beforeAll(async () => {
  store = await openTestShop();
  const goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 400 });
  const sizesOf = ({ spuID }: GoodsItem) => goods.filter((one) => one.spuID === spuID);
  const [{ spuID }] = goods.filter((one) => !one.special && sizesOf(one).length > 2);
  change(spuID, { stdprice1: 100, priceBySku: 0 });
  await DbSyncSvc.execTasks(['dres_style'], true);
  const renewed = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 400 });
  const sizes = renewed.filter((one) => one.spuID === spuID);
  [small, large] = sizes;
  unsold = sizes[sizes.length - 1];
});

/**
 * Offers must be recorded before this call to be among those it loads. It doesn't load
 * 'timeLimit', which is why limitTo does so itself.
 */
async function beginFor(id: number) {
  store.reset();
  await Promise.all([store.promotions.load('fullReduction'), store.promotions.load('common')]);
  await store.buyer.choose({ id, name: '换码客户' });
}

/**
 * Looks the line up by the key of the goods, since a copy went onto the bill. Both the return
 * price and the match are awaited, so a test can read the total right after this.
 */
async function add(goods: GoodsItem, num: number) {
  await store.addDetailItem(GoodsItem.copy(goods), num);
  const line = store.detailItems.find((one) => one.goodsItem.key === goods.key) as BillDetailItem;
  if (num < 0) await store.prices.loadReturnPrice(line);
  await store.promotions.match();
  return line;
}

/**
 * Gives the id of the saved bill, which openAgain and 'vx-rofa-getBillFull' take.
 */
async function pay() {
  await store.preparePayment();
  const { data } = await store.save();
  return Number(data.val);
}

/**
 * A suspended bill is asked for with isPend 1, a saved one with 0, so `type` has to fit the way in
 * which the bill was put away.
 */
async function openAgain(id: number, type: 'edit' | 'pending' = 'edit') {
  const detail = ask('vx-rofa-getBillFull', { id, isPend: type === 'edit' ? 0 : 1 });
  const bill = new BillModel(detail.main);
  bill.applyDetail(detail);
  store.reset();
  await store.loadEditor(bill, type);
}

/** Buys a small one for 95, or on other terms, and begins the next sale. */
async function buySmall(agree: () => unknown = () => store.updateDiscount(0.95)) {
  // Offers of earlier cases would change this purchase. For the same reason, an offer meant for
  // the next sale has to be recorded after buySmall, and one for this sale within `agree`.
  removeAll('activity');
  await setParameters({
    sales_discount_mode: '3',
    rofa_return_price_mode: '1',
    rofa_sales_auto_favor_config: '',
    sales_price_roundoff_mode: String(RoundMode.Round),
    full_reduction_model: '0',
    price_scale: '2',
  });
  // A new customer for each purchase keeps former deals apart: what he gets for a returned piece
  // can only come from this one sale.
  const { val: id } = ask('vx-mdm-saveCustomer', { userName: '换码客户' });
  const coupId = record('coupon', { execDto: { execType: 2, execNum: 15 }, spuRange: 1 });
  record('custCoupon', { custId: id, coupId, effectiveDate: '2020-01-01' });
  await beginFor(id);
  await add(small, 1);
  await agree();
  await pay();
  // This is the customer, not the sale. Callers pass it to beginFor, or look for the sale by it.
  return id;
}

/**
 * Gives a function and records nothing yet, because the tables of cases are built before beforeAll
 * has opened the shop. Hence the second pair of brackets where an offer is to begin at once. From
 * goods for `num` on, `value` is taken off.
 */
const offer = (num: number, value: number) => () =>
  record('activity', {
    actType: 8,
    spuRange: 1,
    ruleType: 2,
    execVal: { execType: 22, execOther: [{ num, value }] },
    shopIds: '-1',
    startDate: '2020-01-01 00:00:00',
    endDate: '2099-12-31 23:59:59',
  });

/**
 * At 0.95 the small one costs 95, which just reaches the offer, so 65 is paid. The offer is loaded
 * here because beginFor did its loading before it was recorded.
 */
async function buyOnOffer() {
  await setParameters({ full_reduction_model: '1' });
  store.updateDiscount(0.95);
  offer(95, 30)();
  await store.promotions.load('fullReduction');
  await store.promotions.match();
}

/**
 * Takes the last usable coupon at most; without a customer there is none.
 */
const useCoupon = () => {
  const { usableCoups = [] } = store.customer ?? {};
  store.promotions.usedCoups = usableCoups.filter(({ usableFlag }) => usableFlag === 1).slice(-1);
};

/** For some time, the style costs so much. */
async function limitTo(execNum: number) {
  // The limit is on the style, so it holds for `large` as well as for `small`.
  record('activity', {
    actType: 9,
    spuRange: 3,
    spuList: [{ spuId: small.spuID, execVal: { execType: 2, execNum } }],
    shopIds: '-1',
    startDate: '2020-01-01 00:00:00',
    endDate: '2099-12-31 23:59:59',
  });
  await store.promotions.load('timeLimit');
  await store.promotions.match();
}

/**
 * Adds a second large one by way of the picker. Without a price it costs 100, and the bill comes
 * to -95 + 95 + 100 = 100. With 98 agreed, both cost that: -95 + 2 × 98 = 101.
 */
async function pickLarge(price?: number) {
  answerWith('全部');
  store.stashDetailItem(GoodsItem.copy(large));
  if (price) store.unConfirmDetailsItems[0].agreePrice(price);
  await store.commitGoodsItemsAsync();
  await store.promotions.match();
}

/**
 * Changes the first line of the wanted direction; the comparison with 0 is made before that with
 * `isReturn`. The line is replaced by a copy with the typed price, and offers are matched again.
 */
async function typePrice(realPrice: number, isReturn = false) {
  const line = store.detailItems.find(({ num }) => num < 0 === isReturn) as BillDetailItem;
  store.updateDetailItem(BillDetailItem.copy(line, { realPrice }));
  await store.promotions.match();
}

const typeReturn = (realPrice: number) => typePrice(realPrice, true);

// Each row has a title, how many large ones are taken, what is due, and steps that differ from the
// plain case. In that case the small one brings 95, one large one costs 95 and any other 100, so
// two come to 100 and three to 200. Steps are functions because `store` and `small` are still
// unset when the table is built.
test.each<
  [string, number, number, { agree?(): unknown; meanwhile?(): unknown; change?(): unknown }]
>([
  ['one of two is exchanged', 2, 100, {}],
  ['one of three is exchanged', 3, 200, {}],
  [
    'one of ten is exchanged where money has no cents',
    10,
    900,
    { meanwhile: () => setParameters({ price_scale: '0' }) },
  ],
  [
    'he had paid the list price, and gets 3% off by now',
    1,
    0,
    { agree: () => undefined, change: () => store.updateDiscount(0.97) },
  ],
  [
    'the others have a discount, and prices are whole',
    2,
    86,
    { change: () => store.updateDiscount(0.855) },
  ],
  ['the others cost 98 for some time', 2, 98, { change: () => limitTo(98) }],
  ['the first one is worn, and brings 50', 1, 45, { change: () => typeReturn(50) }],
  ['one that nobody had bought comes back, too', 1, 97.5, { change: () => add(unsold, -1) }],
  [
    'a worn one brings 50, and two bring 30 off',
    2,
    115,
    { meanwhile: offer(160, 30), change: () => typeReturn(50) },
  ],
  [
    'a worn one brings 45, and the others, at 90, don’t reach the offer that it had',
    2,
    110,
    {
      agree: buyOnOffer,
      // The small one had cost 95 - 30 = 65. So one large one costs 65 and the other 90, which is
      // below the 95 of the offer: -45 + 65 + 90 = 110.
      change() {
        store.updateDiscount(0.9);
        return typeReturn(45);
      },
    },
  ],
  [
    'two come back for 99.66 each, and the other one reaches an offer',
    3,
    70,
    {
      // Three for 300 less 1 make 299, or 99.66 each. Two of them come back and two large ones
      // cost the same, which leaves the third: its 100 reaches the offer, and 70 is due.
      async agree() {
        await add(small, 2);
        store.typeFavorMoney(1);
      },
      meanwhile: offer(100, 30),
      // The second piece comes back when the three large ones are on the bill already, so their
      // price has to be worked out anew.
      change: () => add(small, -1),
    },
  ],
  [
    'the first one had cost half, and of new ones at full price the second is for half',
    3,
    200,
    {
      agree: () => store.updateDiscount(0.5),
      meanwhile: () =>
        record('activity', {
          actType: ActivityType.nthPiece,
          spuRange: 1,
          ...ruleRecord(ActivityType.nthPiece, {
            isLadder: false,
            steps: [{ num: '2', value: '5' }],
            condition: 'money',
            perform: 'money',
          }),
          shopIds: '-1',
          startDate: '2020-01-01 00:00:00',
          endDate: '2099-12-31 23:59:59',
        }),
      // Three at 100 with the second at half come to 250, and the returned one brings 50, which
      // leaves 200.
      change: () => typePrice(100),
    },
  ],
  [
    'it was cheaper for some time, which goes on',
    2,
    80,
    { agree: () => limitTo(80), change: () => limitTo(80) },
  ],
  ['an offer has begun that it doesn’t reach', 1, 0, { meanwhile: offer(300, 30) }],
  ['the other one of two reaches an offer', 2, 70, { meanwhile: offer(100, 30) }],
  ['change was wiped off, and prices are whole', 1, 0, { agree: () => store.typeFavorMoney(0.4) }],
  ['a coupon paid a part', 1, 0, { agree: useCoupon }],
  [
    'the bill has got a discount and lost it again',
    1,
    0,
    { change: () => [0.9, 1].map((rate) => store.updateDiscount(rate)) },
  ],
  ['another one is picked for it', 1, 100, { change: () => pickLarge() }],
  ['another one is picked, and both for 98', 1, 101, { change: () => pickLarge(98) }],
])('another size costs what the first one did: %s', async (_case, num, due, steps) => {
  const id = await buySmall(steps.agree);
  // `meanwhile` comes between the two sales, where it can't touch the first one and is in place
  // before beginFor loads offers. `change` comes when both sizes are on the bill.
  await steps.meanwhile?.();
  await beginFor(id);
  await add(small, -1);
  await add(large, num);
  await steps.change?.();
  // The total is positive also where the shop pays. With `unsold` returned as well, 95 and 100 go
  // back and the large one costs their mean, 97.5, so 195 - 97.5 = 97.5 is paid out.
  expect(store.totalMoney).toBe(due);
  await pay();
});

test('one more costs what came back until as many are taken for it, or the shop gives back what goods cost now', async () => {
  const id = await buySmall();
  await beginFor(id);
  // Asks how many more pieces of `large` would get the price of a returned one: one after the
  // return, none once a large one has been taken.
  const isExchange = () => store.prices.exchangesLeft(large) > 0;
  await add(small, -1);
  expect(isExchange()).toBe(true);
  await add(large, 1);
  expect(isExchange()).toBe(false);
  // The mode is changed before a new bill is begun, so the return below is priced under it from
  // the start.
  await setParameters({ rofa_return_price_mode: '0' });
  await beginFor(id);
  await add(small, -1);
  expect(isExchange()).toBe(false);
});

test('the price that is shown for another size is the one that it gets on the bill', async () => {
  await beginFor(await buySmall());
  await add(small, -1);
  const grid = new GroupGoodsSelectionStore(store.newStyle(large), store);
  // There is a text for different prices only while the entered pieces differ; otherwise the
  // single price counts.
  const shown = () => grid.differentPrices ?? grid.shownPrice;
  expect(shown()).toBe(95);
  const enter = (num: number) => {
    const line = store.goodsDetailItem(large);
    grid.item.details.set(large.key, BillDetailItem.copy(line, { num }));
  };
  enter(1);
  expect(shown()).toBe(95);
  // Only one small one came back, so the second large one costs the full 100 and the grid shows a
  // range. A price typed for the style then replaces both.
  enter(2);
  expect(shown()).toBe('95–100');
  grid.updateRealPrice(100);
  expect(shown()).toBe(100);
});

test('so it is where both sizes are entered at once', async () => {
  await beginFor(await buySmall());
  const grid = new GroupGoodsSelectionStore(store.newStyle(large), store);
  await grid.load();
  // updateDetailItems is given a size but no colour, so the colour has to be picked before
  // quantities are entered.
  grid.toggleColorItem(grid.colors.filter(({ ID }) => ID === small.colorID)[0]);
  for (const [num, { sizeID }] of [
    [-1, small],
    [1, large],
  ] as const) {
    await grid.updateDetailItems(
      num,
      grid.sizes.find(({ ID }) => ID === sizeID),
    );
  }
  expect(grid.differentPrices ?? grid.shownPrice).toBe(95);
  await grid.commit();
  await store.promotions.match();
  expect(store.totalMoney).toBe(0);
});

test('however many colours and sizes come back, each piece more reads what their customer has bought once', async () => {
  const id = await buySmall(() => add(large, 1));
  // Goods for 300 don't reach this offer, but it gives the match something to weigh.
  offer(1000, 30)();
  await beginFor(id);
  await add(small, -1);
  await add(large, -1);
  await add(unsold, 3);
  // The spy starts when all lines are on the bill, so it counts the reads of this one match and
  // not those of adding goods.
  const read = vi.spyOn(entries, 'entriesOf');
  await store.promotions.match();
  expect(read).toHaveBeenCalledTimes(1);
  read.mockRestore();
});

test('a saved sale becomes an exchange, and is none any more, at the right price', async () => {
  const id = await buySmall();
  await beginFor(id);
  await add(large, 1);
  const sale = await pay();
  // A sale keeps its id when it is edited, so the same number opens it each time. The large one
  // costs 100 alone, 95 while the small one comes back, and 100 again when that line is deleted.
  await openAgain(sale);
  expect(store.totalMoney).toBe(100);
  await add(small, -1);
  expect(store.totalMoney).toBe(0);
  await pay();
  await openAgain(sale);
  expect(store.totalMoney).toBe(0);
  const back = store.detailItems.find(({ num }) => num < 0) as BillDetailItem;
  store.deleteDetailItem(back.key);
  await store.promotions.match();
  expect(store.totalMoney).toBe(100);
});

test('what is heard late of a former customer’s price says nothing of the next one’s', async () => {
  const ids = [await buySmall(), await buySmall()];
  // Is replaced when the price is asked for, and then lets the test choose the moment of the
  // answer.
  let answer: () => void = () => undefined;
  const read = vi.spyOn(BillApiSvc, 'fetchReturnPrice').mockImplementationOnce(
    () =>
      new Promise((resolve) => {
        answer = () => resolve({ code: 0, msg: '', data: { val: 70 } });
      }),
  );
  await beginFor(ids[0]);
  // This first request uses up the one mocked call and stays open. The return of the second
  // customer is priced by the real service, and only then does the 70 for the first one arrive. If
  // it were taken over, the total below would rest on a price that this customer never paid.
  const asked = store.formerDeals.loadLastReturnPrice(small.spuID, small.colorID, small.sizeID);
  await beginFor(ids[1]);
  await add(small, -1);
  answer();
  await asked;
  await add(large, 1);
  expect(store.totalMoney).toBe(0);
  read.mockRestore();
});

async function beginExchange(bill: BillFullRecord, lines: readonly BillFullLine[]) {
  // Takes one piece of each given line, however many were sold, and opens the result as a new
  // bill.
  const [, params] = exchangeSale(bill, new Map(lines.map(({ id }) => [id, 1])));
  store.reset();
  await store.loadEditor(null, 'add', (params as { data: LoadedBill }).data);
}

test('another size of what was given away is free, too, but not for what was paid', async () => {
  await buySmall();
  store.reset();
  await add(small, 1);
  await store.addDetailItem(GoodsItem.copy(large), 1, true);
  const bill = ask('vx-rofa-getBillFull', { id: await pay() });
  await beginExchange(bill, bill.details);
  const totals: number[] = [];
  // What comes back had cost 100 and 0. The first two pieces take over one of these prices each,
  // so nothing is due; the third finds none left and costs 100.
  for (const _piece of [1, 2, 3]) {
    await add(unsold, 1);
    totals.push(store.totalMoney);
  }
  expect(totals).toEqual([0, 0, 100]);
  await openAgain((await store.suspend()).data.val, 'pending');
  expect(store.totalMoney).toBe(100);

  await beginExchange(bill, bill.details.filter(isGiftLine));
  // A returned gift shows no line in the editor, yet it leaves a price of 0 for another piece. Of
  // two pieces one is free and the other costs 100; with the quantity cut to one, nothing is due.
  expect([store.detailItems, store.prices.exchangePrice(unsold)]).toEqual([[], 0]);
  const line = await add(unsold, 2);
  expect(store.totalMoney).toBe(100);
  store.updateDetailItem(BillDetailItem.copy(line, { num: 1 }));
  await store.promotions.match();
  await openAgain((await store.suspend()).data.val, 'pending');
  await openAgain(await pay());
  expect([store.totalMoney, store.detailItems.map(({ num }) => num)]).toEqual([0, [1]]);

  // The return that the editor doesn't list is on the saved bill all the same. This is the second
  // payment of that bill, after it was opened for editing, and the gift on the first sale must
  // still count as returned once, not twice.
  const exchanged = ask('vx-rofa-getBillFull', { id: await pay() });
  expect(exchanged.details.map(({ num }: BillFullLine) => num).sort()).toEqual([-1, 1]);
  const [, given] = ask('vx-rofa-getBillFull', { id: bill.main.id }).details;
  expect(given.returnNum).toBe(1);
  await beginExchange(
    exchanged,
    exchanged.details.filter(({ num }: BillFullLine) => num > 0),
  );
  await add(large, 1);
  expect(store.totalMoney).toBe(0);
});

/** From now on the small one costs so much, and the large one. */
async function priceSizes(...prices: [number, number]) {
  // Sizes have prices of their own only with priceBySku at 1. The goods that are given back carry
  // the new prices, while `small` and `large` keep those of beforeAll; buySmall therefore goes on
  // selling at a list price of 100.
  const { spuID: tenantSpuId } = small;
  removeAll('dres_shop_sku');
  for (const [place, { colorID: colorId, sizeID: sizeId }] of [small, large].entries()) {
    record('dres_shop_sku', { tenantSpuId, colorId, sizeId, stdprice1: prices[place] });
  }
  change(tenantSpuId, { priceBySku: 1 });
  await DbSyncSvc.execTasks(['dres_style', 'dres_shop_sku'], true);
  const goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 400 });
  return [small, large].map(({ key }) => goods.find((one) => one.key === key) as GoodsItem);
}

test('who had a dear size for half its price has a cheap one for half, too, and not for nothing', async () => {
  const [dear, cheap] = await priceSizes(100, 50);
  const id = await buySmall(() => store.updateDiscount(0.5));
  await beginFor(id);
  await add(dear, -1);
  await add(cheap, 1);
  // Half of 100 was paid, so the share of one half is carried over to the list price of 50. The
  // plain 50 would be the full price of the cheap one.
  expect(store.detailItems.map(({ realPrice }) => realPrice)).toEqual([50, 25]);
  await pay();
});

test.each([
  ['the other one costs what it does now', undefined, 80],
  ['that reaches an offer', offer(80, 30), 50],
  ['that reaches no offer', offer(100, 30), 80],
])(
  'another size costs what the first one did where goods are marked down since: %s',
  async (_case, begin, due) => {
    // The first sale must be made at 100 before the prices fall, and the offer recorded after it,
    // as buySmall removes activities. One piece then costs 100 and the other 80. Only that 80
    // counts here: it reaches an offer from 80, but not one from 100.
    await priceSizes(100, 100);
    const id = await buySmall(() => undefined);
    const [first, other] = await priceSizes(80, 80);
    begin?.();
    await beginFor(id);
    await add(first, -1);
    await add(other, 2);
    expect(store.totalMoney).toBe(due);
    await pay();
  },
);

test('a saved sale with another size costs what it did, whatever goods cost since, and one more costs that', async () => {
  await priceSizes(100, 100);
  const id = await buySmall(() => undefined);
  // buySmall tells only the customer, who is new and so has just this one sale.
  const [{ id: sale }] = records('sale', { compId: id }, session());
  const [, other] = await priceSizes(80, 80);
  await openAgain(sale);
  await add(other, 1);
  expect(store.totalMoney).toBe(180);
  const first = store.detailItems.find(({ isSaved }) => isSaved) as BillDetailItem;
  // With the saved piece gone, the other size takes its place and its price: 100 instead of 80.
  store.deleteDetailItem(first.key);
  await store.promotions.match();
  expect(store.totalMoney).toBe(100);
  await pay();
  await openAgain(sale);
  expect(store.totalMoney).toBe(100);
});

test('the other one counts for an offer at what it is sold for, which may be more than its list price', async () => {
  const [first, other] = await priceSizes(99.9, 99.9);
  const id = await buySmall();
  offer(100, 30)();
  await beginFor(id);
  await add(first, -1);
  await add(other, 2);
  // The other one is sold for 100, though its list price is 99.9, and so just reaches the offer:
  // -95 + 95 + 100 - 30 = 70.
  expect(store.totalMoney).toBe(70);
  await pay();
});

test.each([
  ['edit', 1, 2, 83.33],
  ['edit', 2, 1, -16.67],
  ['pending', 1, 2, 83.33],
] as const)(
  'who may give less off changes an exchange for a third of the price: %s, from %i to %i',
  async (type, num, next, due) => {
    // The small one is sold for 50 and has a list price of 150 when it comes back, so a cheap one
    // costs a third of 100. Two of them come to -50 + 33.33 + 100 = 83.33, a single one to -16.67.
    const [dear, cheap] = await priceSizes(150, 100);
    const id = await buySmall(() => store.updateDiscount(0.5));
    await beginFor(id);
    await add(dear, -1);
    await add(cheap, num);
    await openAgain(type === 'edit' ? await pay() : (await store.suspend()).data.val, type);
    // From here on the user may go no lower than 0.9 of a price. A third is far below that, but it
    // was not his discount, so changing the quantity must leave it alone.
    const limit = vi.spyOn(store, 'minDiscount', 'get').mockReturnValue(0.9);
    const line = store.detailItems.find((one) => one.num > 0) as BillDetailItem;
    const editor = new BillDetailEditorStore(line, store);
    await editor.updateNum(next, async () => true);
    await editor.save();
    await store.promotions.match();
    expect(store.isReturn ? -store.totalMoney : store.totalMoney).toBe(due);
    limit.mockRestore();
    await pay();
  },
);

test.each([
  ['together with the first one', [[-1, 1]]],
  ['after it', [[-1], [1]]],
])(
  'who enters another size %s sees what it costs on the bill, also where sizes have got prices since',
  async (_when, entries) => {
    // Undoes the size prices of earlier tests, so that the first sale falls in a time when the
    // style had one price.
    change(small.spuID, { priceBySku: 0, stdprice1: 87 });
    await DbSyncSvc.execTasks(['dres_style'], true);
    const id = await buySmall(() => store.detailItems[0].agreePrice(87));
    const [first] = await priceSizes(97, 107);
    await beginFor(id);
    // Each inner list is entered in a grid of its own, so the second case opens the style again
    // when the return is already on the bill.
    for (const nums of entries) {
      const grid = new DiffPriceGroupGoodsSelStore(store.newStyle(first), store);
      await grid.load();
      const cells = [small, large].map(({ colorID, sizeID }) => {
        const [color] = grid.colors.filter(({ ID }) => ID === colorID);
        const [size] = grid.sizes.filter(({ ID }) => ID === sizeID);
        return grid.cellOf(color, size);
      });
      for (const num of nums) await grid.updateNum(cells[num < 0 ? 0 : 1], num);
      const shown = cells.flatMap((cell) => grid.lineOf(cell)?.realPrice ?? []);
      await grid.commit();
      await store.promotions.match();
      const onBill = store.detailItems.map(({ realPrice }) => realPrice);
      // The grid's lines are the last ones on the bill; any before them come from an earlier grid.
      // Cells without a line were left out of `shown`.
      expect(shown).toEqual(onBill.slice(-nums.length));
    }
    // The first one cost 87 and is listed at 97 now, so the large one costs 87 / 97 of 107, which
    // is 95.97, and 8.97 remains.
    expect(store.totalMoney).toBe(8.97);
  },
);

test('of an exchange is told what went out and what came back', async () => {
  store.reset();
  await add(large, 3);
  await add(small, -2);
  expect(store.billResult()).toMatchObject({ totalNum: 1, salesNum: 3, backNum: -2 });
});

test('an exchange that was put aside still knows which account had paid its goods', async () => {
  store.reset();
  await add(small, 1);
  await store.preparePayment();
  store.accounts.open();
  // Pays with an account on which no money stands yet. Its id has to survive the exchange, the
  // suending and the reopening, to be proposed again when payment is prepared.
  const { account } = store.accounts.items.filter(({ value }) => !value)[0];
  store.accounts.tap(account.id);
  const bill = ask('vx-rofa-getBillFull', { id: await pay() });
  const [, params] = exchangeSale(bill, new Map([[bill.details[0].id, 1]]));
  store.reset();
  await store.loadEditor(null, 'add', (params as { data: LoadedBill }).data);
  await openAgain((await store.suspend()).data.val, 'pending');
  await store.preparePayment();
  expect(store.accounts.usual?.id).toBe(account.id);
});
