import type { TextKey } from '../../core/i18n';
import { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import { BillHistoryStore, type HistoryBillType } from './BillHistoryStore';

declare module '../../core/stores' {
  interface Stores {
    saleBillHistoryStore?: BillHistoryCoreStore;
    purchaseHistoryStore?: BillHistoryCoreStore;
  }
}

interface TitleItem {
  title: TextKey;
  key: BillSubType;
}

const titleItems: Record<HistoryBillType, TitleItem[]> = {
  [BillType.SALE]: [
    { title: 'saleTitle', key: BillSubType.SALE },
    { title: 'saleDetailsTitle', key: BillSubType.SALE_DETAILS },
  ],
  [BillType.PURCHASE]: [
    { title: 'purchaseTitle', key: BillSubType.PURCHASE },
    { title: 'purchaseDetailsTitle', key: BillSubType.PURCHASE_DETAILS },
  ],
};

/** The lists of saved sales, or of purchases, that stand on a screen now. */
export class BillHistoryCoreStore {
  /** The page of suspended bills while it is open. */
  pendingStore?: { loadPendingBill(): Promise<unknown> } = undefined;
  readonly storeMap = new Map<BillSubType, BillHistoryStore>();

  constructor(readonly billType: HistoryBillType) {}

  get titleItems() {
    return titleItems[this.billType];
  }

  getStore(billSubType: BillSubType): BillHistoryStore {
    const store = this.storeMap.get(billSubType) ?? new BillHistoryStore(this.billType);
    this.storeMap.set(billSubType, store);
    return store;
  }

  /** A list that can't be loaded says so itself. */
  async reloadBillWithBillSubType(billSubType: BillSubType) {
    await this.storeMap
      .get(billSubType)
      ?.reload()
      .catch(() => undefined);
  }

  async updateBill(id: number, billSubType: BillSubType) {
    await this.storeMap
      .get(billSubType)
      ?.updateBill(id)
      .catch(() => undefined);
  }

  endSession() {
    for (const store of this.storeMap.values()) store.reset();
    this.pendingStore = undefined;
  }
}
