import { useState } from 'react';
import type { GoodsItem } from '../../db/GoodsItem';
import { billKind } from '../billKinds';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import { GoodBuyRecordsView } from './GoodBuyRecordsView';
import { PurchageGoodBuyRecordsStore } from './PurchageGoodBuyRecordsStore';
import { SaleGoodBuyRecordsStore } from './SaleGoodBuyRecordsStore';

/** Opens what a bill's customer or supplier dealt in goods before. The caller, an observer, draws the sheet. */
export function useBuyRecords({ billType, customer }: PickerEditorStore) {
  const [store, setStore] = useState<SaleGoodBuyRecordsStore | PurchageGoodBuyRecordsStore>();

  function openBuyRecords(goodsItem: GoodsItem) {
    const isPurchase = billKind(billType).party === 'provider';
    const records =
      store ?? (isPurchase ? new PurchageGoodBuyRecordsStore() : new SaleGoodBuyRecordsStore());
    records.setCompId(customer?.id ?? 0);
    records.setGoodItem(goodsItem);
    records.setVisiable(true);
    setStore(records);
  }

  const buyRecords = store && (
    <GoodBuyRecordsView
      visiable={store.visiable}
      onDismiss={() => store.setVisiable(false)}
      store={store}
    />
  );
  return { openBuyRecords, buyRecords };
}
