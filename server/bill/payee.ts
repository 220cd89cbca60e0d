import { FlagCode } from '../../src/finance/onlinePay/FlagCode';
import type { Session } from '../core/people/session';
import { type Rec, records } from '../core/records/record';

/** A merchant of the payment service: the owner, who may be paid, and the shops that collect for it. */
export interface Merchant extends Rec<'merchant'> {
  /** A value of `FlagCode`; 0 until it was handed in. */
  state: number;
  stepCapability: number;
  subMchData: Record<string, string>;
  shopIds: number[];
  /** Why it was refused or stopped. */
  reason?: string;
}

export const merchantsOf = (session: Session) =>
  records('merchant', { flag: 1 }, session) as Merchant[];

/** The merchant that collects for a shop. */
export const servingMerchant = (shopId: number, session: Session) =>
  merchantsOf(session).find(
    ({ state, shopIds }) => state !== FlagCode.Invalid && shopIds.includes(shopId),
  );

export interface PayeeCard {
  bankName: string;
  bankAccountNo: string;
}

/** Where the money goes that a shop takes online: the card of its merchant, or of the application at the bank. */
export function payeeCard(shopId: number, session: Session): PayeeCard | undefined {
  const merchant = servingMerchant(shopId, session);
  if (merchant?.subMchData.bankAccountNo) {
    const { bankName, bankAccountNo } = merchant.subMchData;
    return { bankName, bankAccountNo };
  }
  const application = records('payApplication', { status: 5, flag: 1 }, session).at(-1);
  return (
    application && {
      bankName: application.settleBankAllName,
      bankAccountNo: application.settleAcct,
    }
  );
}
