import { divide, round, times } from '../../core/numbers/DecimalMath';
import { RuleLimitType } from '../RuleLimitType';

/** So many points pay so much money. */
export interface ScoreGrade {
  money: number;
  score: number;
}

/** The shop's points rule for one customer. */
export interface ScoreDeductionItem {
  /** "1": one of the grades; otherwise any multiple of the base rule. */
  mode: string;
  deductionRule: ScoreGrade;
  deductionRules: ScoreGrade[];
  /** The customer's points. */
  allScore: number;
  deductionRuleConfig: {
    salesMoneyLimit: { limit: number; lowerLimit?: number | string };
    scoreDeductionLimit: {
      limit: number;
      rate?: number | string;
      upperLimit?: number | string;
    };
  };
}

const NOTHING: ScoreGrade = { money: 0, score: 0 };
const UNLIMITED = { limit: RuleLimitType.UNLIMITED };

export const hasGrades = (item: ScoreDeductionItem) => item.mode === '1';

const toGrade = ({ money, score }: Partial<ScoreGrade>): ScoreGrade => ({
  money: Number(money) || 0,
  score: Number(score) || 0,
});

/** How points pay, as the unit's settings page writes it. */
export interface StoredRule {
  mode: number | string;
  scoreGrades: Partial<ScoreGrade>[];
}

function parseRecord<Kept>(text?: string): Partial<Kept> | undefined {
  if (!text) return;
  try {
    return JSON.parse(text);
  } catch {
    return;
  }
}

interface Settings {
  /** The unit's parameters on how points pay, as text. */
  modeText?: string;
  configText?: string;
  baseRule?: Partial<ScoreGrade>;
  allScore: number;
}

/** Nothing where the shop has no usable rule. */
export function scoreDeductionItemOf({ modeText, configText, baseRule, allScore }: Settings) {
  const stored = parseRecord<StoredRule>(modeText);
  const mode = String(stored?.mode ?? '');
  if (!stored || !mode) return;
  const item: ScoreDeductionItem = {
    mode,
    deductionRule: toGrade(baseRule ?? NOTHING),
    deductionRules: (stored.scoreGrades ?? []).map(toGrade),
    allScore,
    deductionRuleConfig: {
      salesMoneyLimit: UNLIMITED,
      scoreDeductionLimit: UNLIMITED,
      ...parseRecord<ScoreDeductionItem['deductionRuleConfig']>(configText),
    },
  };
  const { money, score } = item.deductionRule;
  return hasGrades(item) || (money && score) ? item : undefined;
}

/** The lowest sale on which points may pay. */
export function lowerMoneyLimit(item: ScoreDeductionItem, priceScale: number) {
  const { limit, lowerLimit } = item.deductionRuleConfig.salesMoneyLimit;
  if (hasGrades(item) || limit === RuleLimitType.UNLIMITED) return 0;
  return round(Number(lowerLimit) || 0, priceScale);
}

/** The most that the rule lets points pay of `maxMoney`. */
export function upperMoneyLimit(item: ScoreDeductionItem, maxMoney: number) {
  const { limit, rate, upperLimit } = item.deductionRuleConfig.scoreDeductionLimit;
  if (limit === RuleLimitType.UNLIMITED) return maxMoney;
  if (limit === RuleLimitType.UpperLimit) return round(Number(upperLimit) || 0, 0);
  if (limit !== RuleLimitType.RATE) return 0;
  const step = item.deductionRule.money || 1;
  const share = divide(times(maxMoney, Number(rate) || 0), 100);
  return round(times(Math.floor(divide(share, step)), step), 0);
}

/** How many steps of the base rule fit into the money and the customer's points. */
export function deductionSteps({ deductionRule, allScore }: ScoreDeductionItem, maxMoney: number) {
  const perScore = deductionRule.score || 1;
  const perMoney = deductionRule.money || 1;
  const steps = [divide(maxMoney, perMoney), divide(allScore, perScore)].map(Math.floor);
  return { perScore, perMoney, num: Math.min(...steps) };
}

/** So many steps of the base rule, cut off at the upper limit where one is given. */
function deductionOf(num: number, perMoney: number, perScore: number, upperLimit = -1) {
  const money = Math.floor(times(num, perMoney));
  if (upperLimit < 0 || money <= upperLimit)
    return { money, score: Math.floor(times(num, perScore)) };
  const score = Math.floor(times(divide(upperLimit, perMoney), perScore));
  return { money: upperLimit, score };
}

/** The grades that the customer can afford on this bill. */
export function affordableGrades(item: ScoreDeductionItem, maxMoney: number) {
  return item.deductionRules.filter(
    ({ money, score }) => money > 0 && money <= maxMoney && score <= item.allScore,
  );
}

/** The smallest whole money that steps of the base rule come to. */
function leastDeduction({ deductionRule: { money, score } }: ScoreDeductionItem): ScoreGrade {
  const steps = Math.max(1, Math.ceil(divide(1, money)));
  return { money: times(steps, money), score: Math.floor(times(steps, score)) };
}

/**
 * Where points pay nothing on this bill: how many it takes, or how much money the sale has to come to. Neither
 * where the rule never lets them pay.
 */
export function lackOfPoints(item: ScoreDeductionItem, maxMoney: number, priceScale: number) {
  if (bestDeduction(item, maxMoney, priceScale).money > 0) return undefined;
  const grades = item.deductionRules.filter(({ money }) => money > 0);
  const rich = { ...item, allScore: Number.MAX_SAFE_INTEGER };
  if (bestDeduction(rich, maxMoney, priceScale).money > 0) {
    const scores = grades.filter(({ money }) => money <= maxMoney).map(({ score }) => score);
    return { score: hasGrades(item) ? Math.min(...scores) : leastDeduction(item).score };
  }
  if (hasGrades(item)) {
    return grades.length ? { money: Math.min(...grades.map(({ money }) => money)) } : {};
  }
  const least = leastDeduction(item).money;
  const { limit, rate } = item.deductionRuleConfig.scoreDeductionLimit;
  const share = limit === RuleLimitType.RATE ? divide(Number(rate) || 0, 100) : 1;
  const money = Math.max(lowerMoneyLimit(item, priceScale), share ? divide(least, share) : 0);
  return bestDeduction(rich, money, priceScale).money > 0 ? { money } : {};
}

/** What points that had paid so much still pay of `maxMoney`. */
export function lastingDeduction(
  item: ScoreDeductionItem,
  paid: ScoreGrade,
  maxMoney: number,
  priceScale: number,
) {
  const best = bestDeduction(item, maxMoney, priceScale);
  const most = hasGrades(item) ? maxMoney : Math.min(maxMoney, upperMoneyLimit(item, maxMoney));
  return best.money && paid.money <= most ? paid : best;
}

/** The most money that points can pay on this bill. */
export function bestDeduction(item: ScoreDeductionItem, maxMoney: number, priceScale: number) {
  if (hasGrades(item)) {
    const byMoney = affordableGrades(item, maxMoney).sort((a, b) => a.money - b.money);
    return byMoney.at(-1) ?? NOTHING;
  }
  const upperLimit = upperMoneyLimit(item, maxMoney);
  const { num, perMoney, perScore } = deductionSteps(item, maxMoney);
  const isOpen = perMoney <= upperLimit && maxMoney >= lowerMoneyLimit(item, priceScale);
  return isOpen && num > 0 ? deductionOf(num, perMoney, perScore, upperLimit) : NOTHING;
}
