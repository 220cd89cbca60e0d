import type { TextKey } from '../../core/texts/i18n';
import { type ActivityRule, ActivityType, type RuleStep } from './activityRule';

export type StepField = keyof RuleStep;

/** What a field of a step takes, and what is said when it doesn't. */
interface Entry {
  pattern: RegExp;
  isEmpty: TextKey;
  isWrong: TextKey;
  /** Steps are worth more and more: amounts rise from row to row, discounts fall. */
  falls?: true;
  notPastLast: TextKey;
  pastNext: TextKey;
}

const amount: Entry = {
  pattern: /^[1-9]\d*$/,
  isEmpty: 'moneyCantBeNull',
  isWrong: 'amountMustBeWhole',
  notPastLast: 'amountMustBiggerLast',
  pastNext: 'amountMustSmallerNext',
};
const price: Entry = {
  ...amount,
  // Not 0, with the two decimals that money has at most.
  pattern: /^(?!0*(\.0*)?$)\d+(\.\d{1,2})?$/,
  isWrong: 'priceMustBeAboveZero',
};
const pieces: Entry = {
  pattern: /^[1-9]\d{0,7}$/,
  isEmpty: 'numCantBeNull',
  isWrong: 'piecesMustBeWhole',
  notPastLast: 'numMustBiggerLast',
  pastNext: 'numMustSmallerNext',
};
const discount: Entry = {
  pattern: /^\d(\.\d)?$/,
  isEmpty: 'discountCantBeNull',
  isWrong: 'inputLimitDiscountFloat',
  falls: true,
  notPastLast: 'discountMustSmallerLast',
  pastNext: 'discountMustBiggerNext',
};
const fineDiscount: Entry = {
  ...discount,
  pattern: /^(\d(\.\d{1,2})?|10(\.0{1,2})?)$/,
  isWrong: 'discountFromZeroToTen',
};

const ENTRIES: Partial<Record<ActivityType, (rule: ActivityRule) => Record<StepField, Entry>>> = {
  [ActivityType.fullReduction]: ({ condition, perform }) => ({
    num: condition === 'money' ? amount : pieces,
    value: perform === 'money' ? amount : discount,
  }),
  [ActivityType.countPrice]: () => ({ num: pieces, value: price }),
  [ActivityType.buyXFreeY]: () => ({ num: pieces, value: pieces }),
  [ActivityType.nthPiece]: () => ({ num: pieces, value: fineDiscount }),
};

export const mostSteps = (type: ActivityType) => (type === ActivityType.fullReduction ? 50 : 20);

/** What is wrong with one field of a rule. */
export function stepFault(
  type: ActivityType,
  rule: ActivityRule,
  index: number,
  field: StepField,
): TextKey | undefined {
  const { steps } = rule;
  const entry = ENTRIES[type]?.(rule)[field];
  if (!entry) return undefined;
  const text = steps[index][field];
  if (!text) return entry.isEmpty;
  if (!entry.pattern.test(text)) return entry.isWrong;
  const rises = (lower?: string, higher?: string) =>
    !lower || !higher || (entry.falls ? Number(lower) > Number(higher) : +lower < +higher);
  if (!rises(steps[index - 1]?.[field], text)) return entry.notPastLast;
  if (!rises(text, steps[index + 1]?.[field])) return entry.pastNext;

  const { num, value } = steps[index];
  const givesMoney = type === ActivityType.fullReduction && rule.perform === 'money';
  if (!givesMoney || rule.condition !== 'money' || !num || !value) return undefined;
  if (Number(num) > Number(value)) return undefined;
  return field === 'num' ? 'amountCantLessThanPreAmount' : 'preAmountCantBiggerThanReach';
}

/** Whether a rule can be counted with. */
export const isRuleComplete = (type: ActivityType, rule: ActivityRule) =>
  rule.steps.length > 0 &&
  rule.steps.length <= (rule.isLadder ? mostSteps(type) : 1) &&
  rule.steps.every(
    (_step, index) =>
      !stepFault(type, rule, index, 'num') && !stepFault(type, rule, index, 'value'),
  );
