import type { SpecialGoods } from '../../core/CommonSvc';
import { loadScoreRules } from '../../core/loadScoreRules';
import { operation } from '../../net/operation';

/** The server's methods for how points are earned and spent. */
export const scoreRuleApi = {
  recalculateScoreRules: operation<{ val: string }>('vx-rofa-recalculationRofaScore'),
  saveScoreRules: operation('vx-score-rule-scoreRule-saveRuleFromMeta'),
  getScoreRules: loadScoreRules,
  /** Takes the points of all customers of a shop. */
  clearAllScores: operation('vx-config-cleanScore'),
  expireNow: operation('vx-score-expire-manual'),
  fetchScoreSpecialGoods: operation<SpecialGoods>('vx-dres-speicalSpu-getByCode'),
  saveScoreSpecialGoods: operation('vx-dres-speicalSpu-save'),
};
