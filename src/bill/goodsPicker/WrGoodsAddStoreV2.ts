import type { Json } from '../../core/Json';
import type { BillType } from '../BillType';
import { editorStoreOf } from './editorStoreOf';
import { GoodsAddStoreV2 } from './GoodsAddStoreV2';

const NOBODY = -1;

/** Picks for a purchase from the linked wholesaler: only goods of that supplier. */
export class WrGoodsAddStoreV2 extends GoodsAddStoreV2 {
  constructor(billType: BillType, extraQueryData: Json = {}, editStore = editorStoreOf(billType)) {
    super(billType, { ...extraQueryData, suppId: [editStore.customer?.id] }, editStore);
  }

  /** Beside its bill the picker stays when another wholesaler is chosen. */
  protected override get goodsFilter() {
    const suppId = [this.editStore.customer?.id ?? NOBODY];
    return { ...super.goodsFilter, extraQueryData: { ...this.extraQueryData, suppId } };
  }
}
