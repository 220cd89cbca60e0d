import type { SmartScannerAddGoodsSvc } from '../../../devices/SmartScannerAddGoodsSvc';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { BillModel } from '../../editor/BillModel';
import type { SaleEditorStore } from '../SaleEditorStore';

export interface SaleEditorParams {
  type?: 'add' | 'edit' | 'pending';
  isOrder?: boolean;
  /** The bill to change, to take up or to copy. */
  data?: BillModel;
  /** Who buys. */
  custId?: number;
  saleTrackingMode?: string;
  saleTrackingEntry?: string;
  onBack?: () => void;
  successBackScreen?: string;
}

/** The open editor, as its commands know it. */
export interface SaleEditor {
  readonly store: SaleEditorStore;
  readonly navigation: ScreenProps['navigation'];
  readonly routeKey: string;
  readonly params: SaleEditorParams;
  readonly scannerSvc: SmartScannerAddGoodsSvc;
}
