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

  /** Once the last of its goods is taken out it is for all of them, which the user is told. */
  override chooseGoods(goods: readonly PickedGoods[]) {
    if (goods.length || !this.spus.length) super.chooseGoods(goods);
    else this.setSpuRange(SpuRange.all);
  }
}
