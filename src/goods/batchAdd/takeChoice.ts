import { Toast } from '../../components/popup/Toast';
import type { BatchAddGoodsStore } from './BatchAddGoodsStore';

/** Gives a chosen property to one goods of the batch, or to all. Cleared, it has that of the batch again. */
export const takeChoice =
  (store: BatchAddGoodsStore, propKey: string, uniqueID?: string) =>
  (value?: number | string, showValue?: string) => {
    if (!value) {
      store.delProps(propKey, uniqueID);
      return;
    }
    store
      .setProps(propKey, { propKey, value, showValue, uniqueID })
      .catch((error) => Toast.show(error.message));
  };
