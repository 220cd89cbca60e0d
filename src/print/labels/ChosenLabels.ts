import { makeAutoObservable, observable, runInAction } from 'mobx';
import { priceOfType, salePriceType } from '../../bill/editor/salePriceType';
import { loadInBackground } from '../../core/loading/loadAgain';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { GoodsItem } from '../../db/GoodsItem';
import { confirmUnpriced } from '../../goods/prices/confirmUnpriced';
import { BillPrintSvc } from '../BillPrintSvc';
import type { PrintItem } from '../PrintJob';
import { PrintManager } from '../PrintManager';
import { LabelStock } from './LabelStock';
import { printGoodsCodeTags } from './printGoodsCodeTags';
import { tagSettings } from './tagSettings';

interface ChosenLabel {
  num: number;
  row: GoodsItem;
}

/** What one colour and size gets at most in one go. */
export const MOST_LABELS = 9999;

const toPrintItem = ({ num, row }: ChosenLabel): PrintItem => ({
  num,
  goodsItem: {
    tenantSpuId: row.tenantSpuId,
    colorID: row.colorID ?? 0,
    sizeID: row.sizeID,
  },
});

/** The till asks nothing for them yet. */
const lacksPrice = (goods: GoodsItem) =>
  !priceOfType(goods, salePriceType(goods, stores.commonStore.sellingPriceType));

const WITHOUT_PRICE = { message: 'labelsWithoutPrice', back: 'cancel', goOn: 'continue' } as const;

/** How many labels each colour and size gets, in the order in which they were chosen. */
export class ChosenLabels {
  readonly printNumMap = observable.map<string, ChosenLabel>({}, { deep: false });
  readonly stock = new LabelStock();
  isPrinting = false;

  constructor() {
    makeAutoObservable(this, { printNumMap: false, stock: false });
  }

  /** Goods without a barcode get no label, so that choosing all passes over them. */
  get needCode() {
    return PrintManager.shared().tagPrintNeedBarCode;
  }

  /** As many as there are pieces, or as the label template says. */
  private startingNumber(row: GoodsItem) {
    if (PrintManager.shared().tagPrintByStockNum) return Math.ceil(this.stock.of(row) ?? 1);
    return Number(tagSettings().setting.get('printCount')) || 1;
  }

  get totalPrintCount() {
    return [...this.printNumMap.values()].reduce((sum, { num }) => sum + num, 0);
  }

  get selectedDatasource(): GoodsItem[] {
    return [...this.printNumMap.values()].map(({ row }) => row);
  }

  numberOf({ key }: GoodsItem) {
    return this.printNumMap.get(key)?.num;
  }

  setNumber(row: GoodsItem, num: number) {
    this.printNumMap.set(row.key, {
      row,
      num: Math.min(Math.max(Math.trunc(num), 1), MOST_LABELS),
    });
  }

  /** By what the row has now. One that was let go while its number was typed stays so. */
  changeNumber(row: GoodsItem, change: (num: number) => number) {
    const num = this.numberOf(row);
    if (num !== undefined) this.setNumber(row, change(num));
  }

  togglePrintItem(row: GoodsItem) {
    if (!this.printNumMap.delete(row.key)) this.setNumber(row, this.startingNumber(row));
  }

  private selectable(rows: GoodsItem[]) {
    return rows.filter(({ barcode }) => barcode || !this.needCode);
  }

  hasAll(rows: GoodsItem[]) {
    const selectable = this.selectable(rows);
    return selectable.length > 0 && selectable.every(({ key }) => this.printNumMap.has(key));
  }

  /** What was chosen elsewhere, and the numbers that rows have, stay as they are. */
  toggleAll(rows: GoodsItem[]) {
    if (this.hasAll(rows)) for (const { key } of rows) this.printNumMap.delete(key);
    else {
      for (const row of this.selectable(rows)) {
        if (!this.printNumMap.has(row.key)) this.setNumber(row, this.startingNumber(row));
      }
    }
  }

  /** Prints once, however often it is asked meanwhile. Gives whether there are labels now. */
  async print(): Promise<boolean> {
    if (this.isPrinting) return false;
    this.isPrinting = true;
    try {
      return await this.printAll();
    } finally {
      runInAction(() => {
        this.isPrinting = false;
      });
    }
  }

  private async printAll() {
    const manager = PrintManager.shared();
    const { commonStore } = stores;
    const labels = [...this.printNumMap.values()].filter(
      ({ row }) => row.barcode || !this.needCode,
    );
    if (!labels.length) throw new Error(t('noGoodsWithBarcode'));
    const unpriced = labels.flatMap(({ row }) => (lacksPrice(row) ? row.code : []));
    if (!(await confirmUnpriced([...new Set(unpriced)], WITHOUT_PRICE))) return false;
    const printItems = labels.map(toPrintItem);
    if (!manager.isPrintV3 && commonStore.showPzcode) {
      // Somebody may have chosen another template since, on another device.
      await loadInBackground(() => commonStore.fetchGoodsCodeSetting());
      if (commonStore.usingPzcode) return printGoodsCodeTags(printItems);
    }
    return BillPrintSvc.printTag({ printType: 'tag', extParams: { printItems } });
  }
}
