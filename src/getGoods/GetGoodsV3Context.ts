import { createContext, useContext } from 'react';
import type { GetGoodsV3Store } from './GetGoodsV3Store';

/** The way to the suppliers' platform, which all pages about them share. */
export const GetGoodsV3Context = createContext<{ store: GetGoodsV3Store } | undefined>(undefined);

export function useGetGoodsV3Store(): GetGoodsV3Store {
  const context = useContext(GetGoodsV3Context);
  if (!context) {
    throw new Error('useBillEditStore 不能单独使用,需要配合 GetGoodsV3Context 一起使用');
  }
  return context.store;
}
