import type { SpecialGoods } from '../../core/CommonSvc';
import { operation } from '../../net/operation';
import type { ScoreRuleItem } from './ScoreStore';

/** The rule by which points are earned now, and all rules by their number. */
export interface ScoreRules {
  domainKind: number;
  money: number;
  score: number;
  [kind: number]: ScoreRuleItem | undefined;
}

/** The server's methods for how points are earned and spent. */
export const scoreRuleApi = {
  fetchScoreRule: operation<ScoreRules>('vx-score-rule-salesBillProduceScoreFact-getRuleToMeta'),
  recalculateScoreRules: operation<{ val: string }>('vx-rofa-recalculationRofaScore'),
  saveScoreRules: operation('vx-score-rule-scoreRule-saveRuleFromMeta'),
  getScoreRules: operation<ScoreRules>('vx-score-rule-scoreRule-getRuleToMeta'),
  /** Takes the points of all customers of a shop. */
  clearAllScores: operation('vx-config-cleanScore'),
  expireNow: operation('vx-score-expire-manual'),
  fetchScoreSpecialGoods: operation<SpecialGoods>('vx-dres-speicalSpu-getByCode'),
  saveScoreSpecialGoods: operation('vx-dres-speicalSpu-save'),
};
