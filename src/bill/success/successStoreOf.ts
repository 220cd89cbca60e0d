import { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import type { BillResult } from '../editor/BillResult';
import type { BillSuccessStore } from './BillSuccessStore';
import { CheckSuccessStore } from './stores/CheckSuccessStore';
import { CollectMoneySuccessStore } from './stores/CollectMoneySuccessStore';
import { OpenTimesCardSuccessStore } from './stores/OpenTimesCardSuccessStore';
import { PayMoneySuccessStore } from './stores/PayMoneySuccessStore';
import { PayTimesCardSuccessStore } from './stores/PayTimesCardSuccessStore';
import { PurchaseSuccessStore } from './stores/PurchaseSuccessStore';
import { RechargeSuccessStore } from './stores/RechargeSuccessStore';
import { SaleSuccessStore } from './stores/SaleSuccessStore';
import { TransferSuccessStore } from './stores/TransferSuccessStore';

const STORES = {
  [BillType.SALE]: SaleSuccessStore,
  [BillType.PURCHASE]: PurchaseSuccessStore,
  [BillType.CHECK]: CheckSuccessStore,
  [BillType.TRANSFERS]: TransferSuccessStore,
  [BillType.RECEIPT]: CollectMoneySuccessStore,
  [BillType.RECHARGE]: RechargeSuccessStore,
  [BillType.PAY]: PayMoneySuccessStore,
};

export type SavedBillType = keyof typeof STORES | typeof BillType.TIMES_CARD;

export function successStoreOf(
  type: SavedBillType,
  subtype: BillSubType | undefined,
  data: BillResult,
): BillSuccessStore {
  if (type !== BillType.TIMES_CARD) return new STORES[type](data);
  return subtype === BillSubType.TIMES_CARD_USE
    ? new PayTimesCardSuccessStore(data)
    : new OpenTimesCardSuccessStore(data);
}
