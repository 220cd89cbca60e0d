/*
 * Opens the camera scanner for a sale, with a switch above it for the kind of scan. The switch and
 * the result callback meet in store.scanType: the one writes it, the other reads it for every
 * piece. Promotions are matched after the piece is on the bill.
 */
import { runInAction } from 'mobx';
import { ScanSvc } from '../../../components/scan/ScanSvc';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { t } from '../../../core/texts/i18n';
import { ScanBillAdaptor } from '../../../devices/ScanBillAdaptor';
import type { ScanType } from '../../editor/BillLinesStore';
import { ScanExtItem } from '../../editorPage/ScanExtItem';
import type { SaleEditorStore } from '../SaleEditorStore';
import { addScannedPiece } from './addScannedPiece';

/** Sells, takes back or gives away what the camera reads, piece after piece. */
export function onScanCode(store: SaleEditorStore) {
  store.tracking.trackSaleFeatureOpen('goods_add', 'camera_scan');
  const adaptor = new ScanBillAdaptor();
  adaptor.renderExtToolBar = () => (
    <ScanExtItem
      options={store.scanSwitchOptions}
      store={store}
      onValueChanged={(type) =>
        runInAction(() => {
          // Written inside an action because the store's state is observed by MobX. The piece
          // scanned next is treated by the new type.
          store.scanType = type as ScanType;
        })
      }
    />
  );
  adaptor.setResultCb(async (goodsItem) => {
    const { scanType } = store;
    // The right is tested per piece, since the type can turn to gift while the scanner is open.
    if (scanType === 'gift' && !PermissionSvc.hasPermission(Features.sale.addGift)) {
      throw new Error(t('noAddGiftPre'));
    }
    await addScannedPiece(store, goodsItem, scanType, 'camera_scan');
    store.promotions.match();
    return true;
  });
  return ScanSvc.shared().scan(adaptor);
}
