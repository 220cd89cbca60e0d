import { AppStorage } from '../../../core/AppStorage';
import { BillTotalSumDetailGuideView } from '../../editorPage/BillTotalSumDetailGuideView';
import { BillTotalSumParam } from '../../footer/BillTotalSumParam';
import type { SaleEditorStore } from '../SaleEditorStore';

const SHOWN = { key: BillTotalSumParam.salesVisibleKey };
const TAKEN_UP_MS = 400;

/** Points once to the sums of an order. The answer calls it off. */
export function loadTotalSumGuideViewState(store: SaleEditorStore, isTakenUp: boolean) {
  const timer = setTimeout(
    () =>
      AppStorage.load(SHOWN).catch(() => {
        if (!store.isOrder) return;
        BillTotalSumDetailGuideView.show();
        AppStorage.save({ ...SHOWN, data: false });
      }),
    isTakenUp ? TAKEN_UP_MS : 0,
  );
  return () => clearTimeout(timer);
}
