import { BillType } from '../../bill/BillType';
import type { TextKey } from '../../core/texts/i18n';

/** The kinds of bills that have papers, each with copies and contents of its own. */
export const printedBills: { billType: BillType; title: TextKey }[] = [
  { billType: BillType.SALE, title: 'saleTitle' },
  { billType: BillType.ORDER, title: 'saleOrderTitle' },
  { billType: BillType.PURCHASE, title: 'purchaseTitle' },
  { billType: BillType.PURCHASE_ORDER, title: 'copyAsPurchaseOrder' },
  { billType: BillType.TRANSFERS, title: 'copyAsTransfer' },
  { billType: BillType.RECHARGE, title: 'billRecharge' },
  { billType: BillType.RECEIPT, title: 'billCollection' },
  { billType: BillType.PAY, title: 'billPayment' },
];
