import { tenthsAsPercent } from '../../core/numbers/discount';
import { stores } from '../../core/stores';
import { percentText } from '../../core/texts/figureText';
import { type TextKey, t } from '../../core/texts/i18n';
import { type ActivityRule, ActivityType, type RuleStep } from './activityRule';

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

/** A step in words, such as "满200元减30元". */
export function stepText(type: ActivityType, rule: ActivityRule, { num, value }: RuleStep) {
  const key = TEXTS[type]?.(rule);
  // The Chinese texts name the money, and a shop abroad has another one.
  const text = key ? t(key, { num, value }) : '';
  return tenthsAsPercent(text.replaceAll('元', stores.commonStore.curMoneyUnit), percentText);
}

/** The words around the two numbers, for a row in which these are typed. */
export const stepWords = (type: ActivityType, rule: ActivityRule) =>
  stepText(type, rule, { num: '\n', value: '\n' }).split('\n');
