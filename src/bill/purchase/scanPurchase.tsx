import { runInAction } from 'mobx';
import { ScanSvc } from '../../components/scan/ScanSvc';
import { ScanBillAdaptor } from '../../devices/ScanBillAdaptor';
import { addScannedGoods } from '../editor/addScannedGoods';
import type { ScanType } from '../editor/BillLinesStore';
import { ScanExtItem } from '../editorPage/ScanExtItem';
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
