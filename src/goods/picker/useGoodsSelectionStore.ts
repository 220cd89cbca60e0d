import { createContext, useContext } from 'react';
import type { CommonGoodsSelectionStore } from './CommonGoodsSelectionStore';

export const GoodsSelectionContext = createContext<CommonGoodsSelectionStore | undefined>(
  undefined,
);

/** The store of the picker in which a view stands. */
export function useGoodsSelectionStore(): { store: CommonGoodsSelectionStore } {
  const store = useContext(GoodsSelectionContext);
  if (!store) throw new Error('There is no goods picker around this view');
  return { store };
}
