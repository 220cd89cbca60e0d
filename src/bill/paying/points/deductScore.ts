import { runInAction } from 'mobx';
import { stores } from '../../../core/stores';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import { bestDeduction, type ScoreGrade } from '../../sale/scoreDeduction';

const NOTHING: ScoreGrade = { money: 0, score: 0 };

const deductionOf = (store: SaleEditorStore) =>
  [store.enableScoreDeduction, store.scoreDeductionMoney, store.scoreDeductionScore].join();

/** Lets so many points pay so much of the sale; without money the points stay the customer's. */
export function deductScore(store: SaleEditorStore, { money, score }: ScoreGrade) {
  const before = deductionOf(store);
  runInAction(() => {
    // What points pay isn't left for stored money.
    store.updateBalancePayItem(0);
    store.enableScoreDeduction = money > 0;
    store.scoreDeductionMoney = money;
    store.scoreDeductionScore = money > 0 ? score : 0;
  });
  if (deductionOf(store) === before) return;
  store.tracking.trackSaleFeatureApply('points', store.enableScoreDeduction ? 'rule' : 'cancel');
}

/** Lets points pay as much as they can, or nothing. Without a rule for the sale nothing changes. */
export function switchScoreDeduction(store: SaleEditorStore, isOn: boolean) {
  const item = store.scoreDeductionItem;
  if (!item) return;
  const { priceScale } = stores.commonStore;
  deductScore(store, isOn ? bestDeduction(item, store.maxDeductionMoney, priceScale) : NOTHING);
}
