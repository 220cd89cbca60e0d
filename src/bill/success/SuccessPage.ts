import type { ScanOrderCompletion } from '../../duo/ScanOrderCompletion';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { BillSubType } from '../BillSubType';
import type { BillResult } from '../editor/BillResult';
import type { SaleTrackingContext } from '../editor/SaleBillTracking';
import type { BillSuccessStore } from './BillSuccessStore';
import type { PayStore } from './releasePayment';
import type { SavedBillType } from './successStoreOf';

export interface SuccessParams {
  type: SavedBillType;
  subtype?: BillSubType;
  isOrder?: boolean;
  data: BillResult;
  saleTrackingContext?: SaleTrackingContext;
  /** Where the whole task was begun, if not at home. */
  successBackScreen?: string;
  scanOrderCompletion?: ScanOrderCompletion;
  duoBillEditorRouteKey?: string;
  payStore?: PayStore;
}

/** The page after a save, for the steps that lead on from it. */
export interface SuccessPage extends Pick<ScreenProps<SuccessParams>, 'navigation' | 'route'> {
  store: BillSuccessStore;
}
