import { EventTypes } from '../core/events/EventTypes';
import type { Stores } from '../core/stores';
import type { TextKey } from '../core/texts/i18n';
import { BillSubType } from './BillSubType';
import { BillType } from './BillType';

export interface BillKind {
  /** What a piece on the bill does to the shop's stock. */
  stock: -1 | 0 | 1;
  /** Who is on the other side, if anybody. */
  party?: 'customer' | 'provider';
  /** The customer pays for it, also online, with points and with what the shop keeps for him. */
  isSold?: boolean;
  /** Nobody may stay owing on it, or be owed, unless the shop allows that. */
  isPaidInFull?: boolean;
  /** What tells other pages that one was paid. */
  paidEvent?: keyof typeof EventTypes;
  /** A line of 0 pieces says something: that there are none. On a sale it says nothing. */
  keepsEmptyLines?: boolean;
  /** Nobody pays for it, so that its goods need no prices. */
  withoutPrices?: boolean;
  /** What the picker calls the goods that the bill takes. */
  takenLabel?: TextKey;
  /** How the success page calls what is left to pay. */
  debtTitle?: TextKey;
  /** What the payment and success pages call it. */
  subtype?: BillSubType;
  /** Its number among the server's kinds of business. */
  bizType?: number;
  /** The long-lived store in which it is made, and the one of its lists. */
  editorStore?: keyof Stores & `${string}EditorStore`;
  historyStore?: 'saleBillHistoryStore' | 'purchaseHistoryStore';
  editorRoute?: string;
}

const kinds: Partial<Record<BillType, BillKind>> = {
  [BillType.SALE]: {
    stock: -1,
    party: 'customer',
    isSold: true,
    isPaidInFull: true,
    paidEvent: EventTypes.SYNC_RCBILL,
    takenLabel: 'mainSale',
    debtTitle: 'owe',
    subtype: BillSubType.SALE,
    bizType: 1112,
    editorStore: 'saleEditorStore',
    historyStore: 'saleBillHistoryStore',
    editorRoute: 'SaleBillEditor',
  },
  /** Goods that are delivered against an order. */
  [BillType.ORDER]: {
    stock: -1,
    party: 'customer',
    isSold: true,
    isPaidInFull: true,
    keepsEmptyLines: true,
  },
  [BillType.PURCHASE]: {
    stock: 1,
    party: 'provider',
    keepsEmptyLines: true,
    takenLabel: 'mainPurchase',
    subtype: BillSubType.PURCHASE,
    editorStore: 'purchaseEditorStore',
    historyStore: 'purchaseHistoryStore',
    editorRoute: 'PurchaseBillEditor',
  },
  [BillType.TRANSFERS]: {
    stock: -1,
    keepsEmptyLines: true,
    takenLabel: 'mainTransfers',
    editorStore: 'transfersEditorStore',
  },
  [BillType.CHECK]: {
    stock: 0,
    keepsEmptyLines: true,
    withoutPrices: true,
    editorStore: 'checkEditorStore',
  },
  /** Goods that another shop is asked for. */
  [BillType.APPLY]: {
    stock: 0,
    withoutPrices: true,
    takenLabel: 'mainApply',
  },
};

/**
 * How the kinds of bills differ. Whoever has to know it asks here: a new kind is a row of the table,
 * not a search for every `if`.
 */
export const billKind = (type: BillType): BillKind => kinds[type] ?? { stock: 0 };
