import { computed, makeObservable } from 'mobx';
import type { TextKey } from '../../core/texts/i18n';
import { ActivityEditStore, type ActivityOpening } from '../activities/ActivityEditStore';
import { activityKinds } from '../activities/activityKinds';
import { entryOf, type GoodsRule, ruleOf } from './goodsRule';

/** Each of its goods costs less for some days. */
export class TLDiscountActEditStore extends ActivityEditStore {
  constructor(opening?: ActivityOpening) {
    super(activityKinds.timeLimitDiscount, opening);
    makeObservable(this, { rules: computed });
  }

  get rules(): GoodsRule[] {
    return this.spus.map(ruleOf);
  }

  updateActRules(rules: readonly GoodsRule[]) {
    this.setGoods(rules.map(entryOf));
  }

  /** Goods can be added without editing the rest. */
  saveRules(rules: readonly GoodsRule[]) {
    return this.saveGoods(rules.map(entryOf));
  }

  /** It is loaded already: without a network it is edited as it was then. */
  override async edit() {
    await this.loadDetails().catch(() => undefined);
    this.beginEdit();
  }

  override check(): TextKey | undefined {
    const fault = super.check();
    return fault ?? (this.rules.every(({ execNum }) => execNum) ? undefined : 'setEachDiscount');
  }
}
