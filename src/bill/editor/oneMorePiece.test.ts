import { runInAction } from 'mobx';
import { beforeAll, expect, test } from 'vitest';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { PurchaseEditorStore } from '../../purchase/PurchaseEditorStore';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import { DiffPriceGroupGoodsSelStore } from '../grid/DiffPriceGroupGoodsSelStore';
import { GroupGoodsSelectionStore } from '../grid/GroupGoodsSelectionStore';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { openTestShop, setParameters } from '../testShop';
import { BillDetailItem } from './BillDetailItem';
import { toPlainStyles } from './styleMap';

const AGREED = 11;
const TYPED = 7;

let sale: SaleEditorStore;
let purchase: PurchaseEditorStore;
let shirt: GoodsItem;

beforeAll(async () => {
  sale = await openTestShop();
  purchase = new PurchaseEditorStore();
  const styles = await GoodsSvc.fetchSPUGoodsItemsWithParams({});
  const isPlain = ({ priceBySku, isSpecialPrice, colorIDs, sizeIDs }: GoodsItem) =>
    !priceBySku && !isSpecialPrice && colorIDs.includes(',') && sizeIDs.includes(',');
  shirt = styles.find(isPlain) as GoodsItem;
});

/** Each way to put one more piece of a colour and size on a bill; with a price where somebody says one. */
const WAYS: Record<string, (bill: PickerEditorStore, goods: GoodsItem, price?: number) => unknown> =
  {
    'scanned, typed or proposed': (bill, goods) => bill.addDetailItem(goods),
    'ticked in the list': (bill, goods, price) => {
      bill.stashDetailItem(goods);
      if (price) bill.unconfirmedDetails.get(goods.key)?.agreePrice(price);
      return bill.commitGoodsItems();
    },
    'ticked before the application ended': (bill, goods, price) => {
      bill.stashDetailItem(goods);
      if (price) bill.unconfirmedDetails.get(goods.key)?.agreePrice(price);
      const kept = JSON.parse(JSON.stringify(toPlainStyles(bill.unconfirmedSPUDetails)));
      for (const id of Object.keys(kept)) {
        runInAction(() => bill.unconfirmedSPUDetails.set(id, bill.styleFrom(kept[id])));
      }
      return bill.commitGoodsItems();
    },
    'entered by size': async (bill, goods, price) => {
      const grid = new GroupGoodsSelectionStore(bill.newStyle(shirt), bill);
      await grid.load();
      grid.toggleColorItem(grid.colors.find(({ ID }) => ID === goods.colorID) as never);
      if (price) grid.updateRealPrice(price);
      await grid.addDetailItems(
        1,
        grid.sizes.find(({ ID }) => ID === goods.sizeID),
      );
      return grid.commit();
    },
    'entered by colour and size': async (bill, goods, price) => {
      const grid = new DiffPriceGroupGoodsSelStore(bill.newStyle(shirt), bill);
      await grid.load();
      const of = (items: typeof grid.colors, id: unknown) => items.find(({ ID }) => ID === id);
      const cell = grid.cellOf(
        of(grid.colors, goods.colorID) as never,
        of(grid.sizes, goods.sizeID) as never,
      );
      await grid.stepNum(cell, 1);
      if (price) grid.updatePrice(cell, price);
      return grid.commit();
    },
  };

const BILLS: Record<string, () => PickerEditorStore> = {
  sale: () => sale,
  order: () => sale,
  purchase: () => purchase,
};

for (const [name, open] of Object.entries(BILLS)) {
  test.each(Object.entries(WAYS))(
    `${name}: one more piece that is %s costs what was agreed, unless somebody says another price`,
    async (_way, add) => {
      const bill = open();
      bill.reset();
      runInAction(() => {
        bill.isOrder = name === 'order';
      });
      const [colorID] = shirt.colorIDs.split(',').map(Number);
      const [sizeID] = shirt.sizeIDs.split(',').map(Number);
      const goods = GoodsItem.copy(shirt, { colorID, sizeID });
      await bill.addDetailItem(goods);
      const line = () => bill.detailItems[0];
      runInAction(() => {
        line().realPrice = AGREED;
      });
      await add(bill, goods);
      expect([line().num, line().realPrice]).toEqual([2, AGREED]);
      if (add === WAYS['scanned, typed or proposed']) return;
      await add(bill, goods, TYPED);
      expect([line().num, line().realPrice]).toEqual([3, TYPED]);
      expect(bill.detailItems).toHaveLength(1);
      if (bill !== sale) return;
      // No discount of the whole bill changes what somebody has said.
      const discounted = [0.5, 1].map((rate) => {
        sale.updateDiscount(rate);
        return line().realPrice;
      });
      expect(discounted).toEqual([TYPED, TYPED]);
    },
  );
}

test.each(Object.entries(WAYS).filter(([way]) => way !== 'entered by colour and size'))(
  'another size that is %s costs what was agreed for the style, where paper has one price for all',
  async (_way, add) => {
    await setParameters({ sales_print_sizehead: '1' });
    sale.reset();
    const [colorID] = shirt.colorIDs.split(',').map(Number);
    const [one, other] = shirt.sizeIDs
      .split(',')
      .map((sizeID) => GoodsItem.copy(shirt, { colorID, sizeID: Number(sizeID) }));
    await sale.addDetailItem(one);
    sale.updateDetailItem(BillDetailItem.copy(sale.detailItems[0], { realPrice: AGREED }));
    await add(sale, other);
    expect(sale.detailItems.map(({ realPrice }) => realPrice)).toEqual([AGREED, AGREED]);
    await setParameters({ sales_print_sizehead: '0' });
  },
);
