// @vitest-environment jsdom
import { beforeAll, expect, test, vi } from 'vitest';
import { insert } from '../../../server/core/records/record';
import { stores } from '../../core/stores';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { ActivityType } from '../../marketing/activities/activityRule';
import { BillDetailEditorStore } from '../grid/BillDetailEditorStore';
import { ordersOf } from '../testOrders';
import { ask, openTestShop, removeAll, setParameters } from '../testShop';
import type { SaleEditorStore } from './SaleEditorStore';
import { billDiscount } from './screen/billDiscount';
import { changePriceType } from './screen/choosePriceType';
import { switchPromotion } from './screen/switchPromotion';

let store: SaleEditorStore;
/** 100.00 and 40.00 a piece. The scarf has a discount of its own where goods have one. */
let shirt: GoodsItem;
let scarf: GoodsItem;
const ids = { member: 0, other: 0 };

const lineOf = ({ key }: GoodsItem) =>
  store.detailItems.find(({ goodsItem }) => goodsItem.key === key);

async function onShirt(change: (page: BillDetailEditorStore) => void) {
  const line = lineOf(shirt);
  if (!line) throw new Error('No shirt');
  const page = new BillDetailEditorStore(line, store);
  change(page);
  await page.save();
}

/** The first name brings its prices without a question; for another one they are wanted. */
async function name(id: number) {
  const isFirst = !store.customer;
  const confirm = vi.fn(async () => true);
  await store.buyer.choose({ id, name: '' }, confirm);
  if (isFirst) expect(confirm).not.toHaveBeenCalled();
}

function startActivity(fields: object) {
  const period = { startDate: '2020-01-01 00:00:00', endDate: '2099-01-01 00:00:00' };
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
  insert('activity', { shopIds: '-1', ...period, ...fields }, session);
}

async function startOffer() {
  const spuList = [{ spuId: shirt.spuID, execVal: { execType: 1, execNum: 8.5 } }];
  startActivity({ actName: '限时折扣', actType: 9, spuRange: 3, spuList });
  await store.promotions.load('timeLimit');
}

type Deed = [sets: string, run: () => unknown];

/** Of two that set the same thing, the later one holds. */
const DEEDS: Record<string, Deed> = {
  shirt: ['shirt', () => store.addDetailItem(GoodsItem.copy(shirt))],
  scarf: ['scarf', () => store.addDetailItem(GoodsItem.copy(scarf))],
  'the member': ['customer', () => name(ids.member)],
  'somebody else': ['customer', () => name(ids.other)],
  'the shirt for 82': ['price', () => onShirt((page) => page.updatePrice(82))],
  'the shirt at 95 %': ['price', () => onShirt((page) => page.updateDiscount(0.95))],
  'all at 90 %': ['discount', () => billDiscount.change(store, '90')],
  'all at 80 %': ['discount', () => billDiscount.change(store, '80')],
  'an offer': ['offer', startOffer],
};

const isPossible = (order: readonly string[]) =>
  order.every((name, index) => DEEDS[name][0] !== 'price' || order.indexOf('shirt') < index);

const costs = () => [shirt, scarf].map((item) => lineOf(item)?.roundRealPrice);

/** Does it all, and looks after each deed whether a name or a discount has made something dearer. */
async function live(order: readonly string[]) {
  store.reset();
  removeAll('activity');
  store.promotions.end();
  const set = new Map<string, string>();
  for (const deed of order) {
    const before = costs();
    const [sets, run] = DEEDS[deed];
    await run();
    const isFirst = !set.has(sets);
    set.set(sets, deed);
    if (!isFirst || sets === 'price') continue;
    const dearer = costs().filter((cost, index) => Number(cost) > Number(before[index]));
    expect(dearer, `${deed} makes something dearer: ${order.join(', ')}`).toEqual([]);
  }
  return [...set.values()].sort().join(', ');
}

beforeAll(async () => {
  store = await openTestShop();
  const goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 200 });
  const plain = goods.filter(({ special, priceBySku }) => !special && !priceBySku);
  const [first] = plain;
  const second = plain.find(({ spuID }) => spuID !== first.spuID) as GoodsItem;
  shirt = GoodsItem.copy(first, { price1: 100, price2: 70, discount: 1 });
  scarf = GoodsItem.copy(second, { price1: 40, price2: 30, discount: 0.85 });
  const save = (userName: string, discount: number) =>
    ask('vx-mdm-saveCustomer', { userName, discount }).val;
  Object.assign(ids, { member: save('熟客', 0.88), other: save('新客', 1) });
  removeAll('custCoupon');
});

test('the field has the better discount, and says why it isn’t what was typed', async () => {
  await setParameters({ sales_discount_mode: '0' });
  await live(['shirt', 'the member', 'all at 90 %']);
  expect(billDiscount.percent(store)).toBe(88);
  expect(billDiscount.noteOn(store, 0.9)).toBe('已有更低的折扣88%，按低的算');
  await live(['shirt', 'the shirt for 82', 'all at 80 %']);
  expect(billDiscount.noteOn(store, 0.8)).toBe('现有货品价格不变，折扣用于新加的货品');
  await live(['shirt', 'all at 80 %', 'the member']);
  expect(billDiscount.noteOn(store, 0.8)).toBeUndefined();
});

test.each(['0', '1'])(
  'a typed price stays when a promotion is switched: last prices %s',
  async (last) => {
    await setParameters({ sales_discount_mode: '0', sales_use_lastsaleprice: last });
    await live(['shirt', 'scarf', 'the shirt for 82']);
    const execVal = { autoExecDouble: 1, buyNum: 2, giveNum: 1 };
    startActivity({ actName: '买2送1', actType: ActivityType.buyXFreeY, execVal, spuRange: 1 });
    await store.promotions.load('buyXFreeY');
    const [act] = store.promotions.acts.buyXFreeY;
    for (const isOn of [false, true]) {
      await switchPromotion(store, act, isOn);
      expect(store.promotions.isDisabled(act)).toBe(!isOn);
      expect(costs()).toEqual([82, 40]);
    }
    await setParameters({ sales_use_lastsaleprice: '0' });
  },
);

test.each(['0', '1'])(
  'a typed price stays when the bill gets another price type, the others follow: last prices %s',
  async (last) => {
    await setParameters({
      sales_discount_mode: '0',
      sales_use_lastsaleprice: last,
      enable_multiple_stdprice: '1',
    });
    await live(['shirt', 'scarf', 'the shirt for 82']);
    await changePriceType(store, 2);
    expect(costs()).toEqual([82, 30]);
    await changePriceType(store, 1);
    expect(costs()).toEqual([82, 40]);
    await setParameters({ sales_use_lastsaleprice: '0', enable_multiple_stdprice: '0' });
  },
);

const OTHERS = Object.keys(DEEDS).slice(2);
const PAIRS = OTHERS.flatMap((one, index) => OTHERS.slice(index + 1).map((two) => [one, two]));

test.each([
  ['customers', '0', PAIRS],
  ['goods', '2', PAIRS],
  ['customers', '0', [['the member', 'the shirt for 82', 'all at 90 %', 'an offer']]],
])('where %s have discounts, no order of deeds changes what a piece costs', async (...shop) => {
  const [, sales_discount_mode, sets] = shop;
  await setParameters({ sales_discount_mode });
  const wrong: string[] = [];
  for (const names of sets) {
    const found = new Map<string, { order: string[]; cost: string }>();
    for (const order of ordersOf(['shirt', 'scarf', ...names]).filter(isPossible)) {
      const what = await live(order);
      const cost = costs().join(' + ');
      const known = found.get(what) ?? { order, cost };
      found.set(what, known);
      if (known.cost === cost) continue;
      wrong.push(`${known.order.join(', ')}: ${known.cost}. ${order.join(', ')}: ${cost}`);
    }
  }
  expect(wrong).toEqual([]);
});

test('goods that come back without their sale bring the same, whichever came first, they or the discount', async () => {
  await setParameters({ rofa_return_price_mode: '0', full_reduction_model: '0' });
  const execVal = { autoExecDouble: 1, buyNum: 2, giveNum: 1 };
  const brought: unknown[] = [];
  for (const isOnOffer of [false, true]) {
    for (const order of [
      ['all at 80 %', 'back'],
      ['back', 'all at 80 %'],
    ]) {
      await live([]);
      const offer = { actName: '买2送1', actType: ActivityType.buyXFreeY, execVal, spuRange: 1 };
      if (isOnOffer) startActivity(offer);
      await store.promotions.load('buyXFreeY');
      for (const deed of order) {
        await (deed === 'back' ? store.addDetailItem(GoodsItem.copy(shirt), -1) : DEEDS[deed][1]());
      }
      brought.push(store.detailItems[0].roundRealPrice);
    }
  }
  expect(brought).toEqual([80, 80, 80, 80]);
  await setParameters({ full_reduction_model: '1' });
});
