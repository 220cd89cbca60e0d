import type { StatusTone } from '../../components/list/StatusTag';
import type { TextKey } from '../../core/texts/i18n';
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

/** What has become of a bill: filled where something about it may wait to be done. */
export interface FooterTag {
  content: TextKey;
  tone: StatusTone;
  status: 'normal' | 'outline';
}

/** A saved bill as the cells of lists show it, every text ready. */
export interface BillHistoryRow extends CancellableBill {
  /** The customer or supplier. */
  title: string;
  /** The business day. */
  subTitle: string;
  /** When it was made, if that was on its business day. */
  time: string;
  shop: string;
  showData: AmountItem[][];
  /** Who made it. */
  footerTitle: string;
  footerTags: FooterTag[];
  invalid: boolean;
  hasDelivery: boolean;
  vipTitle?: string;
  /** The membership that the customer has paid for. */
  svipIdVx?: string;
  billGroupon?: BillGroupon;
  /** What the search found in it. */
  matchedTokens: string[];
}
