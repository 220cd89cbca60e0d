import { runInAction } from 'mobx';
import { addScannedGoods } from '../bill/editor/addScannedGoods';
import type { ScanType } from '../bill/editor/BillLinesStore';
import { ScanExtItem } from '../bill/editorPage/ScanExtItem';
import { ScanSvc } from '../components/scan/ScanSvc';
import { ScanBillAdaptor } from '../devices/ScanBillAdaptor';
import type { PurchaseEditorSession } from './PurchaseEditorSession';

/** Takes in or sends back what the camera reads, piece after piece. */
export function scanPurchase(editor: PurchaseEditorSession) {
  if (!editor.mayAddGoods()) return;
  const { store } = editor;
  const adaptor = new ScanBillAdaptor();
  if (!store.isWr && !store.isOrder) {
    adaptor.renderExtToolBar = () => (
      <ScanExtItem
        options={store.scanSwitchOptions}
        store={store}
        onValueChanged={(type) =>
          runInAction(() => {
            store.scanType = type as ScanType;
          })
        }
      />
    );
  }
  adaptor.setResultCb(async (goodsItem) => {
    const type = store.isWr ? 'reduction' : store.isOrder ? 'add' : store.scanType;
    await addScannedGoods(store, goodsItem, type, 'camera_scan');
    return true;
  });
  return ScanSvc.shared().scan(adaptor);
}
