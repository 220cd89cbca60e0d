import { action, computed, makeObservable, observable } from 'mobx';
import { BillApiSvc } from '../../bill/editor/BillApiSvc';
import { Ticked } from '../../components/list/Ticked';
import { DateUtl } from '../../core/DateUtl';
import { round, times } from '../../core/DecimalMath';
import { EventBus } from '../../core/EventBus';
import { EventTypes } from '../../core/EventTypes';
import { t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { SaveKey } from '../../core/SaveKey';
import { stores } from '../../core/stores';

/** A colour and size of which more should be ordered. */
export interface ReplenishRow {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  name?: string;
  code?: string;
  docId?: string;
  replenishNum: number;
  stockNum?: number;
  puringNum?: number;
  movingNum?: number;
  /** Absent for who may not see it; the server takes the goods' own then. */
  purPrice?: number;
  suppId?: number;
  /** In place of the supplier, for who may not know him. */
  hasSupplier?: boolean;
  vxCaption?: Record<string, string>;
}

/** The colours and sizes of the server's styles. */
export const replenishRows = (styles: readonly Json[]): ReplenishRow[] =>
  styles.flatMap(({ skus = [], ...style }) =>
    (skus as Json[]).map((sku) => ({ ...style, ...sku }) as ReplenishRow),
  );

export const hasSupplier = ({ suppId, hasSupplier: isKnown }: ReplenishRow) =>
  isKnown ?? Number(suppId) > 0;

const keyOf = ({ tenantSpuId, colorId, sizeId }: ReplenishRow) =>
  [tenantSpuId, colorId, sizeId].join('_');

type Way = 'purchase' | 'purchaseOrder';

function tellLists() {
  EventBus.emit(EventTypes.SYNC_PURCHASE);
  EventBus.emit(EventTypes.SYNC_PURCHASE_ORDER);
  EventBus.emit(EventTypes.REFRESH_GOODS_INV);
}

/** Turns suggestions into purchases: what is ticked, in the numbers that the user wants. */
export class SmartTagPurchaseStore {
  readonly dataSource: readonly ReplenishRow[];
  searchToken = '';
  /** Rows without a supplier can't be ordered: nobody would get the bill. */
  readonly ticked = new Ticked<ReplenishRow>(
    keyOf,
    (row) => hasSupplier(row) && this.numOf(row) > 0,
  );
  private readonly typed = observable.map<string, number>();
  private readonly saveKeys: Record<Way, SaveKey> = {
    purchase: new SaveKey('replenishment bought', tellLists),
    purchaseOrder: new SaveKey('replenishment ordered', tellLists),
  };

  constructor(rows: readonly ReplenishRow[]) {
    this.dataSource = rows.map((row) => ({ ...row }));
    makeObservable(this, {
      searchToken: observable,
      filterDataSource: computed,
      updateSearchToken: action,
      updatePurchaseAmount: action,
      toggle: action,
    });
  }

  get filterDataSource(): readonly ReplenishRow[] {
    const word = this.searchToken.toLowerCase();
    if (!word) return this.dataSource;
    return this.dataSource.filter(({ name = '', code }) =>
      `${name}\n${code}`.toLowerCase().includes(word),
    );
  }

  /** What is ordered, whatever is searched for. */
  get selectedDataSource(): ReplenishRow[] {
    return this.dataSource.filter((row) => this.ticked.has(row));
  }

  updateSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  /** Rows ask it: an entry draws only its own row again. */
  numOf(row: ReplenishRow): number {
    return this.typed.get(keyOf(row)) ?? row.replenishNum;
  }

  /** Who writes a number wants to order it, and who writes 0 doesn't. */
  updatePurchaseAmount(row: ReplenishRow, num: number) {
    const { ticked } = this;
    if (num <= 0 && ticked.has(row)) ticked.toggle(row);
    this.typed.set(keyOf(row), num);
    if (num > 0 && !ticked.has(row)) ticked.toggle(row);
  }

  /** A row that was set to 0 is ticked with what was suggested. */
  toggle(row: ReplenishRow) {
    if (this.numOf(row) > 0) this.ticked.toggle(row);
    else this.updatePurchaseAmount(row, row.replenishNum);
  }

  formData() {
    const { commonStore, userStore } = stores;
    const main = {
      shopId: commonStore.shopId,
      ownerId: userStore.user?.userId,
      proDate: DateUtl.currentDate(),
    };
    const details = this.selectedDataSource.map((row) => {
      const { tenantSpuId, colorId, sizeId, purPrice } = row;
      const num = this.numOf(row);
      const sku = { tenantSpuId, colorId, sizeId, num };
      if (purPrice === undefined) return sku;
      const money = round(times(purPrice, num), commonStore.priceScale);
      return { ...sku, price: purPrice, realPrice: purPrice, money };
    });
    return { jsonParam: { main, details } };
  }

  /** Who lost the answer last time hears what became of it. */
  async checkFormer() {
    for (const saveKey of Object.values(this.saveKeys)) await saveKey.checkFormer();
  }

  private save(way: Way, send: typeof BillApiSvc.savePurchaseBillBatch) {
    const { main, details } = this.formData().jsonParam;
    return this.saveKeys[way].save(
      (hashKey) => send({ jsonParam: { main: { ...main, hashKey }, details } }),
      { text: t(way === 'purchase' ? 'purchaseTitle' : 'purchaseOrderTitle') },
    );
  }

  savePurchaseBill() {
    return this.save('purchase', BillApiSvc.savePurchaseBillBatch);
  }

  savePurchaseOrder() {
    return this.save('purchaseOrder', BillApiSvc.savePurchaseOrderBillBatch);
  }
}
