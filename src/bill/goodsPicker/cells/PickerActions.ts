import { createContext } from 'react';
import type { GoodsItem } from '../../../db/GoodsItem';

/** What the rows of the picker open in the screen around them. */
export interface PickerActions {
  openStyle(item: GoodsItem): void;
  openBuyRecords(item: GoodsItem): void;
  openOtherShopStock(item: GoodsItem): void;
}

const nothing = () => {};

export const PickerActionsContext = createContext<PickerActions>({
  openStyle: nothing,
  openBuyRecords: nothing,
  openOtherShopStock: nothing,
});
