import { addScannedGoods } from '../bill/editor/addScannedGoods';
import { scanKinds } from '../bill/editorPage/scanKinds';
import { ScanSvc } from '../components/scan/ScanSvc';
import { ScanBillAdaptor } from '../devices/ScanBillAdaptor';
import type { PurchaseEditorSession } from './PurchaseEditorSession';

/** Takes in or sends back what the camera reads, piece after piece. */
export function scanPurchase(editor: PurchaseEditorSession) {
  if (!editor.mayAddGoods()) return;
  const { store } = editor;
  const adaptor = new ScanBillAdaptor(store);
  if (!store.disablePositiveGoods && !store.isOrder) adaptor.renderExtToolBar = scanKinds(store);
  adaptor.setResultCb(async (goodsItem) => {
    const type = store.disablePositiveGoods ? 'reduction' : store.isOrder ? 'add' : store.scanType;
    await addScannedGoods(store, goodsItem, type, 'camera_scan');
    return true;
  });
  return ScanSvc.shared().scan(adaptor);
}
