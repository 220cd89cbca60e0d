import { useState } from 'react';
import type { GoodsItem } from '../../db/GoodsItem';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import type { GoodBuyRecordsBaseStore } from './GoodBuyRecordsBaseStore';
import { GoodBuyRecordsView } from './GoodBuyRecordsView';
import { newBuyRecordsStore } from './newBuyRecordsStore';

/** Opens what a bill's customer or supplier dealt in goods before. The caller, an observer, draws the sheet. */
export function useBuyRecords({ billType, customer }: PickerEditorStore) {
  const [store, setStore] = useState<GoodBuyRecordsBaseStore>();

  function openBuyRecords(goodsItem: GoodsItem) {
    const records = store ?? newBuyRecordsStore(billType);
    records.setCompId(customer?.id ?? 0);
    records.setGoodItem(goodsItem);
    records.setVisible(true);
    setStore(records);
  }

  const buyRecords = store && (
    <GoodBuyRecordsView
      visible={store.visible}
      onDismiss={() => store.setVisible(false)}
      store={store}
    />
  );
  return { openBuyRecords, buyRecords };
}
