import type { BillCustomPayModelType } from '../BillCustomPayModelType';
import type { PayChoice } from '../payment/PayAccounts';

/** How much stored money pays at most, beside what accounts had got; null where its switch decides. */
export interface StoredChoice {
  typed: [type: BillCustomPayModelType, amount: number | null, beside?: number][];
  isPrincipalOn: boolean;
  isGiftOn: boolean;
}

/** What somebody has said of a payment, to be taken up when he comes back to it. */
export interface PaymentChoice {
  isReturn: boolean;
  /** What was due then: missing in choices of before. */
  due?: number;
  /** Whose money, points and debt it is about. */
  customer?: number | string;
  accounts: PayChoice;
  stored: StoredChoice;
  /** Nothing else was to pay. */
  isAllStored?: boolean;
  points: { money: number; score: number };
  repaysDebt: boolean;
}
