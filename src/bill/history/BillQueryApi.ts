import type { Json } from '../../core/Json';
import { operation, type Rows } from '../../net/operation';
import type { BillFullRecord } from '../details/BillFullRecord';

/** What was saved, as lists and details ask for it. */
export const BillQueryApi = {
  loadBill: operation<Rows<Json>>('vx-rofa-sales-bill-list'),
  loadOrderBill: operation<Rows<Json>>('vx-trade-purBill-findBill'),
  loadMallOrders: operation<Rows<Json>>('vx-rofa-sales-order-list'),
  loadPurOrderBills: operation<Rows<Json>>('vx-rofa-loadPurOrderBills'),
  loadOrderDetail: operation<BillFullRecord>('vx-rofa-loadOrderDetail'),
  loadSharePurchaseBillInfo: operation<{ url: string; title: string }>(
    'vx-rofa-loadSharePurchaseBillInfo',
  ),
  loadOrderStorageInfo: operation<{ main: Json; details: Json[] }>('vx-rofa-loadOrderStorageInfo'),
  orderStorage: operation('vx-rofa-orderStorage'),
  loadBillSum: operation<Rows<AccountSum>>('vx-rofa-sales-bill-accountPaySum'),
  loadSeleDetailBill: operation<Rows<Json>>('vx-rofa-loadSeleDetailBill'),
  loadPurchaseDetailBill: operation<Rows<Json>>('vx-rofa-loadPurchaseDetailBill'),
};

export interface AccountSum {
  acctId: number;
  acctName?: string;
  shopName?: string;
  money: number;
}
