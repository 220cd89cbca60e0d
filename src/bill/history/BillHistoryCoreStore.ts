import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import type { TextKey } from '../../core/texts/i18n';
import { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import type { HistoryBillType } from './BillHistoryStore';
import type { HistoryLists } from './HistoryLists';

declare module '../../core/stores' {
  interface Stores {
    saleBillHistoryStore?: BillHistoryCoreStore;
    purchaseHistoryStore?: BillHistoryCoreStore;
  }
}

interface TitleItem {
  title: TextKey;
  key: BillSubType;
  right?: string;
}

const { customer, provider } = Features;

const titleItems: Record<HistoryBillType, TitleItem[]> = {
  [BillType.SALE]: [
    { title: 'saleListTitle', key: BillSubType.SALE },
    { title: 'saleOrderTitle', key: BillSubType.SALE_ORDER },
    { title: 'saleDetailsTitle', key: BillSubType.SALE_DETAILS },
    { title: 'rechargeBill', key: BillSubType.RECHARGE_BILL, right: customer.chargeCheck },
    { title: 'collectMoneyBill', key: BillSubType.RECEIPT_BILL, right: customer.receiveMoney },
    { title: 'saleReturnTitle', key: BillSubType.SALE_RETURN },
    { title: 'linkSaleTitle', key: BillSubType.LINK },
  ],
  [BillType.PURCHASE]: [
    { title: 'purchaseTitle', key: BillSubType.PURCHASE },
    { title: 'purchaseOrderTitle', key: BillSubType.PURCHASE_ORDER },
    { title: 'purchaseDetailsTitle', key: BillSubType.PURCHASE_DETAILS },
    { title: 'payMoneyBill', key: BillSubType.PAYMENT_BILL, right: provider.payingMoney },
  ],
};

/** Sales that have a list of their own. */
const PARTS = [BillSubType.SALE_RETURN, BillSubType.LINK];

/** The lists of saved sales, or of purchases, that stand on screens now. */
export class BillHistoryCoreStore {
  /** The page of suspended bills while it is open. */
  pendingStore?: { loadPendingBill(): Promise<unknown> } = undefined;
  private readonly screens = new Set<HistoryLists>();

  constructor(readonly billType: HistoryBillType) {}

  get titleItems() {
    return titleItems[this.billType].filter(
      ({ right }) => !right || stores.commonStore.hasPermission(right),
    );
  }

  /** Keeps the lists of a screen up to date until the function given back is called. */
  follow(lists: HistoryLists) {
    this.screens.add(lists);
    return () => {
      this.screens.delete(lists);
    };
  }

  /** The lists of a kind, also those that show a part of its bills. */
  private listsOf(billSubType: BillSubType) {
    const kinds = billSubType === BillSubType.SALE ? [billSubType, ...PARTS] : [billSubType];
    return [...this.screens].flatMap((lists) => kinds.flatMap((kind) => lists.find(kind) ?? []));
  }

  /** A list that can't be loaded says so itself. */
  async reloadBillWithBillSubType(billSubType: BillSubType) {
    for (const list of this.listsOf(billSubType)) await list.reloadShown().catch(() => undefined);
  }

  async showNewest(billSubType: BillSubType) {
    for (const list of this.listsOf(billSubType)) await list.showNewest().catch(() => undefined);
  }

  async updateBill(id: number, billSubType: BillSubType) {
    for (const list of this.listsOf(billSubType)) await list.updateBill(id).catch(() => undefined);
  }

  endSession() {
    this.screens.clear();
    this.pendingStore = undefined;
  }
}
