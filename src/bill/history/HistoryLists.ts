import { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import { BillHistoryStore } from './BillHistoryStore';
import { PaymentRecordStore } from './finance/PaymentRecordStore';
import { ReceiptRecordStore } from './finance/ReceiptRecordStore';
import { RechargeRecordStore } from './finance/RechargeRecordStore';
import type { HistoryListStore } from './HistoryListStore';
import type { HistoryOpening } from './HistoryOpening';
import { PurchaseDetailsHistoryStore } from './lines/PurchaseDetailsHistoryStore';
import { SaleDetailHistoryStore } from './lines/SaleDetailHistoryStore';
import { OrderRecordStore } from './orderRecords/OrderRecordStore';
import { PurchaseOrderRecordStore } from './orderRecords/PurchaseOrderRecordStore';

// biome-ignore lint/suspicious/noExplicitAny: each kind has rows of its own
type AnyList = HistoryListStore<any>;

const makers: Partial<Record<BillSubType, () => AnyList>> = {
  [BillSubType.SALE]: () => new BillHistoryStore(BillType.SALE),
  [BillSubType.SALE_RETURN]: () => new BillHistoryStore(BillType.SALE, BillSubType.SALE_RETURN),
  [BillSubType.LINK]: () => new BillHistoryStore(BillType.SALE, BillSubType.LINK),
  [BillSubType.SALE_ORDER]: () => new OrderRecordStore(),
  [BillSubType.SALE_DETAILS]: () => new SaleDetailHistoryStore(),
  [BillSubType.RECHARGE_BILL]: () => new RechargeRecordStore(),
  [BillSubType.RECEIPT_BILL]: () => new ReceiptRecordStore(),
  [BillSubType.PURCHASE]: () => new BillHistoryStore(BillType.PURCHASE),
  [BillSubType.PURCHASE_ORDER]: () => new PurchaseOrderRecordStore(),
  [BillSubType.PAYMENT_BILL]: () => new PaymentRecordStore(),
  [BillSubType.PURCHASE_DETAILS]: () => new PurchaseDetailsHistoryStore(),
};

/** The lists of one screen: each stands as it was left until the screen closes. */
export class HistoryLists {
  private readonly made = new Map<BillSubType, AnyList>();

  constructor(private readonly opening: HistoryOpening) {}

  getStore(kind: BillSubType): AnyList {
    const known = this.made.get(kind);
    if (known) return known;
    const store = makers[kind]?.();
    if (!store) throw new Error(`No list of ${kind}`);
    // Failed payments, say, were asked of the list that opened; others may not even know the condition.
    const { filter: _filter, ...others } = this.opening;
    store.openWith(this.made.size ? others : this.opening);
    this.made.set(kind, store);
    return store;
  }

  /** Whoever goes from one list to another means the days and the shop that he saw there. */
  turn(from: BillSubType, to: BillSubType) {
    const list = this.getStore(to);
    list.takeDaysOf(this.getStore(from));
    list.takeShopOf(this.getStore(from));
    return to;
  }

  /** Nothing for a list that nobody has looked at yet. */
  find(kind: BillSubType) {
    return this.made.get(kind);
  }
}
