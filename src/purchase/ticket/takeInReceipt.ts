import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { storageParam } from './storageParam';

interface Pages {
  navigate(name: string, params?: object): void;
}

/** Opens the page that puts a receipt's goods into stock, for who may. */
export function takeInReceipt(pages: Pages, receipt: Parameters<typeof storageParam>[0]) {
  if (!PermissionSvc.hasPermissionAndShowMessage(Features.purchase.storage)) return;
  pages.navigate('ScanStorageScreen', { param: storageParam(receipt) });
}
