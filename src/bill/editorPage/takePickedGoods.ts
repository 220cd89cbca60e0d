import { showError } from '../../components/popup/showError';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';

/**
 * What is ticked in the picker beside the bill, or entered on another page there, belongs to the bill by
 * the time it is paid or put aside, also when the user didn't press "done" there. Gives false, and says
 * why, if it can't be.
 */
export async function takePickedGoods(store: PickerEditorStore): Promise<boolean> {
  try {
    await store.entryPages.take();
    if (!store.isPicking) return true;
    if (store.commitGoodsItemsAsync) await store.commitGoodsItemsAsync();
    else await store.commitGoodsItems();
    return true;
  } catch (error) {
    showError(error);
    return false;
  }
}
