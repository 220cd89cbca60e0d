import { RuleLimitType } from '../../bill/RuleLimitType';
import type { StoredRule } from '../../bill/sale/scoreDeduction';
import { BusinessParamKeys } from '../../core/parameters/BusinessParamKeys';
import { stores } from '../../core/stores';

export { RuleLimitType };

/** Rules by their number: points for what is bought, points that pay, points for what is recharged. */
export const ScoreKind = { sale: 21, deduction: 22, recharge: 23 } as const;

export const CellType = {
  Base: 'base',
  SalesMoneyLimit: 'salesMoneyLimit',
  ScoreDeductionLimit: 'scoreDeductionLimit',
} as const;

export type CellType = (typeof CellType)[keyof typeof CellType];

type RuleLimit = (typeof RuleLimitType)[keyof typeof RuleLimitType];

export const DefaultSalesMoneyLimit = {
  limit: RuleLimitType.UNLIMITED as RuleLimit,
  lowerLimit: '' as number | string,
};
export const DefaultScoreDeductionLimit = {
  limit: RuleLimitType.UNLIMITED as RuleLimit,
  rate: '' as number | string,
  upperLimit: '' as number | string,
};

/** A parameter that holds a record; what can't be read counts as empty. */
export function recordIn<Kept extends object>(text: unknown): Partial<Kept> {
  if (text && typeof text === 'object') return text;
  try {
    return JSON.parse(String(text ?? '')) ?? {};
  } catch {
    return {};
  }
}

/** How points pay, in the unit's two parameters. */
interface DeductionConfig extends StoredRule {
  salesMoneyLimit: Partial<typeof DefaultSalesMoneyLimit>;
  scoreDeductionLimit: Partial<typeof DefaultScoreDeductionLimit>;
}

const param = (code: string) => recordIn<DeductionConfig>(stores.commonStore.businessParams[code]);

/** "1": steps of their own; otherwise any multiple of the base rule. */
export const getScoreMode = () =>
  String(param(BusinessParamKeys.SALE_BILL_SCORE_MODE).mode) === '1' ? '1' : '0';

export function storedLimits() {
  const config = param(BusinessParamKeys.SALE_BILL_SCORE_CONFIG);
  return {
    salesMoneyLimit: { ...DefaultSalesMoneyLimit, ...config.salesMoneyLimit },
    scoreDeductionLimit: { ...DefaultScoreDeductionLimit, ...config.scoreDeductionLimit },
  };
}

/** The two limits under the base rule. */
export function getScoreConfigs() {
  const { salesMoneyLimit, scoreDeductionLimit } = storedLimits();
  return [
    { type: CellType.SalesMoneyLimit, ...salesMoneyLimit },
    { type: CellType.ScoreDeductionLimit, ...scoreDeductionLimit },
  ];
}

export const getScoreGrades = (): { money: number; score: number }[] =>
  (param(BusinessParamKeys.SALE_BILL_SCORE_MODE).scoreGrades ?? []).map(({ money, score }) => ({
    money: Number(money) || 0,
    score: Number(score) || 0,
  }));
