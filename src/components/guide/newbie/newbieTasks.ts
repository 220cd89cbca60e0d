import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { stores } from '../../../core/stores';
import type { NewbieTaskCode } from './newbieTaskSteps';

const { sale, purchase, goods, customer, coupons, appMarket, shop, staff, funcSetting } = Features;

/** The page on which each task is done, and the right that it takes. */
export const newbieTasks: Record<NewbieTaskCode, { page: string; right?: string }> = {
  createSalesBill: { page: 'SaleBillEditor', right: sale.add },
  createSalesBackBill: { page: 'SalesBillRefundSomeScreen', right: sale.refund },
  usePurScan: { page: 'ScanStorageScreen', right: purchase.storage },
  useImageScan: { page: 'RecognitionStorageScreen', right: purchase.storage },
  createPurBill: { page: 'PurchaseBillEditor', right: purchase.add },
  createPurBackBill: { page: 'PurchaseBillEditor', right: purchase.add },
  createSpu: { page: 'GoodsEditScreen', right: goods.add },
  createCustomer: { page: 'CustomerEditV2Screen', right: customer.add },
  createRechargeBill: { page: 'RechargeV2Screen', right: customer.chargeAdd },
  createVipCard: { page: 'VIPCardIndexScreen', right: appMarket.editVipCard },
  createMemberRegisterPlan: { page: 'CouponsAutoGrantScreen', right: coupons.rules },
  usePrintLabel: { page: 'PrintBarcodeScreen', right: goods.query },
  connectCloudScanner: { page: 'SmartScannerConfigScreen' },
  authEmployee: { page: 'AuthorizationManageScreen', right: staff.edit },
  useScanPay: { page: 'OnlinePayApplyScreen', right: shop.scanPay },
  setSalesPriceRatio: { page: 'PriceTypeScreen', right: funcSetting.setting },
  enterLedger: { page: 'OldLedgerScreen', right: customer.add },
  functionSettings: { page: 'FuncSettingScreen', right: funcSetting.setting },
  generalSettings: { page: 'LocalSettingScreen' },
  dataExport: { page: 'SettingScreen' },
  versionUpgrade: { page: 'SettingScreen' },
};

/** Whether this user can do the task here. */
export function showTask(code: string) {
  if (!Object.hasOwn(newbieTasks, code)) return false;
  if (code === 'useScanPay' && stores.commonStore.scanPayClosed) return false;
  const { right } = newbieTasks[code as NewbieTaskCode];
  return !right || PermissionSvc.hasPermission(right);
}
