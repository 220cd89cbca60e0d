import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { seededRandom } from '../../../server/core/random';
import { insert, update } from '../../../server/core/records/record';
import { round, times } from '../../core/numbers/DecimalMath';
import { discountFrom } from '../../core/numbers/discount';
import { stores } from '../../core/stores';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { BillModel } from '../editor/BillModel';
import type { LoadedBill } from '../editor/LoadedBill';
import { BillDetailEditorStore } from '../grid/BillDetailEditorStore';
import { LineChanges } from '../lineCard/LineChanges';
import { answerWith, ask, openTestShop, setParameters } from '../testShop';
import type { SaleEditorStore } from './SaleEditorStore';
import { billDiscount } from './screen/billDiscount';

let store: SaleEditorStore;
let goods: GoodsItem[];
/** 59.90 and 17.50 a piece. */
let dress: GoodsItem;
let scarf: GoodsItem;

beforeAll(async () => {
  store = await openTestShop();
  const styles = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 200 });
  const ids = [...new Set(styles.map(({ spuID }) => spuID))];
  const firsts = ids.map((id) => styles.find(({ spuID }) => spuID === id) as GoodsItem);
  goods = firsts.filter(({ special, priceBySku }) => !special && !priceBySku);
  dress = GoodsItem.copy(goods[0], { price1: 59.9 });
  scarf = GoodsItem.copy(goods[1], { price1: 17.5 });
});

beforeEach(async () => {
  await setParameters({ sales_discount_mode: '3', sales_use_lastsaleprice: '0' });
  store.reset();
});

const lineOf = ({ key }: GoodsItem) =>
  store.detailItems.find(({ goodsItem }) => goodsItem.key === key);

/** Types what a piece costs, on the page of its line. */
async function type(item: GoodsItem, price: number) {
  const line = lineOf(item);
  if (!line) throw new Error('No such line');
  const page = new BillDetailEditorStore(line, store);
  page.updatePrice(price);
  await page.save();
}

/** Types the discount of the whole bill, and looks at what the page shows meanwhile. */
async function discount(off: number) {
  const text = String(100 - off);
  expect(billDiscount.check(store, text)).toBeUndefined();
  store.typeDiscount(discountFrom('percent', text));
  const { total } = store.shownSums;
  store.typeDiscount();
  await billDiscount.change(store, text);
  expect(store.billPageTotalMoney).toBe(total);
}

const costs = () => [dress, scarf].map((item) => lineOf(item)?.roundRealPrice);

/** Leaves the bill and opens it from what the device has written down. */
async function leaveDraft(change: (form: LoadedBill) => void = () => undefined) {
  await store.cacheFormData();
  const { formCacheData, originData } = await store.loadCacheData();
  const form = formCacheData as LoadedBill;
  change(form);
  store.reset();
  await store.loadDraft(form, originData as BillModel);
}

/** Before typed prices were noted, and on servers that keep no notes. */
const leaveOldDraft = () => leaveDraft(({ draftNotes }) => delete draftNotes?.typedLines);

function load(id: number, isPend = 0) {
  const detail = ask('vx-rofa-getBillFull', { id, isPend });
  const bill = new BillModel(detail.main);
  runInAction(() => bill.applyDetail(detail));
  return bill;
}

async function putAside() {
  const { data } = await store.suspend();
  store.reset();
  await store.loadEditor(load(data.val, 1), 'pending');
}

async function payAndCorrect() {
  await store.preparePayment();
  const { data } = await store.save();
  store.reset();
  await store.loadEditor(load(Number(data.val)), 'edit');
}

type Deed = () => Promise<unknown>;

const stories: [string, Deed[], number[]][] = [
  ['ten percent come off the scarf', [() => discount(10)], [50, 15.75]],
  ['without them it costs what it did', [() => discount(10), () => discount(0)], [50, 17.5]],
  ['twenty take the place of ten', [() => discount(10), () => discount(20)], [50, 14]],
  ['the same once more changes nothing', [() => discount(10), () => discount(10)], [50, 15.75]],
  ['all of it, and nothing', [() => discount(100), () => discount(0)], [50, 17.5]],
  ['a price typed then is what it costs', [() => discount(10), () => type(dress, 42)], [42, 15.75]],
  [
    'also when the same discount is typed once more',
    [() => discount(10), () => type(dress, 42), () => discount(10)],
    [42, 15.75],
  ],
  [
    'and it never rises above that',
    [() => discount(10), () => type(dress, 42), () => discount(0)],
    [42, 17.5],
  ],
  ['one more piece costs the same', [() => discount(10), () => add(dress)], [50, 15.75]],
  ...(
    [
      ['a draft', leaveDraft],
      ['a draft of before', leaveOldDraft],
      ['a suspended bill', putAside],
      ['a paid sale', payAndCorrect],
    ] as const
  ).flatMap(([what, leave]): typeof stories => [
    [`${what} has both prices`, [() => discount(10), () => leave()], [50, 15.75]],
    [
      `${what} knows what they were`,
      [() => discount(10), () => leave(), () => discount(0)],
      [50, 17.5],
    ],
    [`${what} gets its discount`, [() => leave(), () => discount(20)], [50, 14]],
  ]),
  [
    'a draft knows what was typed then',
    [() => discount(10), () => type(dress, 42), () => leaveDraft(), () => discount(0)],
    [42, 17.5],
  ],
];

async function add(item: GoodsItem) {
  await store.addDetailItem(GoodsItem.copy(item));
}

/** Ticks a piece in the list of goods, and types there what it costs. */
function pickFor(item: GoodsItem, price: number) {
  store.stashDetailItem(GoodsItem.copy(item));
  runInAction(() => store.unconfirmedDetails.get(item.key)?.agreePrice(price));
  store.commitGoodsItems();
}

test.each(stories)('a dress is let go for 50.00, with a scarf at 17.50: %s', async (...story) => {
  const [, deeds, right] = story;
  await add(dress);
  await add(scarf);
  await type(dress, 50);
  for (const deed of deeds) await deed();
  expect(costs()).toEqual(right);
});

test('a price that is typed on the bill itself stays, too', async () => {
  await add(dress);
  const [line] = store.detailItems;
  await new LineChanges(line, store).changePrice(50);
  await discount(10);
  expect(store.totalMoney).toBe(50);
  // Opened and closed, it is no other price.
  await new LineChanges(line, store).changePrice(line.realPrice);
  await discount(0);
  expect(store.totalMoney).toBe(50);
});

test('the list price beside a typed price is that of the type at which the bill is sold', async () => {
  const coat = GoodsItem.copy(dress, { price1: 100, price2: 80 });
  await add(coat);
  await type(coat, 50);
  store.setPriceType(2);
  expect(store.detailItems.map(({ price, realPrice }) => [price, realPrice])).toEqual([[80, 50]]);
});

test('the field says so where nothing has the discount yet', async () => {
  await add(dress);
  await type(dress, 50);
  await discount(10);
  expect([store.totalMoney, billDiscount.percent(store)]).toEqual([50, 100]);
  await add(scarf);
  expect([store.totalMoney, billDiscount.percent(store)]).toEqual([65.75, 90]);
});

test('where a style has one price, a size that is added costs what was typed, whatever the discount', async () => {
  await setParameters({ sales_print_sizehead: '1' });
  const other = GoodsItem.copy(dress, { sizeID: 999, key: `${dress.key}9` });
  pickFor(dress, 50);
  await discount(10);
  await add(other);
  expect(store.totalMoney).toBe(100);
  await discount(0);
  expect(store.totalMoney).toBe(100);
  await setParameters({ sales_print_sizehead: '0' });
});

test('where a style has one price, one that is typed in the picker holds for all sizes if he means all', async () => {
  answerWith('全部');
  await setParameters({ sales_print_sizehead: '1' });
  const other = GoodsItem.copy(dress, { sizeID: 999, key: `${dress.key}9` });
  await add(dress);
  store.stashDetailItem(other);
  runInAction(() => store.unconfirmedDetails.get(other.key)?.agreePrice(50));
  await discount(10);
  await store.commitGoodsItemsAsync();
  expect(store.totalMoney).toBe(100);
  await discount(0);
  expect(store.totalMoney).toBe(100);
  await setParameters({ sales_print_sizehead: '0' });
});

test('a price that a colleague has typed meanwhile stays, too', async () => {
  await add(dress);
  await add(scarf);
  await type(dress, 50);
  await payAndCorrect();
  await leaveDraft(({ details }) => {
    for (const line of details ?? []) if (line.realPrice === 50) line.realPrice = 48;
  });
  for (const [off, right] of [
    [10, [48, 15.75]],
    [0, [48, 17.5]],
  ] as const) {
    await discount(off);
    expect(costs()).toEqual(right);
  }
});

test.each([
  ['a discount of its own', '2', { discount: 0.8 }, 1, [14, 14, 12.25]],
  ['a special offer', '3', { special: 1, isSpecialPrice: true }, 1, [17.5, 17.5, 17.5]],
  ['what he paid last', '3', { lastPrice: 15 }, 1, [15, 15, 12.25]],
  ['what he gets back', '3', { returnPrice: 15 }, -1, [15, 15, 15]],
])('no discount makes a piece dearer than without it: %s', async (...row) => {
  const [, sales_discount_mode, facts, num, [own, atFive, atThirty]] = row;
  await setParameters({ sales_discount_mode });
  await store.addDetailItem(GoodsItem.copy(scarf, facts), num);
  for (const [off, cost] of [
    [5, atFive],
    [30, atThirty],
    [0, own],
  ]) {
    await discount(off);
    expect(store.totalMoney).toBe(cost);
  }
});

test('a price that was typed stays on special offers and on what comes back', async () => {
  const offered = GoodsItem.copy(scarf, { special: 1, isSpecialPrice: true });
  await add(offered);
  await store.addDetailItem(GoodsItem.copy(dress), -1);
  await type(offered, 12);
  await type(dress, 30);
  for (const off of [10, 0]) {
    await discount(off);
    expect(costs()).toEqual([30, 12]);
  }
});

test('what an offer has made of a price stays in a saved sale, whatever discount it gets', async () => {
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
  const { id } = insert(
    'activity',
    {
      actName: '限时折扣',
      actType: 9,
      startDate: '2020-01-01 00:00:00',
      endDate: '2099-01-01 00:00:00',
      spuRange: 3,
      spuList: [{ spuId: scarf.spuID, execVal: { execType: 1, execNum: 7 } }],
    },
    session,
  );
  await store.promotions.load('timeLimit');
  await add(dress);
  await add(scarf);
  await type(dress, 50);
  await discount(10);
  await payAndCorrect();
  for (const off of [10, 0, 20]) {
    await discount(off);
    expect(costs()).toEqual([50, 12.25]);
  }
  update('activity', id, { flag: 0 }, session);
});

test('who keeps the prices for a customer gives the discount on them, and not on what he paid last', async () => {
  await add(scarf);
  const line = store.detailItems[0];
  runInAction(() => line.updateGoods({ lastPrice: 9 }));
  store.prices.keep(new Set());
  await discount(10);
  expect(store.totalMoney).toBe(15.75);
});

test('nobody gives more by two steps than he may in one', async () => {
  await add(dress);
  await type(dress, 50);
  const limit = vi.spyOn(store, 'minDiscount', 'get').mockReturnValue(0.8);
  expect(billDiscount.check(store, '79')).toContain('80%');
  await discount(20);
  expect(store.totalMoney).toBe(50);
  limit.mockRestore();
});

test('whatever is picked, priced, discounted and left, each piece costs what was typed, or has the discount', async () => {
  const { int, pick, chance } = seededRandom(59);
  const priced = goods.slice(0, 6).map((item) => {
    return GoodsItem.copy(item, { price1: int(500, 30_000) / 100 });
  });
  for (let life = 0; life < 40; life += 1) {
    store.reset();
    const said: string[] = [];
    const right = new Map<string, { price: number; isTyped: boolean }>();
    let rate = 1;
    for (let step = 0; step < 12; step += 1) {
      const item = pick(priced);
      const own = right.get(item.key);
      if (!own && chance(0.3)) {
        const price = int(100, 30_000) / 100;
        pickFor(item, price);
        right.set(item.key, { price, isTyped: true });
        said.push(`pick ${item.price1} for ${price}`);
      } else if (!own) {
        await add(item);
        right.set(item.key, { price: item.price1, isTyped: false });
        said.push(`pick ${item.price1}`);
      } else if (chance(0.4)) {
        const price = int(100, 30_000) / 100;
        await type(item, price);
        right.set(item.key, { price, isTyped: true });
        said.push(`${item.price1} for ${price}`);
      } else if (chance(0.3)) {
        await leaveDraft();
        said.push('leave');
      } else {
        const percent = pick([0, 5, 10, 12.5, 20, 33, 50, 85, 90, 99, 100, int(0, 100)]);
        const next = discountFrom('percent', 100 - percent);
        const before = store.totalMoney;
        await discount(percent);
        said.push(`${percent} % off`);
        if (next <= rate) expect(store.totalMoney, said.join(', ')).toBeLessThanOrEqual(before);
        rate = next;
      }
      for (const { goodsItem, roundRealPrice } of store.detailItems) {
        const { price, isTyped } = right.get(goodsItem.key) as { price: number; isTyped: boolean };
        expect(roundRealPrice, said.join(', ')).toBe(
          isTyped ? price : round(times(price, rate), 2),
        );
      }
    }
  }
});
