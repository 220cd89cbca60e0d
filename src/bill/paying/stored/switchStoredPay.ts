import { runInAction } from 'mobx';
import type { PayWays } from '../../StoredPayRules';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import { getStoreKeys } from './getStoreKeys';

/** Lets one kind of stored money pay, or not; nothing happens where it couldn't. */
export function switchStoredPay(store: SaleEditorStore, payWay: PayWays, isOn: boolean) {
  const keys = getStoreKeys(payWay);
  const { storedPayment } = store;
  if (isOn && storedPayment[keys.max] === 0) return;
  runInAction(() => {
    if (isOn) storedPayment.payRest(keys.modelType);
    else storedPayment.pay(keys.modelType, 0);
  });
}
