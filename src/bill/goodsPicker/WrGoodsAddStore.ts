import type { BillType } from '../BillType';
import { editorStoreOf } from './editorStoreOf';
import { GoodsAddStore } from './GoodsAddStore';
import type { ExtraQuery } from './GoodsFilterStore';

const NOBODY = -1;

/** Picks for a purchase from the linked wholesaler: only goods of that supplier. */
export class WrGoodsAddStore extends GoodsAddStore {
  constructor(
    billType: BillType,
    extraQueryData: ExtraQuery = {},
    editStore = editorStoreOf(billType),
  ) {
    super(billType, { ...extraQueryData, suppId: [editStore.customer?.id] }, editStore);
  }

  /** Beside its bill the picker stays when another wholesaler is chosen. */
  protected override get goodsFilter() {
    const suppId = [this.editStore.customer?.id ?? NOBODY];
    return { ...super.goodsFilter, extraQueryData: { ...this.extraQueryData, suppId } };
  }
}
