import { stores } from '../../../core/stores';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import { bestDeduction, type ScoreGrade } from '../../sale/scoreDeduction';

const NOTHING: ScoreGrade = { money: 0, score: 0 };

/** Lets so many points pay so much of the sale; without money the points stay the customer's. */
export function deductScore({ scorePayment, tracking }: SaleEditorStore, grade: ScoreGrade) {
  const { money, score } = scorePayment.paid;
  scorePayment.pay(grade);
  if (money === scorePayment.paid.money && score === scorePayment.paid.score) return;
  tracking.trackSaleFeatureApply('points', scorePayment.paid.money ? 'rule' : 'cancel');
}

/** Lets points pay as much as they can, or nothing. Without a rule for the sale nothing changes. */
export function switchScoreDeduction(store: SaleEditorStore, isOn: boolean) {
  const { scoreDeductionItem: item, maxDeductionMoney } = store.scorePayment;
  if (!item) return;
  const { priceScale } = stores.commonStore;
  deductScore(store, isOn ? bestDeduction(item, maxDeductionMoney, priceScale) : NOTHING);
}
