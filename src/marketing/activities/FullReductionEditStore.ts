import { runInAction } from 'mobx';
import { SpuRange } from './ActivityApi';
import { ActivityEditStore, type ActivityOpening, type PickedGoods } from './ActivityEditStore';
import { activityKinds } from './activityKinds';

/** Money off, or a discount, once a bill reaches an amount or a number of pieces. */
export class FullReductionEditStore extends ActivityEditStore {
  constructor(opening?: ActivityOpening) {
    super(activityKinds.fullReduction, opening);
    if (opening?.actId) return;
    runInAction(() => {
      this.isLadder = true;
      if (opening?.spus?.length) return;
      this.spuRange = SpuRange.all;
      this.opened = this.content;
    });
  }

  /** Without any goods it is for all of them, which the user is told. */
  override chooseGoods(goods: readonly PickedGoods[]) {
    if (goods.length) super.chooseGoods(goods);
    else this.setSpuRange(SpuRange.all);
  }
}
