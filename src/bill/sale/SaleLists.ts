import type { BillSubType } from '../BillSubType';

/** The long-lived lists that a saved sale changes. */
export interface SaleLists {
  saleBillHistoryStore: {
    reloadBillWithBillSubType(subtype: BillSubType): unknown;
    showNewest(subtype: BillSubType): unknown;
    updateBill(id: number, subtype: BillSubType): unknown;
    pendingStore?: { loadPendingBill(): Promise<unknown> };
  };
}
