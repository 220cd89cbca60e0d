import type { PayAccounts } from '../payment/PayAccounts';
import type { CoreBillEditorStore } from './CoreBillEditorStore';

/** A bill that somebody pays. */
export type PayableBill = CoreBillEditorStore & { readonly accounts: PayAccounts };
