import { action, makeObservable, observable } from 'mobx';
import type { BillFullRecord } from '../../bill/details/BillFullRecord';
import { BillApiSvc } from '../../bill/editor/BillApiSvc';
import { Ticked } from '../../components/list/Ticked';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl } from '../../core/numbers/DateUtl';
import { round, times } from '../../core/numbers/DecimalMath';
import { seesCosts } from '../../core/rights/seesCosts';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';

interface SuggestedGoods {
  tenantSpuId: number;
  name?: string;
  code?: string;
  docId?: string;
  /** The words by which they were found. */
  matchedTokens?: string[];
}

/** A colour and size of which more should be ordered, or some sent back. */
export interface ReplenishRow extends SuggestedGoods {
  colorId: number;
  sizeId: number;
  replenishNum?: number;
  returnNum?: number;
  stockNum?: number;
  puringNum?: number;
  movingNum?: number;
  /** Absent for who may not see it; the server takes the goods' own then. */
  purPrice?: number;
  suppId?: number;
  /** In place of the supplier, for who may not know him. */
  hasSupplier?: boolean;
  vxCaption?: { colorId?: string; sizeId?: string; suppId?: string };
}

/** As the server lists them: a style with those of its colours and sizes. */
export interface SuggestedStyle extends SuggestedGoods {
  skus?: ReplenishRow[];
}

/** The colours and sizes of the server's styles. */
export const replenishRows = (styles: readonly SuggestedStyle[]): ReplenishRow[] =>
  styles.flatMap(({ skus = [], ...style }) => skus.map((sku) => ({ ...style, ...sku })));

export const suggestedNum = ({ replenishNum, returnNum }: ReplenishRow) =>
  replenishNum ?? returnNum ?? 0;

export const keyOfSku = ({ tenantSpuId, colorId, sizeId }: ReplenishRow) =>
  [tenantSpuId, colorId, sizeId].join('_');

/** The bills that come of suggestions: one for each supplier. */
export type SuggestedBill = 'purchase' | 'purchaseOrder' | 'return';

interface Way {
  /** Under which the device remembers a save. */
  what: string;
  text: TextKey;
  send: typeof BillApiSvc.savePurchaseBillBatch;
}

const { savePurchaseBillBatch, savePurchaseOrderBillBatch } = BillApiSvc;

const WAYS: Record<SuggestedBill, Way> = {
  purchase: { what: 'replenishment bought', text: 'purchaseTitle', send: savePurchaseBillBatch },
  purchaseOrder: {
    what: 'replenishment ordered',
    text: 'purchaseOrderTitle',
    send: savePurchaseOrderBillBatch,
  },
  return: {
    what: 'resting goods returned',
    text: 'purchaseReturnTitle',
    send: savePurchaseBillBatch,
  },
};

function tellLists() {
  EventBus.emit(EventTypes.SYNC_PURCHASE);
  EventBus.emit(EventTypes.SYNC_PURCHASE_ORDER);
  EventBus.emit(EventTypes.REFRESH_GOODS_INV);
}

interface SuggestedLine extends Pick<ReplenishRow, 'tenantSpuId' | 'colorId' | 'sizeId'> {
  num: number;
  price?: number;
  realPrice?: number;
  money?: number;
  /** A supplier who isn't that of the goods. */
  compId?: number;
}

/** Which suggestions become bills, and in which numbers. */
export class SuggestedPurchase {
  searchToken = '';
  /** Rows without a supplier can't be ordered: nobody would get the bill. */
  readonly ticked = new Ticked<ReplenishRow>(
    keyOfSku,
    (row) => this.hasSupplier(row) && this.numOf(row) > 0,
  );
  protected readonly typed = observable.map<string, number>();
  private readonly saveKeys = new Map<SuggestedBill, SaveKey>();

  constructor(readonly bills: readonly SuggestedBill[]) {
    makeObservable(this, {
      searchToken: observable,
      updateSearchToken: action,
      updatePurchaseAmount: action,
      toggle: action,
      finish: action,
      takeUncosted: action,
    });
    for (const bill of bills) this.saveKeys.set(bill, new SaveKey(WAYS[bill].what, tellLists));
  }

  /** What is ordered, whatever is searched for. */
  get selectedDataSource(): ReplenishRow[] {
    return this.ticked.rows;
  }

  updateSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  hasSupplier({ suppId, hasSupplier }: ReplenishRow): boolean {
    return hasSupplier ?? Number(suppId) > 0;
  }

  /** Rows ask it: an entry draws only its own row again. */
  numOf(row: ReplenishRow): number {
    return this.typed.get(keyOfSku(row)) ?? suggestedNum(row);
  }

  /** Who writes a number wants to order it, and who writes 0 doesn't. */
  updatePurchaseAmount(row: ReplenishRow, num: number) {
    const { ticked } = this;
    if (num <= 0 && ticked.has(row)) ticked.toggle(row);
    this.typed.set(keyOfSku(row), num);
    ticked.type(row, num);
  }

  /** A row that was set to 0 is ticked with what was suggested. */
  toggle(row: ReplenishRow) {
    if (this.numOf(row) > 0) this.ticked.toggle(row);
    else this.updatePurchaseAmount(row, suggestedNum(row));
  }

  /** The ticked goods of a supplier who still has to be paid for some of them nobody knows what: they leave the choice. */
  takeUncosted(): BillFullRecord | undefined {
    if (!seesCosts()) return;
    const chosen = this.selectedDataSource.map((row) => {
      const line = this.lineOf(row);
      return { row, line, compId: line.compId ?? row.suppId };
    });
    const uncosted = chosen.find(({ line }) => !line.price);
    if (!uncosted) return;
    const { compId, row } = uncosted;
    const own = chosen.filter((one) => one.compId === compId);
    for (const one of own) {
      this.typed.delete(keyOfSku(one.row));
      this.ticked.toggle(one.row);
    }
    const main = { compId, compName: row.vxCaption?.suppId };
    return { main, details: own.map(({ line }) => line) } as unknown as BillFullRecord;
  }

  /** What became bills is neither ticked nor numbered any more. */
  finish() {
    for (const row of this.selectedDataSource) this.typed.delete(keyOfSku(row));
    this.ticked.clear();
  }

  protected lineOf(row: ReplenishRow): SuggestedLine {
    const { tenantSpuId, colorId, sizeId, purPrice } = row;
    const num = this.numOf(row) * (this.bills.includes('return') ? -1 : 1);
    const sku = { tenantSpuId, colorId, sizeId, num };
    if (purPrice === undefined) return sku;
    const money = round(times(purPrice, num), stores.commonStore.priceScale);
    return { ...sku, price: purPrice, realPrice: purPrice, money };
  }

  formData() {
    const { commonStore, userStore } = stores;
    const main = {
      shopId: commonStore.shopId,
      ownerId: userStore.user?.userId,
      proDate: DateUtl.currentDate(),
    };
    const details = this.selectedDataSource.map((row) => this.lineOf(row));
    return { jsonParam: { main, details } };
  }

  /** Who lost the answer last time hears what became of it. */
  async checkFormer() {
    for (const saveKey of this.saveKeys.values()) await saveKey.checkFormer();
  }

  /** What the user hears of once it is made: who restocks by tags, of purchases either way. */
  titleOf(bill: SuggestedBill): TextKey {
    return bill === 'purchaseOrder' ? 'purchaseTitle' : WAYS[bill].text;
  }

  async save(bill: SuggestedBill) {
    const { jsonParam, ...flags } = this.formData();
    const { main, details } = jsonParam;
    const { text, send } = WAYS[bill];
    await this.saveKeys
      .get(bill)
      ?.save((hashKey) => send({ ...flags, jsonParam: { main: { ...main, hashKey }, details } }), {
        text: t(text),
      });
  }

  savePurchaseBill() {
    return this.save('purchase');
  }

  savePurchaseOrder() {
    return this.save('purchaseOrder');
  }

  saveReturnBill() {
    return this.save('return');
  }
}
