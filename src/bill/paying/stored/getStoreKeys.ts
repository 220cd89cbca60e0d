import { BillCustomPayModelType } from '../../BillCustomPayModelType';
import { PayWays } from '../../StoredPayRules';

const KEYS = {
  [PayWays.Gift]: {
    isOn: 'enableStoredGiftPay',
    max: 'maxStoredGiftPayMoney',
    real: 'realStoredGiftPayMoney',
    hasTip: 'showStoredGiftPayMoneyChangedTip',
    tip: 'storedGiftPayMoneyChangedTip',
    modelType: BillCustomPayModelType.storedGiftPay,
  },
  [PayWays.StoreValue]: {
    isOn: 'enableStoredValuePay',
    max: 'maxStoredValuePayMoney',
    real: 'realStoredValuePayMoney',
    hasTip: 'showStoredValuePayMoneyChangedTip',
    tip: 'storedValuePrincipalChangedTip',
    modelType: BillCustomPayModelType.balancePay,
  },
} as const;

/** Under which names a stored payment holds what concerns one kind of stored money. */
export const getStoreKeys = (payWay: PayWays) => KEYS[payWay];
