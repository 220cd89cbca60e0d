import type { DictItem } from '../../db/tables/DictItem';
import { operation, type Rows } from '../../net/operation';

export interface MallPriceMap {
  /** Code value of the price type that the mall price is made from. */
  localPriceTypeId?: number;
  percentage?: number;
  addition?: number;
  /** 0 for no rounding, else the position of the rounding method. */
  pricedec?: number;
}

/** How many goods stayed as they are, having been changed again since; not every server knows it. */
interface TakenBack {
  stayedNum?: number;
}

/** The server's operations on price types, batch adjustments and the mall's prices. */
export const GoodsPropsAdjustApi = {
  loadPriceList: operation<Rows<DictItem>>('vx-config-list-dict'),
  savePriceDict: operation('vx-config-save-dict'),
  /** How many goods have another price than the rules would give them; not every server knows it. */
  countOtherPrices: operation<{ val: number }>('vx-dres-spu-adjustPriceInBatch-countOthers'),
  adjustPriceBatch: operation('vx-dres-spu-adjustPriceInBatch-save'),
  adjustPriceBatchByWhere: operation('vx-dres-spu-adjustPriceInBatch-saveByWhere'),
  fetchPriceBatchList: operation('vx-dres-spu-adjustPriceInBatch-list2'),
  revokePriceBatchRecord: operation<TakenBack>('vx-dres-spu-adjustPriceInBatch-revoke'),
  adjustDiscount: operation('vx-dres-branchSpu-batchUpdateProp'),
  updateBatchProp: operation('vx-dres-branchSpu-batchUpdateProp'),
  updateBatchPropByWhere: operation('vx-dres-branchSpu-updatePropByWhere'),
  fetchPropAdjustList: operation('vx-dres-spu-propAdjust-list'),

  revokePropAdjustRecord: (propName: string, id: number, hashKey: string) =>
    operation<TakenBack>('vx-dres-spu-propAdjust-revoke')({ jsonParam: { propName, id }, hashKey }),

  loadNewMallPrice: () => operation<MallPriceMap>('vx-mallPrice-getDefaultSMallPrice')(),

  saveNewMallPrice: (map: MallPriceMap, hashKey: string) =>
    operation('vx-mallPriceMap-save')({ jsonParam: map, hashKey }),
};
