import { plus } from '../core/DecimalMath';

/** What paid for a bill, as its head says it; not every server says all of it. */
interface Paid {
  payMoney?: number;
  storedPaid?: number;
  giftPaid?: number;
  grouponPaid?: number;
  prepaid?: number;
  timesCardDeductionMoney?: number;
}

/**
 * What was received for a bill, on whichever way: on the shop's accounts, from the customer's own money, by
 * vouchers, a deposit or a visit pass. Pages, lists and papers all mean this.
 */
export const receivedMoney = ({
  payMoney = 0,
  storedPaid = 0,
  giftPaid = 0,
  grouponPaid = 0,
  prepaid = 0,
  timesCardDeductionMoney = 0,
}: Paid) => plus(payMoney, storedPaid, giftPaid, grouponPaid, prepaid, timesCardDeductionMoney);
