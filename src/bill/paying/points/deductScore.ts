import { runInAction } from 'mobx';
import { stores } from '../../../core/stores';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import { bestDeduction, type ScoreGrade } from '../../sale/scoreDeduction';

const NOTHING: ScoreGrade = { money: 0, score: 0 };

const deductionOf = ({ scorePayment }: SaleEditorStore) => {
  const { enableScoreDeduction, scoreDeductionMoney, scoreDeductionScore } = scorePayment;
  return [enableScoreDeduction, scoreDeductionMoney, scoreDeductionScore].join();
};

/** Lets so many points pay so much of the sale; without money the points stay the customer's. */
export function deductScore(store: SaleEditorStore, { money, score }: ScoreGrade) {
  const { scorePayment, tracking } = store;
  const before = deductionOf(store);
  runInAction(() => {
    scorePayment.enableScoreDeduction = money > 0;
    scorePayment.scoreDeductionMoney = money;
    scorePayment.scoreDeductionScore = money > 0 ? score : 0;
  });
  if (deductionOf(store) === before) return;
  tracking.trackSaleFeatureApply('points', scorePayment.enableScoreDeduction ? 'rule' : 'cancel');
}

/** Lets points pay as much as they can, or nothing. Without a rule for the sale nothing changes. */
export function switchScoreDeduction(store: SaleEditorStore, isOn: boolean) {
  const { scoreDeductionItem: item, maxDeductionMoney } = store.scorePayment;
  if (!item) return;
  const { priceScale } = stores.commonStore;
  deductScore(store, isOn ? bestDeduction(item, maxDeductionMoney, priceScale) : NOTHING);
}
