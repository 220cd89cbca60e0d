import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { total } from '../../../server/core/records/ledger';
import { AppStorage } from '../../core/AppStorage';
import { loadAgain } from '../../core/loading/loadAgain';
import { times } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { CustomerQuery } from '../../db/CustomerQuery';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { GoodsApi } from '../../goods/GoodsApi';
import { PurchaseEditorStore } from '../../purchase/PurchaseEditorStore';
import { CheckBillEditorStore } from '../../stock/check/CheckBillEditorStore';
import { TransfersEditorStore } from '../../stock/shopBills/TransfersEditorStore';
import { BillType } from '../BillType';
import { BillApiSvc } from '../editor/BillApiSvc';
import type { BillCustomer } from '../editor/BillCustomer';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { answerWith, openTestShop, setParameters } from '../testShop';
import { BillDetailEditorStore } from './BillDetailEditorStore';
import type { CellGridStore } from './CellGridStore';
import { DiffPriceGroupGoodsSelStore } from './DiffPriceGroupGoodsSelStore';
import { GroupGoodsSelectionStore } from './GroupGoodsSelectionStore';
import { mayEditPrice } from './goodsPrice';

let store: SaleEditorStore;
let shirt: GoodsItem;
/** Its colours and sizes have prices of their own. */
let coat: GoodsItem;
let customer: BillCustomer;

const LIST_PRICE = 100;
const PAID_PRICE = 88;

async function openGrid(options = {}) {
  const grid = new GroupGoodsSelectionStore(store.newStyle(shirt), store, options);
  await grid.load();
  grid.setMultiple(true);
  return grid;
}

async function openPriceGrid() {
  const grid = new DiffPriceGroupGoodsSelStore(store.newStyle(coat), store);
  await grid.load();
  return grid;
}

const ids = ({ spuID: tenantSpuId, colorID: colorId, sizeID: sizeId }: GoodsItem) => ({
  tenantSpuId,
  colorId,
  sizeId,
});
const yes = async () => true;
const onBill = () => store.detailItems.map(({ num, realPrice }) => [num, realPrice]);

const setCustomer = (value: BillCustomer | null) =>
  runInAction(() => {
    store.customer = value;
  });

/** The customer bought one piece of each colour in the first size at the price of that day. */
async function sellBefore() {
  const grid = await openGrid();
  for (const color of grid.showColorItems) grid.toggleColorItem(color);
  grid.updateRealPrice(PAID_PRICE);
  await grid.updateDetailItems(1, grid.showSizeItems[0]);
  await grid.commit();
  setCustomer(customer);
  store.setPayAccounts();
  await store.save();
  store.reset();
}

beforeAll(async () => {
  store = await openTestShop();
  await DbSyncSvc.execTasks(['dres_shop_sku'], true);
  const styles = await GoodsSvc.fetchSPUGoodsItemsWithParams({});
  const isPlain = ({ priceBySku, isSpecialPrice, colorIDs }: GoodsItem) =>
    !priceBySku && !isSpecialPrice && colorIDs.split(',').length > 2;
  shirt = Object.assign(styles.find(isPlain) as GoodsItem, { price1: LIST_PRICE });
  coat = styles.find(({ priceBySku }) => priceBySku) as GoodsItem;
  const [buyer] = await CustomerQuery.getCustomerItems();
  customer = { id: buyer.id, name: buyer.userName };
  await setParameters({ sales_discount_mode: '3' });
  await sellBefore();
});

beforeEach(async () => {
  vi.restoreAllMocks();
  await setParameters({
    invinout_checknum: '0',
    sales_use_lastsaleprice: '0',
    rofa_return_price_mode: '1',
    sales_check_backnum: '0',
    sales_secondsale_check: '0',
  });
  runInAction(() => {
    stores.commonStore.maxCountOfBillCommitDetails = 1000;
    stores.commonStore.roleParams = {};
  });
  store.reset();
});

test('the sums have what is being typed, until it is taken over or refused', async () => {
  const grid = await openGrid();
  const [red, blue] = grid.showColorItems;
  const [small, medium] = grid.showSizeItems;
  for (const color of [red, blue]) grid.toggleColorItem(color);
  await grid.updateDetailItems(2, small);
  const sums = () => [grid.colorNum(blue), grid.shownNum, grid.totalNum];
  grid.typeNum(3, medium);
  expect(sums()).toEqual([5, 10, 4]);
  grid.typeNum(12, small);
  expect(sums()).toEqual([12, 24, 4]);
  await grid.updateDetailItems(12, small);
  expect(sums()).toEqual([12, 24, 24]);
});

test('a quantity lands on every chosen colour, and the sums follow', async () => {
  const grid = await openGrid();
  const [red, blue, green] = grid.showColorItems;
  const [small, medium] = grid.showSizeItems;
  await grid.updateDetailItems(2, small);
  expect(grid.totalNum).toBe(0);

  for (const color of [red, blue, green]) grid.toggleColorItem(color);
  await grid.updateDetailItems(2, small);
  const sums = [grid.sizeNum(small), grid.sizeNum(medium), grid.colorNum(blue)];
  expect(sums).toEqual([6, undefined, 2]);
  grid.toggleColorItem(green);
  await grid.addDetailItems(-1, small);
  expect([grid.sizeNum(small), grid.totalNum]).toEqual([2, 4]);
  grid.setMultiple(false);
  expect(grid.selectedColors).toEqual([]);

  expect(await grid.commit()).toBe(true);
  expect(await grid.commit()).toBe(false);
  expect(onBill()).toEqual([
    [1, 100],
    [1, 100],
    [2, 100],
  ]);
});

test('another colour takes the place of the first, until somebody wants several', async () => {
  const grid = await openGrid();
  grid.setMultiple(false);
  const [white, black] = grid.showColorItems;
  const [small, medium] = grid.showSizeItems;
  grid.toggleColorItem(white);
  await grid.addDetailItems(1, small);
  grid.toggleColorItem(black);
  await grid.addDetailItems(1, medium);
  expect(grid.totalNum).toBe(2);
});

test.each([
  ['a sale', () => store],
  ['a purchase', () => new PurchaseEditorStore()],
  ['a stock check', () => new CheckBillEditorStore()],
])(
  'several colours are chosen for one style, and each of the next has its own number: %s',
  async (_bill, open) => {
    // Earlier versions kept the choice.
    await AppStorage.save({ key: 'isMultiple', data: true });
    const bill = open();
    const before = new GroupGoodsSelectionStore(bill.newStyle(shirt), bill);
    before.setMultiple(true);
    const next = new GroupGoodsSelectionStore(bill.newStyle(shirt), bill);
    await next.load();
    const [black, grey] = next.showColorItems;
    const [small] = next.showSizeItems;
    next.toggleColorItem(black);
    await next.updateDetailItems(7, small);
    next.toggleColorItem(grey);
    expect(next.sizeNum(small)).toBeUndefined();
    await next.updateDetailItems(5, small);
    expect([next.colorNum(black), next.colorNum(grey)]).toEqual([7, 5]);
  },
);

const ofOneSize = () => {
  const [colorIDs] = shirt.colorIDs.split(',');
  const [sizeIDs] = shirt.sizeIDs.split(',');
  return GoodsItem.copy(shirt, { colorIDs, sizeIDs });
};

test('a style of one colour and size begins without a piece, as all others do', async () => {
  const grid = new GroupGoodsSelectionStore(store.newStyle(ofOneSize()), store);
  await grid.load();
  expect([grid.totalNum, grid.hasEntries]).toEqual([0, false]);
  await grid.addDetailItems(1);
  expect([grid.totalNum, grid.hasEntries]).toEqual([1, true]);
});

test.each([40, LIST_PRICE])(
  'one more piece costs what was agreed on for the others: %i',
  async (price) => {
    for (const typed of [price, undefined]) {
      const grid = new GroupGoodsSelectionStore(store.newStyle(ofOneSize()), store);
      await grid.load();
      if (typed) grid.updateRealPrice(typed);
      await grid.addDetailItems(1);
      await grid.commit();
    }
    expect(onBill()).toEqual([[2, price]]);
  },
);

test('a price that is typed before the grid knows the one on the bill stays', async () => {
  answerWith('全部');
  for (const price of [40, 55]) {
    const grid = new GroupGoodsSelectionStore(store.newStyle(ofOneSize()), store);
    const loading = grid.load();
    grid.updateRealPrice(price);
    await loading;
    expect(grid.realPrice).toBe(price);
    await grid.addDetailItems(1);
    await grid.commit();
  }
});

test('one more piece costs what is agreed on beside the grid for those on the bill', async () => {
  for (const price of [40, undefined]) {
    const grid = new GroupGoodsSelectionStore(store.newStyle(ofOneSize()), store);
    grid.addObs();
    await grid.load();
    if (price) grid.updateRealPrice(price);
    else {
      expect(grid.realPrice).toBe(40);
      store.updateDiscount(0.9);
      expect(grid.realPrice).toBe(40);
      runInAction(() => {
        store.detailItems[0].realPrice = 60;
      });
    }
    await grid.addDetailItems(1);
    await grid.commit();
    grid.removeObs();
  }
  expect(onBill()).toEqual([[2, 60]]);
});

test('a price alone is a change: what is taken of the style costs that, and what comes back stays', async () => {
  const first = await openGrid();
  const [red, blue] = first.showColorItems;
  const [small] = first.showSizeItems;
  for (const color of [red, blue]) first.toggleColorItem(color);
  await first.updateDetailItems(2, small);
  await first.commit();
  await store.addDetailItem(store.detailItems[0].goodsItem, -1);
  const [, , back] = onBill();

  const grid = await openGrid();
  expect(grid.hasEntries).toBe(false);
  grid.updateRealPrice(90);
  expect(grid.hasEntries).toBe(true);
  await grid.commit();
  expect(onBill()).toEqual([[2, 90], [2, 90], back]);
});

test('what a supplier asks for a style is for all of its sizes, and typed alone it changes them', async () => {
  const bill = new PurchaseEditorStore();
  const open = async () => {
    const grid = new GroupGoodsSelectionStore(bill.newStyle(shirt), bill);
    await grid.load();
    grid.toggleColorItem(grid.showColorItems[0]);
    return grid;
  };
  const prices = () => bill.detailItems.map(({ num, realPrice }) => [num, realPrice]);
  const first = await open();
  const usual = first.realPrice;
  const [small, medium, large] = first.showSizeItems;
  first.updateRealPrice(37);
  for (const size of [small, medium]) await first.updateDetailItems(2, size);
  await first.commit();

  const second = await open();
  await second.updateDetailItems(1, large);
  await second.commit();
  expect(prices()).toEqual([
    [2, 37],
    [2, 37],
    [1, 37],
  ]);

  const third = await open();
  // Somebody had begun to count more of it.
  await third.updateDetailItems(1, small);
  await third.updateDetailItems(0, small);
  third.updateRealPrice(usual);
  await third.commit();
  expect(prices()).toEqual([
    [2, usual],
    [2, usual],
    [1, usual],
  ]);
});

test.each([
  ['a purchase that is corrected', () => new PurchaseEditorStore(), true],
  ['a purchase that gets more', () => new PurchaseEditorStore(), false],
  ['a sale that gets more', () => store, false],
])(
  'where sizes cost different prices on %s, none stands there for all, and a typed one is for what is entered',
  async (_what, billOf, corrects) => {
    answerWith('全部');
    const bill = billOf();
    const open = async () => {
      const grid = new GroupGoodsSelectionStore(bill.newStyle(shirt), bill);
      await grid.load();
      grid.toggleColorItem(grid.showColorItems[0]);
      return grid;
    };
    const first = await open();
    const [small, medium] = first.showSizeItems;
    first.updateRealPrice(92);
    for (const size of [small, medium]) await first.updateDetailItems(2, size);
    await first.commit();
    bill.detailItems[0].realPrice = 29;

    const grid = await open();
    if (corrects) grid.correctLines();
    expect(grid.differentPrices).toBe('29–92');
    grid.updateRealPrice(60);
    expect(grid.differentPrices).toBeUndefined();
    await grid.updateDetailItems(3, small);
    await grid.commit();
    expect(bill.detailItems.map(({ num, realPrice }) => [num, realPrice])).toEqual([
      [corrects ? 3 : 5, 60],
      [2, corrects ? 60 : 92],
    ]);
  },
);

test('a price that is typed for one size stays when the pieces on the bill are corrected', async () => {
  const bill = new PurchaseEditorStore();
  const open = async () => {
    const grid = new DiffPriceGroupGoodsSelStore(bill.newStyle(coat), bill);
    await grid.load();
    return grid;
  };
  const first = await open();
  await first.updateNum(first.cells[0], 2);
  await first.commit();
  const second = await open();
  const [cell] = second.cells;
  await second.updateNum(cell, 3);
  second.updatePrice(cell, 37);
  second.correctLines();
  await second.commit();
  expect(bill.detailItems.map(({ num, realPrice }) => [num, realPrice])).toEqual([[3, 37]]);
});

test('a price is for the pieces on the bill, too, where nothing but a gift is added to them', async () => {
  await store.addDetailItem(ofOneSize());
  const grid = await openGrid();
  grid.toggleColorItem(grid.showColorItems[0]);
  grid.updateRealPrice(90);
  await grid.addGifts(grid.showSizeItems[0]);
  await grid.commit();
  expect(onBill()).toEqual([[1, 90]]);
});

test('who may not sell so cheap types no such price alone, either', async () => {
  await store.addDetailItem(ofOneSize());
  runInAction(() => {
    stores.commonStore.roleParams = { sales_min_discount: '0.7' };
  });
  const grid = await openGrid();
  grid.updateRealPrice(LIST_PRICE / 2);
  await expect(grid.commit()).rejects.toThrow();
  expect(onBill()).toEqual([[1, LIST_PRICE]]);
});

test('what was entered beside the bill stays when the same piece is scanned', async () => {
  const only = ofOneSize();
  const grid = new GroupGoodsSelectionStore(store.newStyle(only), store);
  await grid.load();
  grid.addObs();
  const [color, size] = [grid.colors[0].ID, grid.sizes[0].ID];
  await grid.addDetailItems(1);
  await store.addDetailItem(GoodsItem.copy(only, { colorID: color, sizeID: size }));
  expect(grid.totalNum).toBe(1);
  grid.removeObs();
});

test('fewer pieces come off those on the bill, and only what isn’t there comes back', async () => {
  for (const [num, left] of [
    [2, [2]],
    [-1, [1]],
    [-2, [-1]],
  ] as const) {
    const grid = await openGrid();
    grid.toggleColorItem(grid.showColorItems[0]);
    await grid.updateDetailItems(num, grid.showSizeItems[0]);
    await grid.commit();
    expect(store.detailItems.map((line) => line.num)).toEqual(left);
  }
});

test('a return price reaches only what comes back, and goes with it', async () => {
  setCustomer(customer);
  const grid = await openGrid();
  const [red, blue] = grid.showColorItems;
  const [small] = grid.showSizeItems;
  grid.toggleColorItem(red);
  const returned = grid.updateDetailItems(-1, small);
  grid.toggleColorItem(red);
  grid.toggleColorItem(blue);
  await grid.updateDetailItems(2, small);
  await returned;
  const prices = () => grid.item.detailItems.map(({ num, realPrice }) => [num, realPrice]);
  expect(prices()).toEqual([
    [-1, PAID_PRICE],
    [2, LIST_PRICE],
  ]);
  await grid.updateDetailItems(-1, small);
  await grid.updateDetailItems(1, small);
  expect(prices()[1]).toEqual([1, LIST_PRICE]);

  const late = grid.updateDetailItems(-1, small);
  grid.updateRealPrice(70);
  await late;
  expect(prices()).toEqual([
    [-1, 70],
    [-1, 70],
  ]);
});

test.each<[string, () => Promise<unknown>]>([
  [
    'for a style',
    async () => {
      const grid = await openGrid();
      const [small] = grid.showSizeItems;
      grid.toggleColorItem(grid.showColorItems[0]);
      grid.updateRealPrice(50);
      await grid.addDetailItems(-1, small);
      expect(grid.realPrice).toBe(50);
      await grid.commit();
    },
  ],
  [
    'for a size',
    async () => {
      const grid = await openPriceGrid();
      const [cell] = grid.cells;
      await grid.updateNum(cell, 1);
      grid.updatePrice(cell, 50);
      await grid.updateNum(cell, -1);
      await grid.commit();
    },
  ],
  [
    'for a line',
    async () => {
      const [item] = await GoodsSvc.fetchGoodsItemsWithID(shirt.spuID);
      await store.addDetailItem(item, 1);
      const editor = new BillDetailEditorStore(store.detailItems[0], store);
      await editor.load('sale');
      editor.updatePrice(50);
      await editor.updateNum(-1, yes);
      await editor.save();
    },
  ],
])('a piece comes back at the price that was typed %s before', async (_where, takeBack) => {
  setCustomer(customer);
  await takeBack();
  expect(onBill()).toEqual([[-1, 50]]);
});

test('a sale order takes nothing back', async () => {
  runInAction(() => {
    store.isOrder = true;
  });
  const grid = await openGrid();
  const [red] = grid.showColorItems;
  const [small] = grid.showSizeItems;
  grid.toggleColorItem(red);
  await grid.updateDetailItems(-1, small).catch(() => undefined);
  expect(grid.totalNum).toBe(0);
  runInAction(() => {
    store.isOrder = false;
  });
  await grid.updateDetailItems(-1, small);
  expect(grid.totalNum).toBe(-1);
});

test.each([
  ['are sold as offered', BillType.SALE, false],
  ['are bought at what they cost this time', BillType.PURCHASE, true],
  ['are moved at what both shops agree on', BillType.TRANSFERS, true],
])('goods on special offer %s', (_how, billType, mayEdit) => {
  const offered = GoodsItem.copy(shirt, { special: 1 });
  expect(mayEditPrice({ billType } as never, offered)).toBe(mayEdit);
});

test('what the customer paid last becomes the price, unless one was typed meanwhile', async () => {
  await setParameters({ sales_use_lastsaleprice: '1' });
  setCustomer(customer);
  const grid = await openGrid();
  expect([grid.realPrice, grid.item.goodsItem.lastPrice]).toEqual([PAID_PRICE, PAID_PRICE]);

  const other = new GroupGoodsSelectionStore(store.newStyle(shirt), store);
  const loads = other.load();
  other.updateRealPrice(95);
  await loads;
  expect(other.realPrice).toBe(95);
});

test('the cap counts only lines that the bill doesn’t have', async () => {
  const grid = await openGrid();
  const [red, blue, green] = grid.showColorItems;
  const [small, medium] = grid.showSizeItems;
  grid.toggleColorItem(red);
  await grid.updateDetailItems(1, small);
  await grid.commit();
  runInAction(() => {
    stores.commonStore.maxCountOfBillCommitDetails = 3;
  });

  const next = await openGrid();
  for (const color of [red, blue, green]) next.toggleColorItem(color);
  await next.updateDetailItems(1, small);
  await expect(next.updateDetailItems(1, medium)).rejects.toThrow('已超过最大行数3行');
  expect(next.totalNum).toBe(3);
  // Nobody passes over a refusal.
  await expect(next.commit()).rejects.toThrow('最大行数');
  expect(await next.commit()).toBe(true);
  expect(onBill().map(([num]) => num)).toEqual([2, 1, 1]);

  const wanted = new TransfersEditorStore();
  wanted.setKind({ isMoveGoods: true });
  const coats = new DiffPriceGroupGoodsSelStore(wanted.newStyle(coat), wanted);
  expect(coats.maxLines).toBe(400);
});

test('the stock is looked at cell by cell, with what the bill has', async () => {
  const { spuID } = shirt;
  await setParameters({ invinout_checknum: '1', inv_check_allownegative: '0' });
  const grid = await openGrid();
  const [red] = grid.showColorItems;
  const [small] = grid.showSizeItems;
  const stock = total('stock', stores.commonStore.shopId, spuID, red.ID, small.ID);
  grid.toggleColorItem(red);
  await grid.updateDetailItems(stock, small);
  await expect(grid.addDetailItems(1, small)).rejects.toThrow(
    `库存不足：${red.name}/${small.name}`,
  );
  await grid.addDetailItems(-1, small);
  await grid.commit();

  const next = await openGrid();
  next.toggleColorItem(red);
  await next.addGifts(small);
  await expect(next.addDetailItems(1, small)).rejects.toThrow('库存不足');
  expect(next.totalNum).toBe(1);
});

test('of what the shop never had nothing can be taken', async () => {
  await setParameters({ invinout_checknum: '1' });
  const inventory = vi.spyOn(GoodsApi, 'fetchGoodsInventory').mockResolvedValue({});
  const grid = await openGrid();
  inventory.mockRestore();
  grid.toggleColorItem(grid.showColorItems[0]);
  await expect(grid.updateDetailItems(1, grid.showSizeItems[0])).rejects.toThrow(/^库存不足/);
});

test('stock that could not be read is no 0, and comes with the next screen', async () => {
  vi.spyOn(GoodsApi, 'fetchGoodsInventory').mockRejectedValueOnce(new Error('没有网络'));
  const grid = await openGrid();
  const [color] = grid.showColorItems;
  const [size] = grid.showSizeItems;
  if (!grid.isSelected(color)) grid.toggleColorItem(color);
  await vi.waitFor(() => expect(GoodsApi.fetchGoodsInventory).toHaveBeenCalled());
  expect(grid.sizeStock(size)).toBe('--');
  await loadAgain();
  const { shopId } = stores.commonStore;
  expect(grid.sizeStock(size)).toBe(total('stock', shopId, shirt.spuID, color.ID, size.ID));
});

test.each(['one price', 'prices of their own'])(
  'what goes back to a supplier is counted without a minus, and never bought: goods with %s',
  async (kind) => {
    const purchase = new PurchaseEditorStore();
    purchase.setKind({ isNewReturn: true });
    const shown: (number | undefined)[] = [];
    let grid: CellGridStore;
    if (kind === 'one price') {
      const one = new GroupGoodsSelectionStore(purchase.newStyle(shirt), purchase);
      await one.load();
      one.toggleColorItem(one.showColorItems[0]);
      const [small] = one.showSizeItems;
      await one.updateDetailItems(3, small);
      for (const step of [1, 1, -1]) await one.addDetailItems(step, small);
      shown.push(one.sizeNum(small), one.colorNum(one.showColorItems[0]));
      await one.updateDetailItems(0, one.showSizeItems[1]);
      await one.addDetailItems(-1, one.showSizeItems[1]);
      grid = one;
    } else {
      const each = new DiffPriceGroupGoodsSelStore(purchase.newStyle(coat), purchase);
      await each.load();
      const [cell, other] = each.cells;
      await each.updateNum(cell, 3);
      for (const step of [1, 1, -1]) await each.stepNum(cell, step);
      shown.push(each.shownNum, each.colorNum(cell.color));
      await each.stepNum(other, -1);
      grid = each;
    }
    expect(shown).toEqual([4, 4]);
    expect(grid.totalNum).toBe(-4);
  },
);

test('one less than a part of a metre is none, and only the next one comes back', async () => {
  const grid = await openPriceGrid();
  const [cell] = grid.cells;
  const shown: number[] = [];
  await grid.updateNum(cell, 0.35);
  for (const step of [-1, -1, 1]) {
    await grid.stepNum(cell, step);
    shown.push(grid.totalNum);
  }
  expect(shown).toEqual([0, -1, 0]);
});

test('where money has no decimals, a metre and a half isn’t two', async () => {
  await setParameters({ price_scale: '0' });
  const grid = await openGrid();
  grid.toggleColorItem(grid.showColorItems[0]);
  await grid.updateDetailItems(1.5, grid.showSizeItems[0]);
  await grid.commit();
  const [line] = store.detailItems;
  expect(line.num).toBe(1.5);
  const editor = new BillDetailEditorStore(line, store);
  await editor.updateNum(2.5, yes);
  expect(editor.item.num).toBe(2.5);
  await setParameters({ price_scale: '2' });
});

test('colours and sizes that are left out get no pieces', async () => {
  const all = await openGrid();
  const [red, blue] = all.colors;
  const [small, ...others] = all.sizes;
  const cell = (colorId: number, sizeId: number) => ({ tenantSpuId: shirt.spuID, colorId, sizeId });
  const grid = await openGrid({
    filterSpuItems: [cell(blue.ID, small.ID), ...all.sizes.map(({ ID }) => cell(red.ID, ID))],
  });
  expect(grid.showColorItems).not.toContainEqual(red);
  grid.toggleColorItem(blue);
  expect(grid.showSizeItems).toEqual(others);
  grid.toggleColorItem(grid.showColorItems[1]);
  await grid.updateDetailItems(1, small);
  expect(grid.totalNum).toBe(1);
});

test('a style that lost a size keeps the rest of what was entered', async () => {
  const grid = await openGrid();
  const [red] = grid.showColorItems;
  const [small, medium] = grid.showSizeItems;
  grid.toggleColorItem(red);
  await grid.updateDetailItems(2);
  await grid.addGifts(small);
  await grid.addGifts(medium);
  const { fetchSPUGoodsItemWithID } = GoodsSvc;
  vi.spyOn(GoodsSvc, 'fetchSPUGoodsItemWithID').mockImplementation(async (id) => {
    const style = (await fetchSPUGoodsItemWithID(id)) as GoodsItem;
    const sizeIDs = style.sizeIDs.split(',').filter((code) => code !== String(small.ID));
    return Object.assign(style, { sizeIDs: sizeIDs.join(), price1: 120 });
  });
  await grid.updateSPUItem({ spuIds: [shirt.spuID] });
  expect(grid.showSizeItems).not.toContainEqual(small);
  expect(grid.selectedColors).toEqual([red]);
  expect(grid.colorNum(red)).toBe(grid.showSizeItems.length * 2);
  expect(grid.giftColorSizeItems.map(({ size }) => size)).toEqual([medium]);
  expect(grid.item.price).toBe(120);
});

test('a style that gets a second colour keeps the first one chosen, with what was entered', async () => {
  const [only] = shirt.colorIDs.split(',');
  const single = GoodsItem.copy(shirt, { colorIDs: only });
  const grid = new GroupGoodsSelectionStore(store.newStyle(single), store);
  await grid.load();
  await grid.updateDetailItems(2, grid.showSizeItems[0]);
  await grid.updateSPUItem({ spuIds: [shirt.spuID] });
  expect(grid.showColorItems.length).toBeGreaterThan(1);
  expect(grid.selectedColors.map(({ ID }) => String(ID))).toEqual([only]);
  expect(grid.sizeNum(grid.showSizeItems[0])).toBe(2);
});

test('a quantity that is typed while the style is read again stays', async () => {
  const grid = await openGrid();
  grid.toggleColorItem(grid.showColorItems[0]);
  const [, size] = grid.showSizeItems;
  const { fetchSPUGoodsItemWithID } = GoodsSvc;
  vi.spyOn(GoodsSvc, 'fetchSPUGoodsItemWithID').mockImplementationOnce(async (id) => {
    const style = await fetchSPUGoodsItemWithID(id);
    await grid.updateDetailItems(3, size);
    return style;
  });
  await grid.updateSPUItem({ spuIds: [shirt.spuID] });
  expect(grid.totalNum).toBe(3);
});

test('colours and sizes have prices of their own', async () => {
  const grid = await openPriceGrid();
  const [first] = grid.cells;
  const last = grid.cells.at(-1) ?? first;
  const listPrice = (cell: typeof first) => store.getPrice(grid.goodsOf(cell));
  expect(listPrice(last)).toBe(listPrice(first) + 20);

  grid.updatePrice(first, 1);
  await grid.updateNum(first, 2);
  await grid.updateNum(last, 1);
  grid.updateDiscount(last, 0.5);
  await grid.updateNum(grid.cells[1], 1);
  await grid.updateNum(grid.cells[1], 0);
  runInAction(() => {
    stores.commonStore.roleParams = { sales_min_discount: '0.7' };
  });
  await expect(grid.commit()).rejects.toThrow(/低于最低折扣70%.*50%\]$/);
  expect(store.detailItems).toEqual([]);
  grid.updateDiscount(last, 0.8);
  await grid.commit();
  expect(onBill()).toEqual([
    [2, listPrice(first)],
    [1, times(listPrice(last), 0.8)],
  ]);
});

test('where nobody says how many pieces a customer has, the bill is checked before it is paid', async () => {
  await setParameters({ sales_check_backnum: '1' });
  setCustomer(customer);
  const [item] = await GoodsSvc.fetchGoodsItemsWithID(shirt.spuID);
  await store.addDetailItem(Object.assign(item, { price1: LIST_PRICE }), 2);
  const editor = new BillDetailEditorStore(store.detailItems[0], store);
  await editor.load('sale');
  const confirm = vi.fn(async () => false);
  await editor.updateNum(-3, confirm);
  expect(confirm).not.toHaveBeenCalled();
  await editor.save();
  expect(await store.checkReturnGoodNum()).toMatchObject([{ num: -3 }]);
});

test('a line is repriced only when its pieces really turn into returned ones', async () => {
  await setParameters({ sales_check_backnum: '1' });
  setCustomer(customer);
  const [item] = await GoodsSvc.fetchGoodsItemsWithID(shirt.spuID);
  await store.addDetailItem(Object.assign(item, { price1: LIST_PRICE }), 2);
  const openLine = async () => {
    const editor = new BillDetailEditorStore(store.detailItems[0], store);
    await editor.load('sale');
    return editor;
  };
  const confirm = vi.fn(async () => false);

  const refused = await openLine();
  await refused.updateNum(-3, confirm);
  expect(confirm).toHaveBeenCalledWith({ message: expect.stringContaining('1件'), flag: true });
  expect([refused.item.num, refused.item.realPrice]).toEqual([2, LIST_PRICE]);

  // What the customer bought is still on its way.
  const editor = new BillDetailEditorStore(store.detailItems[0], store);
  editor.load('sale');
  const entry = editor.updateNum(-1, confirm);
  // Whoever pays the bill now waits for it.
  expect(editor.hasChanges).toBe(true);
  await entry;
  expect(onBill()).toEqual([[2, LIST_PRICE]]);
  await editor.save();
  expect(onBill()).toEqual([[-1, PAID_PRICE]]);
  expect(store.returnItemNum(item)).toBe(-1);

  const back = await openLine();
  const turned = back.updateNum(1, confirm);
  back.updatePrice(90);
  await turned;
  await back.save();
  expect(onBill()).toEqual([[1, 90]]);
  expect(confirm).toHaveBeenCalledTimes(1);

  const emptied = await openLine();
  await emptied.updateNum(0, confirm);
  await emptied.save();
  expect(store.detailItems).toEqual([]);
});

test('editing a gift leaves the same goods that are paid for alone', async () => {
  const [item] = await GoodsSvc.fetchGoodsItemsWithID(shirt.spuID);
  await store.addDetailItem(item, 2);
  await store.addDetailItem(item, 1, true);
  const [gift] = store.giftDetails.values();
  const editor = new BillDetailEditorStore(gift, store);
  await editor.updateNum(3, async () => true);
  await editor.save();
  expect([store.detailItems[0].num, gift.num]).toEqual([2, 3]);
});

test.each([
  ['a remark', async () => undefined, [[5, 90]]],
  ['a quantity', (editor) => editor.updateNum(4, yes), [[6, 90]]],
  ['a price', async (editor) => editor.updatePrice(70), [[5, 70]]],
  [
    'a return',
    (editor) => editor.updateNum(-1, yes),
    [
      [-1, LIST_PRICE],
      [2, 90],
    ],
  ],
] as [string, (editor: BillDetailEditorStore) => Promise<void>, number[][]][])(
  'pieces and a price that come onto a line beside its editor stay: %s',
  async (_reason, change, lines) => {
    // What others paid is no matter here.
    await setParameters({ rofa_return_price_mode: '0' });
    const [item] = await GoodsSvc.fetchGoodsItemsWithID(shirt.spuID);
    await store.addDetailItem(Object.assign(item, { price1: LIST_PRICE }), 3);
    const editor = new BillDetailEditorStore(store.detailItems[0], store);
    editor.addObs();
    await change(editor);
    editor.updateRem('有污渍');
    await store.addDetailItem(item, 2);
    store.updateDiscount(0.9);
    // He confirms what he sees.
    if (lines.length === 1) expect([editor.item.num, editor.item.realPrice]).toEqual(lines[0]);
    await editor.save();
    editor.removeObs();
    expect(onBill().sort()).toEqual(lines);
    expect(store.detailItems.some(({ rem }) => rem === '有污渍')).toBe(true);
  },
);

test.each([
  ['one price for the style', openGrid],
  ['a price for each cell', openPriceGrid],
])(
  'what is agreed beside the grid holds in it until somebody types a price: %s',
  async (_reason, open) => {
    await setParameters({ enable_multiple_stdprice: '1', sales_use_lastsaleprice: '1' });
    const grid = await open();
    grid.addObs();
    if (grid instanceof GroupGoodsSelectionStore) grid.toggleColorItem(grid.showColorItems[0]);
    const enter = (index: number) =>
      grid instanceof GroupGoodsSelectionStore
        ? grid.updateDetailItems(2, grid.showSizeItems[index])
        : grid.updateNum(grid.cells[index], 2);
    const prices = () => grid.item.detailItems.map(({ realPrice }) => realPrice);
    const first = () => grid.item.detailItems[0].goodsItem;
    await enter(0);
    const retail = store.getPrice(first());

    store.updateDiscount(0.9);
    expect(prices()).toEqual([times(retail, 0.9)]);
    store.setPriceType(2);
    const wholesale = store.getPrice(first());
    expect([wholesale === retail, ...prices()]).toEqual([false, times(wholesale, 0.9)]);
    store.setDefaultPriceType();

    const last = 77;
    const rows = [{ ...ids(first()), price: last }];
    vi.spyOn(BillApiSvc, 'fetchSkuLastPrice').mockResolvedValue({ data: { rows } } as never);
    vi.spyOn(BillApiSvc, 'fetchLastPrice').mockResolvedValue({ data: { rows } } as never);
    await store.buyer.choose(customer);
    await vi.waitFor(() => expect(prices()).toEqual([last]));
    // The next one never bought it.
    rows.length = 0;
    await store.buyer.choose({ id: customer.id + 1, name: '' });
    expect(prices()).toEqual([times(retail, 0.9)]);

    if (grid instanceof GroupGoodsSelectionStore) grid.updateRealPrice(70);
    else grid.updatePrice(grid.cells[0], 70);
    store.updateDiscount(0.8);
    expect(prices()).toEqual([70]);
    grid.removeObs();
  },
);
