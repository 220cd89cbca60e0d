import { runInAction } from 'mobx';
import type { PayWays } from '../../StoredPayRules';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import { getStoreKeys } from './getStoreKeys';

/** Lets one kind of stored money pay, or not; false when there is nothing that it could pay. */
export function switchStoredPay(store: SaleEditorStore, payWay: PayWays, isOn: boolean): boolean {
  const keys = getStoreKeys(payWay);
  const { storedPayment } = store;
  if (isOn && storedPayment[keys.max] === 0) return false;
  runInAction(() => {
    storedPayment[keys.isOn] = isOn;
    storedPayment[keys.isTouched] = true;
    storedPayment.updateStoredValueOrGiftPayItem();
    store.setPayAccounts();
    const model = store.customPayModelsMap.get(keys.modelType);
    if (store.type === 'edit' && model) model.value = isOn ? storedPayment[keys.real] : 0;
  });
  return true;
}
