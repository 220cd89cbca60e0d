import type { Json } from '../../core/Json';
import { operation } from '../../net/operation';

/** The server's methods for how points are earned and spent. */
export const scoreRuleApi = {
  fetchScoreRule: operation<Json>('vx-score-rule-salesBillProduceScoreFact-getRuleToMeta'),
  recalculateScoreRules: operation<{ val: string }>('vx-rofa-recalculationRofaScore'),
  saveScoreRules: operation('vx-score-rule-scoreRule-saveRuleFromMeta'),
  getScoreRules: operation<Json>('vx-score-rule-scoreRule-getRuleToMeta'),
  fetchScoreSpesGoods: operation<Json>('vx-dres-speicalSpu-getByCode'),
  saveScoreSpesGoods: operation('vx-dres-speicalSpu-save'),
};
