import type { CoreBillEditorStore } from '../editor/CoreBillEditorStore';
import type { SalePrices } from '../sale/SalePrices';

/** The bill for which goods are picked. */
export interface PickerEditorStore extends CoreBillEditorStore {
  isChainTransfer?: boolean;
  /** The only styles that the other side has as well; nothing where that doesn't matter. */
  exchangedStyles?: number[];
  /** Goods only go back on this bill. */
  disablePositiveGoods?: boolean;
  /** Whether a transfer shows what its goods cost. */
  enableShowPrice?: boolean;
  /** Whether it takes other prices than those at which shops pass goods on. */
  enableModifyPrice?: boolean;
  /** What the other bills of a stock check have counted of a colour and size. */
  countedOf?(goodsKey: string): number | undefined;
  /** What a sale knows of its prices. */
  readonly prices?: SalePrices;
}
