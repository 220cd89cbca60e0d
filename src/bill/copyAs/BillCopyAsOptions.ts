import { Features } from '../../core/rights/Features';
import type { TextKey } from '../../core/texts/i18n';
import { BillSubType } from '../BillSubType';

/** The kinds of bills that a saved one can be copied into. */
export const BillCopyAsOptions = {
  SALE_BILL: 'sale',
  SALE_ORDER: 'saleOrder',
  PURCHASE_BILL: 'purchase',
  PURCHASE_ORDER: 'purchaseOrder',
  /** Goods go back to the supplier. */
  PURCHASE_RETURN: 'purchaseReturn',
  TRANSFERS_BILL: 'transfers',
  /** What was sold comes back for something else. */
  EXCHANGE: 'exchange',
} as const;

export type CopyAsOption = (typeof BillCopyAsOptions)[keyof typeof BillCopyAsOptions];

const {
  SALE_BILL,
  SALE_ORDER,
  PURCHASE_BILL,
  PURCHASE_ORDER,
  PURCHASE_RETURN,
  TRANSFERS_BILL,
  EXCHANGE,
} = BillCopyAsOptions;

export const SaleBillCopyAsOptions: CopyAsOption[] = [
  EXCHANGE,
  PURCHASE_BILL,
  PURCHASE_ORDER,
  TRANSFERS_BILL,
];

export const PurchaseBillCopyAsOptions: CopyAsOption[] = [
  PURCHASE_RETURN,
  SALE_BILL,
  SALE_ORDER,
  PURCHASE_ORDER,
  TRANSFERS_BILL,
];

export const copyAsOptAddPermissionMap: Record<CopyAsOption, string> = {
  sale: Features.sale.add,
  saleOrder: Features.sale.add,
  purchase: Features.purchase.add,
  purchaseOrder: Features.purchaseOrder.add,
  purchaseReturn: Features.purchase.add,
  transfers: Features.transferOut.add,
  exchange: Features.sale.add,
};

export const copyAsOptionsLabelI18nKeys: Record<CopyAsOption, TextKey> = {
  sale: 'copyAsSale',
  saleOrder: 'copyAsSaleOrder',
  purchase: 'copyAsPurchase',
  purchaseOrder: 'copyAsPurchaseOrder',
  purchaseReturn: 'aPurchaseReturn',
  transfers: 'copyAsTransfer',
  exchange: 'copyAsExchange',
};

/** Where the copy is made, and what its editor has to know. */
export const copyAsRoutes: Record<CopyAsOption, [route: string, params?: object]> = {
  sale: ['SaleBillEditor', { saleTrackingMode: 'copy', saleTrackingEntry: 'history' }],
  saleOrder: ['SaleBillEditor', { isOrder: true }],
  purchase: ['PurchaseBillEditor'],
  purchaseOrder: ['PurchaseBillEditor', { billSubType: BillSubType.PURCHASE_ORDER }],
  purchaseReturn: ['PurchaseBillEditor', { billSubType: BillSubType.PURCHASE_RETURN }],
  transfers: ['TransfersBillEditor'],
  exchange: ['SaleBillEditor', { saleTrackingMode: 'copy', saleTrackingEntry: 'history' }],
};
