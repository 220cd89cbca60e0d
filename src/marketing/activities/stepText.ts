import { discountFrom } from '../../core/numbers/discount';
import { stores } from '../../core/stores';
import { discountText } from '../../core/texts/discountText';
import { type TextKey, t } from '../../core/texts/i18n';
import { type ActivityRule, ActivityType, type RuleStep } from './activityRule';

/** Where a number is typed. */
const FIELD = '\n';

const TEXTS: Partial<Record<ActivityType, (rule: ActivityRule) => TextKey>> = {
  [ActivityType.fullReduction]({ isLadder, condition, perform }) {
    const isAmount = condition === 'money';
    if (!isLadder) return isAmount ? 'ruleEachAmount' : 'ruleEachPieces';
    if (perform === 'discount') return isAmount ? 'ruleAmountDiscount' : 'rulePiecesDiscount';
    return isAmount ? 'ruleAmountMoney' : 'rulePiecesMoney';
  },
  [ActivityType.countPrice]: () => 'ruleCountPrice',
  [ActivityType.buyXFreeY]: () => 'ruleBuyFree',
  [ActivityType.nthPiece]: () => 'ruleNthPiece',
};

/** Whether the second number of its steps is a discount. */
export const takesPart = (type: ActivityType, { perform }: ActivityRule) =>
  type === ActivityType.nthPiece || (type === ActivityType.fullReduction && perform === 'discount');

/** A field stands in the words as its language has it typed, which isn't always how it is read. */
const partText = (tenths: string) =>
  tenths === FIELD
    ? t('typedDiscount', { n: FIELD })
    : discountText(discountFrom('tenths', tenths));

/** A step in words, such as "满200元减30元". */
export function stepText(type: ActivityType, rule: ActivityRule, { num, value }: RuleStep) {
  const key = TEXTS[type]?.(rule);
  // The Chinese texts name the money, and a shop abroad has another one.
  const text = key ? t(key, { num, value: takesPart(type, rule) ? partText(value) : value }) : '';
  return text.replaceAll('元', stores.commonStore.curMoneyUnit);
}

/** The words around the two numbers, for a row in which these are typed. */
export const stepWords = (type: ActivityType, rule: ActivityRule) =>
  stepText(type, rule, { num: FIELD, value: FIELD }).split(FIELD);
