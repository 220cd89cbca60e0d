/*
 * Holds all ways of adding a piece to the same rules of price. `WAYS` has the ways and `BILLS` the
 * bills, and most tests run for each pair of them: they put two pieces on a bill at an agreed
 * price, add more in one way and compare the lines as pairs of pieces and price. The editors and
 * `shirt` are made once in `beforeAll` and shared, so each test begins with a reset. The tests
 * after the loop reopen a sale and add a second size.
 */
import { runInAction } from 'mobx';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { PurchaseEditorStore } from '../../purchase/PurchaseEditorStore';
import { BillType } from '../BillType';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import { DiffPriceGroupGoodsSelStore } from '../grid/DiffPriceGroupGoodsSelStore';
import { GroupGoodsSelectionStore } from '../grid/GroupGoodsSelectionStore';
import { BillPayingScreenStore } from '../paying/BillPayingScreenStore';
import { PendingBillSvc } from '../pending/PendingBillSvc';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { answerWith, ask, openTestShop, setParameters } from '../testShop';
import { BillDetailItem } from './BillDetailItem';
import { BillModel } from './BillModel';
import { toPlainStyles } from './styleMap';

/**
 * Lines are told apart by price alone, so this one, `TYPED` and the usual price of `shirt` have to
 * differ.
 */
const AGREED = 11;
const TYPED = 7;

let sale: SaleEditorStore;
let purchase: PurchaseEditorStore;
let shirt: GoodsItem;

beforeAll(async () => {
  sale = await openTestShop();
  purchase = new PurchaseEditorStore();
  const styles = await GoodsSvc.fetchSPUGoodsItemsWithParams({});
  // The commas mean at least two colours and two sizes; the tests that add another size need the
  // second. Styles with prices by colour and size or a special price are left out, since those
  // would interfere with the usual price.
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
      // The price has to be said between stashing and committing, while the piece is still among
      // the unconfirmed ones.
      if (price !== undefined) bill.unconfirmedDetails.get(goods.key)?.agreePrice(price);
      return bill.commitGoodsItemsAsync();
    },
    'ticked before the application ended': (bill, goods, price) => {
      bill.stashDetailItem(goods);
      if (price !== undefined) bill.unconfirmedDetails.get(goods.key)?.agreePrice(price);
      // The round trip through JSON keeps only plain data, as storage would, so `styleFrom` has to
      // rebuild the styles from that.
      const kept = JSON.parse(JSON.stringify(toPlainStyles(bill.unconfirmedSPUDetails)));
      for (const id of Object.keys(kept)) {
        // Replaces the live style under the same id; the commit then works with the rebuilt one.
        runInAction(() => bill.unconfirmedSPUDetails.set(id, bill.styleFrom(kept[id])));
      }
      return bill.commitGoodsItemsAsync();
    },
    'entered by size': async (bill, goods, price) => {
      // Opens the page for the whole style and not for `goods`, whose colour and size are then
      // looked up by ID among those of the page.
      const grid = new GroupGoodsSelectionStore(bill.newStyle(shirt), bill);
      await grid.load();
      grid.toggleColorItem(grid.colors.find(({ ID }) => ID === goods.colorID) as never);
      // Here the price comes before the piece; in the next way it comes after it. Both orders must
      // lead to the same lines.
      if (price !== undefined) grid.updateRealPrice(price);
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
      if (price !== undefined) grid.updatePrice(cell, price);
      return grid.commit();
    },
  };

/**
 * Functions, because the stores don't exist until `beforeAll` has run, which is after this table
 * is made.
 */
const BILLS: Record<string, () => PickerEditorStore> = {
  sale: () => sale,
  order: () => sale,
  purchase: () => purchase,
};

const linesOf = (bill: PickerEditorStore) =>
  bill.detailItems.map(({ num, realPrice }) => [num, realPrice]);

for (const [name, open] of Object.entries(BILLS)) {
  /** Two pieces are on the bill, for which another price was agreed. */
  async function openWithTwo() {
    const bill = open();
    bill.reset();
    // Sale and order are one store, and this flag is what makes the difference.
    runInAction(() => {
      bill.isOrder = name === 'order';
    });
    const [colorID] = shirt.colorIDs.split(',').map(Number);
    const [sizeID] = shirt.sizeIDs.split(',').map(Number);
    const goods = GoodsItem.copy(shirt, { colorID, sizeID });
    await bill.addDetailItem(goods, 2);
    runInAction(() => {
      bill.detailItems[0].realPrice = AGREED;
    });
    return { bill, goods };
  }

  test.each(Object.entries(WAYS))(
    `${name}: one more piece that is %s costs what was agreed`,
    async (_way, add) => {
      const { bill, goods } = await openWithTwo();
      // No price is given, so the piece joins the line that is there: 2 + 1 = 3 pieces at 11.
      await add(bill, goods);
      expect(linesOf(bill)).toEqual([[3, AGREED]]);
    },
  );

  test.each(Object.entries(WAYS))(
    `${name}: one more piece that is %s isn’t free because the first ones were`,
    async (_way, add) => {
      const { bill, goods } = await openWithTwo();
      runInAction(() => {
        bill.detailItems[0].realPrice = 0;
      });
      await add(bill, goods);
      const usual = bill.realPriceOf(goods, bill.getPrice(goods));
      // With a usual price of 0 the expectation below couldn't tell the new piece from the free
      // ones.
      expect(usual).toBeGreaterThan(0);
      expect(linesOf(bill)).toEqual([
        [2, 0],
        [1, usual],
      ]);
    },
  );

  test.each(Object.entries(WAYS))(
    `${name}: whatever a colleague agreed on, one more piece that is %s has a price that the user may give`,
    async (_way, add) => {
      // Set on `sale` alone, which serves as sale and order. The purchase is untouched by it, so
      // there all four pieces stand in one line at the agreed price.
      const limit = vi.spyOn(sale, 'minDiscount', 'get').mockReturnValue(0.9);
      const ofAllSizes = shirt;
      // Runs even when an expectation fails, so the tests that follow get the full style and the
      // real limit back.
      onTestFinished(() => {
        shirt = ofAllSizes;
        limit.mockRestore();
      });
      const [colorIDs, sizeIDs] = [shirt.colorIDs, shirt.sizeIDs].map((ids) => ids.split(',')[0]);
      shirt = GoodsItem.copy(shirt, { colorIDs, sizeIDs });
      const { bill, goods } = await openWithTwo();
      await add(bill, goods);
      // The second piece must find the line that the first one began at the usual price, which
      // makes two lines of two and not three lines.
      await add(bill, goods);
      const usual = bill.realPriceOf(goods, bill.getPrice(goods));
      const apart = [
        [2, AGREED],
        [2, usual],
      ];
      expect(linesOf(bill)).toEqual(bill === sale ? apart : [[4, AGREED]]);
    },
  );

  test(`${name}: the page on which one more is entered says what it costs`, async () => {
    const { bill, goods } = await openWithTwo();
    const grid = new GroupGoodsSelectionStore(bill.newStyle(shirt), bill);
    await grid.load();
    grid.toggleColorItem(grid.colors.find(({ ID }) => ID === goods.colorID) as never);
    // The first is the size that is on the bill already, the second some other size of the style.
    const [size, other] = [true, false].map((isSame) =>
      grid.sizes.find(({ ID }) => (ID === goods.sizeID) === isSame),
    );
    await grid.addDetailItems(1, size);
    // Nothing is committed here: the page has to know the price while the piece is still being
    // entered.
    expect([grid.shownPrice, grid.differentPrices]).toEqual([AGREED, undefined]);
    await grid.addDetailItems(1, other);
    // In a sale the other size has its usual price, so the page shows a range that begins with the
    // agreed one.
    if (bill === sale) expect(grid.differentPrices).toMatch(`${AGREED}–`);
  });

  // The way left out takes no price.
  const priced = Object.entries(WAYS).filter(([way]) => way !== 'scanned, typed or proposed');

  test.each(priced)(
    `${name}: the price that somebody says for one more piece that is %s is that of all, if he means all`,
    async (_way, add) => {
      const { bill, goods } = await openWithTwo();
      // Prepared before the piece is added, because the question comes up while that is going on.
      const asked = answerWith('全部');
      await add(bill, goods, TYPED);
      expect(linesOf(bill)).toEqual([[3, TYPED]]);
      // One list of buttons in the result also proves that the question came just once. It counts
      // all three pieces for the first button and only the new one for the second.
      expect(asked.mock.calls.map(([, , buttons]) => buttons?.map(({ text }) => text))).toEqual([
        ['全部3件按¥7.00', '只这1件'],
      ]);
      if (bill !== sale) return;
      // No discount of the whole bill changes what somebody has said.
      const discounted = [0.5, 1].map((rate) => {
        sale.updateDiscount(rate);
        return bill.detailItems[0].realPrice;
      });
      expect(discounted).toEqual([TYPED, TYPED]);
    },
  );

  test.each(priced)(
    `${name}: otherwise the piece that is %s stands beside the others, and so does the next one at its price`,
    async (_way, add) => {
      const { bill, goods } = await openWithTwo();
      const asked = answerWith('只这');
      await add(bill, goods, TYPED);
      // By now a line at this price exists and the piece joins it without a question, so the one
      // question of the first piece remains the only one.
      await add(bill, goods, TYPED);
      expect(linesOf(bill)).toEqual([
        [2, AGREED],
        [2, TYPED],
      ]);
      expect(asked).toHaveBeenCalledOnce();
      // Without a price it goes to the agreed line, not to the one that was typed last.
      await add(bill, goods);
      expect(linesOf(bill)).toEqual([
        [3, AGREED],
        [2, TYPED],
      ]);
    },
  );

  test.each(priced)(
    `${name}: one that is %s for nothing makes no other free`,
    async (_way, add) => {
      const { bill, goods } = await openWithTwo();
      const asked = answerWith('只这');
      await add(bill, goods, 0);
      // On a sale or an order a piece for nothing becomes a gift, without a question and apart
      // from the lines. A purchase asks once and keeps it as a line at 0.
      const isGift = bill === sale;
      expect(linesOf(bill)).toEqual(
        isGift
          ? [[2, AGREED]]
          : [
              [2, AGREED],
              [1, 0],
            ],
      );
      expect([...bill.giftDetails.values()].map(({ num }) => num)).toEqual(isGift ? [1] : []);
      expect(asked).toHaveBeenCalledTimes(isGift ? 0 : 1);
      // Both outcomes leave the sum at 2 × 11 = 22.
      expect(bill.salesMoney).toBe(2 * AGREED);
    },
  );
}

test.each(['saved', 'suspended', 'left as a draft'])(
  'a faded piece stands beside the good ones when their sale is opened again that was %s',
  async (how) => {
    sale.reset();
    runInAction(() => {
      sale.isOrder = false;
    });
    const [colorID] = shirt.colorIDs.split(',').map(Number);
    const [sizeID] = shirt.sizeIDs.split(',').map(Number);
    const goods = GoodsItem.copy(shirt, { colorID, sizeID });
    await sale.addDetailItem(goods, 2);
    // Keeps the faded piece on a line of its own: two pieces at the usual price and one at 7.
    answerWith('只这');
    await WAYS['ticked in the list'](sale, goods, TYPED);
    const [[, usual]] = linesOf(sale);
    const apart = [
      [2, usual],
      [1, TYPED],
    ];
    // Total and draft are read while the sale is still in the editor, as each branch below resets
    // it before loading.
    const { totalMoney } = sale;
    const draft = sale.asAnother;
    // An id of 0 means that nothing was suspended, which sends the last case to `loadDraft`.
    const { val: id } = how === 'suspended' ? (await sale.suspend()).data : { val: 0 };
    if (how === 'saved') {
      const page = new BillPayingScreenStore({ store: sale, type: BillType.SALE }, () => true);
      await page.refresh();
      const saved = (await page.onPayingConfirm())?.data?.val;
      page.close();
      sale.reset();
      // Takes the bill as the server has it, so the two prices must have survived the saving
      // itself.
      const bill = ask('vx-rofa-getBillFull', { id: saved, isPend: 0 });
      const model = new BillModel(bill.main);
      model.applyDetail(bill);
      await sale.loadEditor(model, 'edit');
    } else {
      sale.reset();
      if (id) await sale.loadEditor(await PendingBillSvc.load(id), 'pending');
      else await sale.loadDraft(draft);
    }
    expect([linesOf(sale), sale.totalMoney]).toEqual([apart, totalMoney]);
    // A further piece without a price must join the good ones, 2 + 1 = 3, and leave the faded line
    // as it was.
    await sale.addDetailItem(goods);
    expect(linesOf(sale)).toEqual([[3, usual], apart[1]]);
  },
);

test.each(Object.entries(WAYS).filter(([way]) => way !== 'entered by colour and size'))(
  'another size that is %s costs what was agreed for the style, where paper has one price for all',
  async (_way, add) => {
    // With this on, the sizes of a style share one price, so the new size takes the 11 of the one
    // on the bill. The last line of the test turns it off again for the shared shop.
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

test.each(Object.entries(WAYS))(
  'another size that is %s for a purchase costs what was typed for the style',
  async (_way, add) => {
    purchase.reset();
    const [colorID] = shirt.colorIDs.split(',').map(Number);
    const [one, other] = shirt.sizeIDs
      .split(',')
      .map((sizeID) => GoodsItem.copy(shirt, { colorID, sizeID: Number(sizeID) }));
    await purchase.addDetailItem(one);
    const typed = BillDetailItem.copy(purchase.detailItems[0], {});
    typed.agreePrice(TYPED);
    purchase.updateDetailItem(typed);
    await add(purchase, other);
    // Two sizes stay two lines of one piece each; only the price of 7 passes from one to the
    // other, and for a purchase this needs no parameter.
    expect(linesOf(purchase)).toEqual([
      [1, TYPED],
      [1, TYPED],
    ]);
  },
);
