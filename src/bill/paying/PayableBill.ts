import type { CoreBillEditorStore } from '../editor/CoreBillEditorStore';
import type { SaleEditorStore } from '../sale/SaleEditorStore';

/** What a purchase hasn't, or a delivery not yet. */
type SaleOnly =
  | 'autoFavor'
  | 'reCalcuMaxDeductionMoney'
  | 'loadStoredGiftDeducitonRule'
  | 'updateStoredValueOrGiftPayItem'
  | 'updateStoredGiftPay'
  | 'checkBilledCashPlan'
  | 'updateList'
  | 'balancePayShouldCheck'
  | 'trackSaleFeatureOpen'
  | 'trackSaleFeatureApply'
  | 'recordSaleRoundAssignment'
  | 'trackSalePaymentResult'
  | 'getSaleTrackingContext';

/** The bill of an editor that can be paid: a sale, a purchase or the delivery of an order. */
export type PayableBill = CoreBillEditorStore &
  Partial<Pick<SaleEditorStore, SaleOnly>> &
  Pick<SaleEditorStore, 'save'>;

/** Sales and deliveries can be paid with points and stored money; purchases have nothing of it. */
export const isSaleBill = (bill: PayableBill): bill is SaleEditorStore =>
  'enableScoreDeduction' in bill;
