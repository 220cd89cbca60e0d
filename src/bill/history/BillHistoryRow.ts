import type { TextKey } from '../../core/i18n';
import type { CancellableBill } from '../refund/cancelSavedBill';

export interface AmountItem {
  title: string;
  num: string;
  /** What the amount consists of, such as the accounts that were paid into. */
  subContent?: string;
}

/** Vouchers of another platform that a bill took. */
export interface BillGroupon {
  deductionMoney?: number;
  consumeCount?: number;
  revokeFlag?: number;
  consumeFlag?: number;
}

/** A saved bill as the cells of lists show it, every text ready. */
export interface BillHistoryRow extends CancellableBill {
  /** The customer or supplier. */
  title: string;
  /** The business day. */
  subTitle: string;
  shop: string;
  showData: AmountItem[][];
  /** Who made it. */
  footerTitle: string;
  footerTags: { content: TextKey; status: 'normal' | 'outline' }[];
  invalid: boolean;
  hasDelivery: boolean;
  vipTitle?: string;
  billGroupon?: BillGroupon;
  /** What the search found in it. */
  matchedTokens: string[];
}
