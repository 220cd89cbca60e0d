import type { Shares } from '../../src/bill/refund/refundShares';
import { noteSold } from '../bill/sold';
import type { Bill } from '../core/billKinds';
import type { Form, Session } from '../core/people/session';
import { askFirst } from '../core/records/consent';
import { find, update } from '../core/records/record';
import { hasVouchers, revokeVouchers, spendVouchersAgain } from '../marketing/groupon';
import {
  giveCouponsAgain,
  returnUsedCoupons,
  spendCouponsAgain,
  voidGivenCoupons,
} from '../marketing/promotions';
import { cashWithGoods } from './cashForPaid';
import { giveCashAgain, takeBackCash, warnOfSpentCash } from './givenCash';

/** A ticked box, or one that the sender doesn't know. */
export const isChosen = (choice: unknown) => String(choice) !== 'false';

const isTicked = (choice: unknown) => String(choice) === 'true';

interface Refund {
  sale: Bill;
  shares: Shares;
  form: Form;
}

/** What else a refund takes back or gives, noted on it so that its cancellation undoes just that. */
export function takeEffects(reply: Form, { sale, shares, form }: Refund, session: Session) {
  // A coupon took something off all goods, so it comes back with the last of them.
  const isWhole = shares[1] === 1;
  const couponsBack =
    isWhole && isTicked(form.returnUsedCoupons) ? returnUsedCoupons(sale.id, session) : [];
  const couponsTaken = isTicked(form.deleteGrantCoupons) ? voidGivenCoupons(sale.id, session) : [];
  const cashPart = cashWithGoods(sale, shares, session);
  const cash = isTicked(form.deleteBilledCash)
    ? takeBackCash(sale.id, session, cashPart)
    : undefined;
  askFirst(warnOfSpentCash(cash), form);
  // Vouchers can't be cut: they are used as long as the customer keeps a piece.
  const givesVouchers = isWhole && hasVouchers(sale) && isChosen(form.revokeGroupon);
  if (givesVouchers) revokeVouchers(sale, session);
  if (!couponsBack.length && !couponsTaken.length && !cash && !givesVouchers) return reply;
  const effects = {
    couponsBack,
    couponsTaken,
    cashTaken: cash?.money,
    cashTakenFrom: cash?.compId,
    vouchersBack: givesVouchers ? sale.grouponPaid : 0,
  };
  const refund = update('sale', reply.val, effects, session) as Bill;
  if (givesVouchers) noteSold(refund, session);
  return { ...reply, ver: refund.ver };
}

export const warnOfReuse = (billNo: string) =>
  `退回的优惠券已用于单据${billNo}，作废后会抵扣两次。`;

/**
 * After a refund was cancelled its sale has again what the refund had taken from it. Says what somebody
 * has used meanwhile.
 */
export function undoRefund(refund: Bill, session: Session): string[] {
  const { relBillId, couponsBack = [], couponsTaken = [], vouchersBack } = refund;
  const { cashTaken, cashTakenFrom } = refund;
  const sale = find('sale', relBillId, session) as Bill | undefined;
  if (!sale) return [];
  const otherBills = spendCouponsAgain(couponsBack, sale, session);
  giveCouponsAgain(couponsTaken, session);
  if (cashTaken) giveCashAgain(sale, cashTakenFrom ?? sale.compId, cashTaken, session);
  const vouchers = vouchersBack ? spendVouchersAgain(sale, session) : [];
  return [
    ...otherBills.map(warnOfReuse),
    ...vouchers.map((title) => `退回的团购券“${title}”已再次使用，作废后会抵扣两次。`),
  ];
}
