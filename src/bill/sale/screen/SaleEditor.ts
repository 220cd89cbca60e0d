import type { SmartScannerAddGoodsSvc } from '../../../devices/SmartScannerAddGoodsSvc';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { BillEditorParams } from '../../editor/BillEditorSession';
import type { SaleEditorStore } from '../SaleEditorStore';

export interface SaleEditorParams extends BillEditorParams {
  isOrder?: boolean;
  saleTrackingMode?: string;
  saleTrackingEntry?: string;
}

/** The open editor, as its commands know it. */
export interface SaleEditor {
  readonly store: SaleEditorStore;
  readonly navigation: ScreenProps['navigation'];
  readonly routeKey: string;
  readonly params: SaleEditorParams;
  readonly scannerSvc: SmartScannerAddGoodsSvc;
  openPayment(): void;
  goOnWhenSaved(): Promise<boolean>;
  isDateMeant(): Promise<boolean>;
  /** Asks for the offers of today until they are there. */
  readOffers(): Promise<unknown>;
  hasOffers(): Promise<boolean>;
}
