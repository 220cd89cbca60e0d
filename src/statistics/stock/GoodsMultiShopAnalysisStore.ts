import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import type { Type } from './GoodsAnalysisStore';
import { type PropertyInShop, StockSvc } from './StockSvc';

export interface MultiShopParams {
  type: Type;
  id: number;
  /** The classes that count into this one. */
  sumIds: number[];
  /** The filter of the page from which it opened. */
  extParams: ListParams;
  name: string;
}

/** One value of a property, shop by shop. */
export class GoodsMultiShopAnalysisStore extends ListBaseStore<PropertyInShop> {
  constructor(private readonly asked: MultiShopParams) {
    super();
    this.pageSize = 0;
  }

  executeRequest(_params: ListParams) {
    const { type, id, sumIds, extParams } = this.asked;
    return StockSvc.byPropertyInShops({ jsonParam: { ...extParams, type, id, sumIds } });
  }
}
