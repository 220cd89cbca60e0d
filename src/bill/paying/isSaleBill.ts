import type { CoreBillEditorStore } from '../editor/CoreBillEditorStore';
import type { SaleEditorStore } from '../sale/SaleEditorStore';

/** Sales and deliveries can be paid with points and stored money; purchases have nothing of it. */
export const isSaleBill = (bill: CoreBillEditorStore): bill is SaleEditorStore =>
  'scorePayment' in bill;
