import { Toast } from '../../components/popup/Toast';
import type { Json } from '../../core/Json';
import type { BatchAddGoodsStore } from './BatchAddGoodsStore';

/** Gives a chosen property to one goods of the batch, or to all. Cleared, it has that of the batch again. */
export const takeChoice =
  (store: BatchAddGoodsStore, propKey: string, uniqueID?: string) =>
  (value?: Json, showValue?: Json) => {
    if (!value) {
      store.delProps(propKey, uniqueID);
      return;
    }
    store
      .setProps(propKey, { propKey, value, showValue, uniqueID })
      .catch((error) => Toast.show(error.message));
  };
