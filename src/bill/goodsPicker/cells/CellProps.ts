import type { GoodsItem } from '../../../db/GoodsItem';
import type { GoodsAddStore } from '../GoodsAddStore';

export interface CellProps {
  goodsItem: GoodsItem;
  store: GoodsAddStore;
}
