import type { ListParams } from '../../components/list/ListBaseStore';
import { operation, type Rows } from '../../net/operation';
import type { BillFullRecord } from '../details/BillFullRecord';
import type { BillLineRow, BillRow, OrderRow } from './BillRow';

/** How a purchase begins that takes in what an order brings. */
interface OrderStorage {
  main: { relBillId: number; relBillNo: string };
  details: { id: number; relBillDetId: number }[];
}

const findPurchases = operation<Rows<BillRow>>('vx-trade-purBill-findBill');

/** Conditions beside the page: a request without them would list everything. */
export interface BillListParams {
  pageNo?: number;
  pageSize?: number;
  wrapper?: boolean;
  jsonParam: ListParams;
}

/** Lists the lines of bills: in which order, stands beside the conditions. */
function listingLines(method: string) {
  const list = operation<Rows<BillLineRow>>(method);
  return ({ jsonParam: { orderBy, ...conditions }, ...page }: BillListParams) =>
    list({ ...page, orderBy, jsonParam: conditions });
}

/** What was saved, as lists and details ask for it. */
export const BillQueryApi = {
  loadBill: operation<Rows<BillRow>>('vx-rofa-sales-bill-list'),
  /** Its pages count among the conditions. */
  loadOrderBill: ({ pageNo = 1, pageSize = 0, wrapper = true, jsonParam }: BillListParams) =>
    findPurchases({ wrapper, jsonParam: { pageNo, pageSize, ...jsonParam } }),
  loadMallOrders: operation<Rows<OrderRow>>('vx-rofa-sales-order-list'),
  loadPurOrderBills: operation<Rows<OrderRow>>('vx-rofa-loadPurOrderBills'),
  loadOrderDetail: operation<BillFullRecord>('vx-rofa-loadOrderDetail'),
  loadSharePurchaseBillInfo: operation<{ url: string; title: string }>(
    'vx-rofa-loadSharePurchaseBillInfo',
  ),
  loadOrderStorageInfo: operation<OrderStorage>('vx-rofa-loadOrderStorageInfo'),
  orderStorage: operation('vx-rofa-orderStorage'),
  loadBillSum: operation<Rows<AccountSum>>('vx-rofa-sales-bill-accountPaySum'),
  loadSaleDetailBill: listingLines('vx-rofa-loadSeleDetailBill'),
  loadPurchaseDetailBill: listingLines('vx-rofa-loadPurchaseDetailBill'),
};

export interface AccountSum {
  acctId: number;
  acctName?: string;
  shopName?: string;
  money: number;
}
