/*
 * Opens the camera scanner for a sale and puts what it reads on the bill. The adaptor links the
 * two: its toolbar comes from scanKinds, customer cards go to takeScannedCard, and goods come back
 * through the result callback.
 */
import { ScanSvc } from '../../../components/scan/ScanSvc';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { t } from '../../../core/texts/i18n';
import { ScanBillAdaptor } from '../../../devices/ScanBillAdaptor';
import { scanKinds } from '../../editorPage/scanKinds';
import type { SaleEditorStore } from '../SaleEditorStore';
import { addScannedPiece } from './addScannedPiece';
import { takeScannedCard } from './chooseCustomer';

/** Sells, takes back or gives away what the camera reads, piece after piece. */
export function onScanCode(store: SaleEditorStore) {
  store.tracking.trackSaleFeatureOpen('goods_add', 'camera_scan');
  const adaptor = new ScanBillAdaptor(store, (code) => takeScannedCard(store, code));
  adaptor.renderExtToolBar = scanKinds(store);
  // The scan type is read anew for every piece, so a switch between two scans counts from the next
  // one. A missing gift right throws before anything is added.
  adaptor.setResultCb(async (goodsItem) => {
    const { scanType } = store;
    if (scanType === 'gift' && !PermissionSvc.hasPermission(Features.sale.addGift)) {
      throw new Error(t('noAddGiftPre'));
    }
    await addScannedPiece(store, goodsItem, scanType, 'camera_scan');
    store.promotions.match();
    return true;
  });
  return ScanSvc.shared().scan(adaptor);
}
