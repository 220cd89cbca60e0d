import { BillType } from '../../bill/BillType';
import type { BillResult } from '../../bill/editor/BillResult';
import { payTexts } from '../../bill/editor/payTexts';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { seesCosts } from '../../core/rights/seesCosts';
import { HIDDEN } from '../../core/texts/hidden';
import { depositTexts } from '../../orders/delivery/depositTexts';
import type { SupplierPayment } from '../SupplierPayment';
import { supplierText } from '../ticket/TicketSupplier';

interface StoredBill {
  totalNum: number;
  totalMoney: number;
  date: string;
  supplier?: string;
  /** The goods go back, whoever gets money. */
  isReturn: boolean;
  isOrder?: boolean;
  payment: SupplierPayment;
  /** It was paid at once, as the page of its payment said. */
  isPaid: boolean;
}

/** What the last page says of a supplier's bill that was taken in. */
export function storedResult(bill: StoredBill): Partial<BillResult> {
  const { totalNum, totalMoney, date, supplier, isOrder = false, payment, isPaid } = bill;
  const isVeiled = !seesCosts();
  // Who doesn't know what goods cost has their number only.
  const isReturn = isVeiled ? totalNum < 0 : bill.isReturn;
  const isRefund = isReturn || totalMoney < 0;
  const due = Math.abs(totalMoney);
  const open = {
    balance: isPaid ? payment.balance : minus(payment.prepaid, due),
    otherDebt: Math.min(0, Number(payment.providerExtra?.balance) || 0),
    endedDebt: 0,
    creditMoney: payment.credit,
    creditTitle: 'payFromCredit' as const,
    isReturn: isRefund,
    isOrder,
    billType: BillType.PURCHASE,
  };
  const filled = isPaid ? payment.accounts.filled : [];
  const payways = [...payTexts(open, { filled, otherWays: [] }), ...depositTexts(payment.prepaid)];
  return {
    isReturn: isRefund,
    totalNum,
    date,
    isOrder,
    enableBillAgain: false,
    totalMoney: isVeiled ? HIDDEN : due,
    totalSum: isVeiled ? HIDDEN : plus(payment.prepaid, ...filled.map(({ value }) => value)),
    payway: isVeiled ? HIDDEN : payways.join(', '),
    customer: supplierText(supplier),
    printTag: !isReturn,
  };
}
