import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { readingRights } from '../../core/rights/readingRights';
import { stores } from '../../core/stores';
import { isRefusal } from '../../net/isRefusal';
import { BillType } from '../BillType';
import { BillHistoryStore } from './BillHistoryStore';
import { PaymentRecordStore } from './finance/PaymentRecordStore';
import { ReceiptRecordStore } from './finance/ReceiptRecordStore';
import { RechargeRecordStore } from './finance/RechargeRecordStore';
import type { HistoryListStore } from './HistoryListStore';
import { isBillNo } from './isBillNo';
import { OrderRecordStore } from './orderRecords/OrderRecordStore';
import { PurchaseOrderRecordStore } from './orderRecords/PurchaseOrderRecordStore';
import { ChainTransfersHistoryStore } from './transfers/ChainTransfersHistoryStore';
import { TransfersHistoryStore } from './transfers/TransfersHistoryStore';
import { TransfersTypes } from './transfers/TransfersTypes';

interface Page {
  name: string;
  params: object;
}

/** Bills with a paper that says their number. */
interface Kind {
  rights: readonly string[];
  // biome-ignore lint/suspicious/noExplicitAny: each kind has rows of its own
  list: () => HistoryListStore<any>;
  page: (id: number) => Page;
}

const { transferIn, transferOut } = Features;

const payment = (billType: string) => (billId: number) => ({
  name: 'PayRecordsDetailV3Screen',
  params: { billType, billId },
});

const transfers = (type: TransfersTypes, right: string): Kind[] => [
  {
    rights: [right],
    list: () => new TransfersHistoryStore(type),
    page: (id) => ({ name: 'TransfersDetailsScreen', params: { id, type } }),
  },
  {
    rights: [transferIn.chainTransferTab],
    list: () => new ChainTransfersHistoryStore(type),
    page: (id) => ({ name: 'ChainTransfersDetailsScreen', params: { id, type } }),
  },
];

const KINDS: Kind[] = [
  {
    rights: readingRights.sale,
    list: () => new BillHistoryStore(BillType.SALE),
    page: (billId) => ({ name: 'SaleBillDetailsV2Screen', params: { billId } }),
  },
  {
    rights: readingRights.purchase,
    list: () => new BillHistoryStore(BillType.PURCHASE),
    page: (billId) => ({ name: 'PurchaseDetailsScreen', params: { billId } }),
  },
  {
    rights: readingRights.order,
    list: () => new OrderRecordStore(),
    page: (key) => ({ name: 'OrderDetailsScreen', params: { key } }),
  },
  {
    rights: readingRights.purchaseOrder,
    list: () => new PurchaseOrderRecordStore(),
    page: (key) => ({ name: 'PurchaseOrderDetailsScreen', params: { key } }),
  },
  ...transfers(TransfersTypes.OUT, transferOut.query),
  ...transfers(TransfersTypes.IN, transferIn.query),
  {
    rights: readingRights.sale,
    list: () => new ReceiptRecordStore(),
    page: payment('COLLECTMONEY'),
  },
  {
    rights: readingRights.recharge,
    list: () => new RechargeRecordStore(),
    page: payment('RECHARGE'),
  },
  {
    rights: readingRights.supplierPayment,
    list: () => new PaymentRecordStore(),
    page: payment('PAYMONEY'),
  },
];

async function find({ list: open, page }: Kind, searchToken: string) {
  const list = open();
  list.onSearchChange({ searchToken });
  const first = { wrapper: true, pageNo: 1, pageSize: 1 };
  const { data } = await list.executeRequest({ ...first, jsonParam: list.requestParams() });
  const [bill] = data?.rows ?? [];
  // Who gets goods from another shop has the sender's number on his paper.
  const billNo = bill?.outBillNo ?? bill?.billNo;
  return billNo === list.searchBillNo ? page(bill.id) : undefined;
}

/** Where the bill is shown whose number a scanned receipt says; nothing for any other code. */
export async function billPageOf(code: string): Promise<Page | undefined> {
  const searchToken = code.trim();
  // Before somebody has logged in there are no bills.
  if (!isBillNo(searchToken) || !stores.commonStore?.shopId) return undefined;
  const open = KINDS.filter(({ rights }) => rights.some(PermissionSvc.hasPermission));
  const answers = await Promise.allSettled(open.map((kind) => find(kind, searchToken)));
  for (const answer of answers) {
    if (answer.status === 'fulfilled' && answer.value) return answer.value;
  }
  for (const answer of answers) {
    // It may be in a list that couldn't be read.
    if (answer.status === 'rejected' && !isRefusal(answer.reason)) throw answer.reason;
  }
  return undefined;
}
