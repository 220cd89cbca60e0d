import { createContext, useContext } from 'react';
import type { EntryPages } from '../../editor/EntryPages';
import type { BillGoodsAddStore } from './BillGoodsAddStore';
import type { BillGroupGoodsAddStore } from './BillGroupGoodsAddStore';
import type { KitGoods } from './KitGoods';

/** How much there is of a colour and size. Its key joins style, colour and size by "_". */
export interface StockRow {
  invKey: string;
  stockNum: number;
}

export interface AddedLine {
  spuId: string;
  colorId: string;
  sizeId: string;
  num: number;
}

/** A bill that gets its goods from lists of its own, as the pages of this kit know it. */
export interface BillEditStore {
  readonly entryPages: EntryPages;
  /** Whose goods they are. */
  readonly provider?: { id: number | string };
  readonly totalNum: number;
  /** The stock rows of each style. */
  readonly inventory: ReadonlyMap<string, readonly StockRow[]>;
  updateInventoryWithSpuIds(styleIds: readonly string[]): Promise<unknown>;
  addDetails(lines: readonly AddedLine[]): unknown;
  /** How many pieces of a style are on the bill. */
  numOf(styleId: string): number;
  /** The goods that can be put on it. */
  listGoods(): BillGoodsAddStore;
  /** The colours and sizes of one of them; `typed` were entered before. */
  openStyle(goods: KitGoods, typed?: readonly AddedLine[]): BillGroupGoodsAddStore;
}

export const BillStoreContext = createContext<BillEditStore | undefined>(undefined);

export function useBillEditStore(): BillEditStore {
  const store = useContext(BillStoreContext);
  if (!store) {
    throw new Error('useBillEditStore 不能单独使用,需要配合 ‘BillStoreContext’ 一起使用');
  }
  return store;
}
