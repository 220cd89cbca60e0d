import type { BillType } from '../BillType';
import { billKind } from '../billKinds';
import type { GoodBuyRecordsBaseStore } from './GoodBuyRecordsBaseStore';
import { PurchaseGoodBuyRecordsStore } from './PurchaseGoodBuyRecordsStore';
import { SaleGoodBuyRecordsStore } from './SaleGoodBuyRecordsStore';

/** For what the other side of such a bill dealt in goods before. */
export function newBuyRecordsStore(billType: BillType): GoodBuyRecordsBaseStore {
  const isPurchase = billKind(billType).party === 'provider';
  return isPurchase ? new PurchaseGoodBuyRecordsStore() : new SaleGoodBuyRecordsStore();
}
