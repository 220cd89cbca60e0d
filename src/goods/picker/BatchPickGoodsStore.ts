import { action, makeObservable, observable } from 'mobx';
import type { ListParams } from '../../components/list/ListBaseStore';
import { stores } from '../../core/stores';
import type { GoodsRow } from '../GoodsRow';
import { CommonGoodsSelectionStore, type GoodsSelection } from './CommonGoodsSelectionStore';

/** The goods that are on show, and the ids of those that an earlier search found. */
export type PickedPair = [goods: GoodsRow[], others: string[]];

export interface BatchPick extends Pick<GoodsSelection, 'selectedSpuIds' | 'conflictSpuIds'> {
  /** The goods are only looked at. */
  disabledChoose?: boolean;
}

/** Goods for an activity that gives each of them a price. */
export class BatchPickGoodsStore extends CommonGoodsSelectionStore {
  isDone = false;
  readonly disabledChoose: boolean;

  constructor({ disabledChoose = false, ...selection }: BatchPick) {
    super({ ...selection, enableClassMulti: true, filterSpecialGoods: true });
    this.disabledChoose = disabledChoose;
    makeObservable(this, { isDone: observable, finish: action });
  }

  override formData(): ListParams {
    const { shopId } = stores.commonStore;
    return { ...super.formData(), shopId, ownerShopId: shopId };
  }

  override toggle(goods: GoodsRow) {
    if (!this.disabledChoose) super.toggle(goods);
  }

  get selectedGoodsItems(): PickedPair {
    const shown = this.dataSource.filter((goods) => this.ticked.has(goods));
    const keys = new Set(shown.map(({ tenantSpuId }) => String(tenantSpuId)));
    return [shown, this.ticked.keys.filter((key) => !keys.has(key))];
  }

  finish() {
    this.isDone = true;
  }
}
