import type { SmartScannerAddGoodsSvc } from '../../../devices/SmartScannerAddGoodsSvc';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { BillEditorParams } from '../../editor/BillEditorSession';
import type { SettledBills } from '../../editor/SettledBills';
import type { EntryQueue } from '../../grid/EntryQueue';
import type { SaleEditorStore } from '../SaleEditorStore';

export interface SaleEditorParams extends BillEditorParams {
  isOrder?: boolean;
  saleTrackingMode?: string;
  saleTrackingEntry?: string;
  /** The customer has come to settle these earlier bills, and for nothing else. */
  settles?: SettledBills;
}

/** The open editor, as its commands know it. */
export interface SaleEditor {
  readonly store: SaleEditorStore;
  readonly navigation: ScreenProps['navigation'];
  readonly routeKey: string;
  readonly params: SaleEditorParams;
  readonly scannerSvc: SmartScannerAddGoodsSvc;
  /** What is still being changed on the lines themselves. */
  readonly lineEntries: EntryQueue;
  openPayment(): void;
  goOnWhenSaved(): Promise<boolean>;
  isDateMeant(): Promise<boolean>;
  forgetFormerBill(): void;
  /** Asks for the offers of today until they are there. */
  readOffers(): Promise<unknown>;
  hasOffers(): Promise<boolean>;
  /** Leads on to the bills that were put aside for the customer. */
  openSuspendedBills(custId: number): void;
}
