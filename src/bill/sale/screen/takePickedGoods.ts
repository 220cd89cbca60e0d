import { showError } from '../../../components/popup/showError';
import type { SaleEditorStore } from '../SaleEditorStore';

/**
 * What is ticked in the picker beside the bill belongs to the bill by the time it is paid or put
 * aside, also when the cashier didn't press "done" there. Gives false, and says why, if it can't be.
 */
export async function takePickedGoods(store: SaleEditorStore): Promise<boolean> {
  const { unconfirmedSPUDetails, unconfimedGiftSPUDetails } = store;
  if (!unconfirmedSPUDetails.size && !unconfimedGiftSPUDetails.size) return true;
  try {
    await store.commitGoodsItemsAsync();
    return true;
  } catch (error) {
    showError(error);
    return false;
  }
}
