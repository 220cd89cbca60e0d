import { Features } from '../../core/Features';
import type { TextKey } from '../../core/i18n';
import { PermissionSvc } from '../../core/PermissionSvc';
import { stores } from '../../core/stores';

/** The kinds of bills that a saved one can be copied into. */
export const BillCopyAsOptions = {
  PURCHASE_BILL: 'purchase',
  PURCHASE_ORDER: 'purchaseOrder',
  TRANSFERS_BILL: 'transfers',
} as const;

export type CopyAsOption = (typeof BillCopyAsOptions)[keyof typeof BillCopyAsOptions];

const { PURCHASE_BILL, PURCHASE_ORDER, TRANSFERS_BILL } = BillCopyAsOptions;

export const SaleBillCopyAsOptions: CopyAsOption[] = [
  PURCHASE_BILL,
  PURCHASE_ORDER,
  TRANSFERS_BILL,
];

export const copyAsOptAddPermissionMap: Record<CopyAsOption, string> = {
  purchase: Features.purchase.add,
  purchaseOrder: Features.purchaseOrder.add,
  transfers: Features.transferOut.add,
};

export const copyAsOptionsLabelI18nKeys: Record<CopyAsOption, TextKey> = {
  purchase: 'copyAsPurchase',
  purchaseOrder: 'copyAsPurchaseOrder',
  transfers: 'copyAsTransfer',
};

export const copyAsRoutes: Record<CopyAsOption, string> = {
  purchase: 'PurchaseBillEditor',
  purchaseOrder: 'PurchaseOrderEditor',
  transfers: 'TransfersBillEditor',
};

/** Those that the user may make. */
export const copyAsTargets = (options: readonly CopyAsOption[]) =>
  options.filter((option) => {
    if (option === TRANSFERS_BILL && !stores.shopManageStore.hasMultipleShop) return false;
    return PermissionSvc.hasPermission(copyAsOptAddPermissionMap[option]);
  });
