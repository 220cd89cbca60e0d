import { observer } from 'mobx-react-lite';
import type { ComponentType } from 'react';
import { Features } from '../../../core/rights/Features';
import { Generals } from '../../../core/rights/Generals';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { BillType } from '../../BillType';
import type { CellProps } from './CellProps';
import { GoodsAddSPUItemCell } from './GoodsAddSPUItemCell';
import { SkuGoodsRow } from './SkuGoodsRow';

/** Activity goods keep their price, but returned ones may be worth another. */
export const GoodsAddItemCell = observer(function GoodsAddItemCell(props: CellProps) {
  const { goodsItem, store } = props;
  const { editStore, stashDetails } = store;
  const isSold = (stashDetails.get(goodsItem.key)?.num ?? 0) >= 0;
  const isHeld = isSold && editStore.promotions?.holdsPriceOf(goodsItem);
  const isPriceEditable =
    !goodsItem.isSpecialPrice && !isHeld && PermissionSvc.hasPermission(Features.sale.modifyPrice);
  return <SkuGoodsRow {...props} isPriceEditable={isPriceEditable} />;
});

export const PurGoodsAddItemCell = observer(function PurGoodsAddItemCell(props: CellProps) {
  const isPriceEditable = PermissionSvc.hasGeneralPermission(Generals.purprice);
  return <SkuGoodsRow {...props} isPriceEditable={isPriceEditable} />;
});

type Cells = Record<'SKU' | 'SPU', ComponentType<CellProps>>;

const plain: Cells = { SKU: SkuGoodsRow, SPU: GoodsAddSPUItemCell };

const cells: Partial<Record<BillType, Cells>> = {
  [BillType.SALE]: { ...plain, SKU: GoodsAddItemCell },
  [BillType.PURCHASE]: { ...plain, SKU: PurGoodsAddItemCell },
  [BillType.CHECK]: plain,
  [BillType.TRANSFERS]: plain,
  [BillType.APPLY]: plain,
};

/** How the picker of a bill draws its goods; nothing for bills without goods. */
export const cellOf = (billType: BillType, mode: 'SKU' | 'SPU') => cells[billType]?.[mode];
