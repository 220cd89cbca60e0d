import type { BillPayment } from '../payment/BillPayment';
import type { CoreBillEditorStore } from './CoreBillEditorStore';

/** A bill that somebody pays. */
export type PayableBill = CoreBillEditorStore & { readonly accounts: BillPayment };
