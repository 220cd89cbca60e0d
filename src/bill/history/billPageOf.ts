import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { readingRights } from '../../core/rights/readingRights';
import { stores } from '../../core/stores';
import { timesCardApi } from '../../customer/timesCards/timesCardApi';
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

interface Found {
  id: number;
  /** The shop whose record it is. */
  shopId?: number;
  billNo?: string;
  /** Who gets goods from another shop has the sender's number on his paper. */
  outBillNo?: string;
}

/** Bills with a paper that says their number. */
interface Kind {
  rights: readonly string[];
  /** The first bill that a search for the number finds. */
  search: (billNo: string) => Promise<Found | undefined>;
  page: (id: number) => Page;
}

const { transferIn, transferOut } = Features;

/** Looks where the list of its kind does. */
// biome-ignore lint/suspicious/noExplicitAny: each kind has rows of its own
function inList(open: () => HistoryListStore<any>): Kind['search'] {
  return async (searchToken) => {
    const list = open();
    list.onSearchChange({ searchToken });
    const first = { wrapper: true, pageNo: 1, pageSize: 1 };
    const { data } = await list.executeRequest({ ...first, jsonParam: list.requestParams() });
    return data?.rows?.[0] as Found | undefined;
  };
}

const payment = (billType: string) => (billId: number) => ({
  name: 'PayRecordsDetailV3Screen',
  params: { billType, billId },
});

const transfers = (type: TransfersTypes, right: string): Kind[] => [
  {
    rights: [right],
    search: inList(() => new TransfersHistoryStore(type)),
    page: (id) => ({ name: 'TransfersDetailsScreen', params: { id, type } }),
  },
  {
    rights: [transferIn.chainTransferTab],
    search: inList(() => new ChainTransfersHistoryStore(type)),
    page: (id) => ({ name: 'ChainTransfersDetailsScreen', params: { id, type } }),
  },
];

const KINDS: Kind[] = [
  {
    rights: readingRights.sale,
    search: inList(() => new BillHistoryStore(BillType.SALE)),
    page: (billId) => ({ name: 'SaleBillDetailsV2Screen', params: { billId } }),
  },
  {
    rights: readingRights.purchase,
    search: inList(() => new BillHistoryStore(BillType.PURCHASE)),
    page: (billId) => ({ name: 'PurchaseDetailsScreen', params: { billId } }),
  },
  {
    rights: readingRights.order,
    search: inList(() => new OrderRecordStore()),
    page: (key) => ({ name: 'OrderDetailsScreen', params: { key } }),
  },
  {
    rights: readingRights.purchaseOrder,
    search: inList(() => new PurchaseOrderRecordStore()),
    page: (key) => ({ name: 'PurchaseOrderDetailsScreen', params: { key } }),
  },
  ...transfers(TransfersTypes.OUT, transferOut.query),
  ...transfers(TransfersTypes.IN, transferIn.query),
  {
    rights: readingRights.sale,
    search: inList(() => new ReceiptRecordStore()),
    page: payment('COLLECTMONEY'),
  },
  {
    rights: readingRights.recharge,
    search: inList(() => new RechargeRecordStore()),
    page: payment('RECHARGE'),
  },
  {
    rights: readingRights.supplierPayment,
    search: inList(() => new PaymentRecordStore()),
    page: payment('PAYMONEY'),
  },
  {
    rights: [Features.timesCard.timesCard],
    async search(searchToken) {
      const { data } = await timesCardApi.holders({
        jsonParam: { pageNo: 1, pageSize: 1, searchToken },
      });
      return data.rows?.[0];
    },
    page: (billId) => ({ name: 'TimesCardOpenDetailScreen', params: { billId } }),
  },
];

async function find({ search, page }: Kind, number: string) {
  const bill = await search(number);
  const isMeant = bill && (bill.outBillNo ?? bill.billNo) === number;
  return isMeant && { page: page(bill.id), isHere: bill.shopId === stores.commonStore.shopId };
}

/** Where the bill is shown whose number a scanned receipt says; nothing for any other code. */
export async function billPageOf(code: string): Promise<Page | undefined> {
  const number = code.trim().toUpperCase();
  // Before somebody has logged in there are no bills.
  if (!isBillNo(number) || !stores.commonStore?.shopId) return undefined;
  const open = KINDS.filter(({ rights }) => rights.some(PermissionSvc.hasPermission));
  const answers = await Promise.allSettled(open.map((kind) => find(kind, number)));
  const found = answers.flatMap((answer) => (answer.status === 'fulfilled' && answer.value) || []);
  // Of a transfer both shops have a record, and some people see either.
  const bill = found.find(({ isHere }) => isHere) ?? found[0];
  if (bill) return bill.page;
  for (const answer of answers) {
    // It may be in a list that couldn't be read.
    if (answer.status === 'rejected' && !isRefusal(answer.reason)) throw answer.reason;
  }
  return undefined;
}
