import type { GoodsItem } from '../../../db/GoodsItem';
import type { GoodsAddStoreV2 } from '../GoodsAddStoreV2';

export interface CellProps {
  goodsItem: GoodsItem;
  store: GoodsAddStoreV2;
}
