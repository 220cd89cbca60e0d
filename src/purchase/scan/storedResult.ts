import { BillType } from '../../bill/BillType';
import type { BillResult } from '../../bill/editor/BillResult';
import { payTexts } from '../../bill/editor/payTexts';
import type { PayAccounts } from '../../bill/payment/PayAccounts';
import { seesCosts } from '../../core/rights/seesCosts';
import { HIDDEN } from '../../core/texts/hidden';
import { supplierText } from '../ticket/TicketSupplier';

interface StoredBill {
  totalNum: number;
  totalMoney: number;
  date: string;
  supplier?: string;
  /** The goods go back, whoever gets money. */
  isReturn: boolean;
  isOrder?: boolean;
  /** What was paid at once, and what is left of it. */
  paid?: { accounts: PayAccounts; balance: number };
}

/** What the last page says of a supplier's bill that was taken in. */
export function storedResult(bill: StoredBill): Partial<BillResult> {
  const { totalNum, totalMoney, date, supplier, isOrder = false, paid } = bill;
  const isVeiled = !seesCosts();
  // Who doesn't know what goods cost has their number only.
  const isReturn = isVeiled ? totalNum < 0 : bill.isReturn;
  const isRefund = isReturn || totalMoney < 0;
  const due = Math.abs(totalMoney);
  const open = {
    balance: paid?.balance ?? -due,
    isReturn: isRefund,
    isOrder,
    billType: BillType.PURCHASE,
  };
  const filled = paid?.accounts.filled ?? [];
  return {
    isReturn: isRefund,
    totalNum,
    date,
    isOrder,
    enableBillAgain: false,
    totalMoney: isVeiled ? HIDDEN : due,
    totalSum: isVeiled ? HIDDEN : (paid?.accounts.total ?? 0),
    payway: isVeiled ? HIDDEN : payTexts(open, { filled, otherWays: [] }).join(', '),
    customer: supplierText(supplier),
    printTag: !isReturn,
  };
}
