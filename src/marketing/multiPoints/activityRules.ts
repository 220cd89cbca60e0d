import { isPositiveIntegerRule } from '../../components/form/numberRules';
import { DateUtl } from '../../core/numbers/DateUtl';
import type { TextKey } from '../../core/texts/i18n';
import { nameLimit } from '../../core/texts/nameLimit';
import { Validators } from '../../core/texts/Validators';

const MOST_CHARACTERS = 49;

/** From here on a multiple may be a slip of the finger. */
export const USUAL_MULTIPLE = 5;

/** Why a typed text can't be taken. */
export function entryFault(key: 'actName' | 'ruleValue', text: string): TextKey | undefined {
  if (key === 'ruleValue')
    return isPositiveIntegerRule.pattern?.test(text) ? undefined : 'inputThanZero';
  const name = text.trim();
  if (!name) return 'inputScoreMultipleName';
  if (Validators.hasEmoji(name)) return 'mNameCantHasEmoji';
  return name.length > nameLimit(name, MOST_CHARACTERS) ? 'nameLengthLimit' : undefined;
}

/** Why an activity can't run in a period. */
export function periodFault(
  startDate: string,
  endDate: string,
  now = DateUtl.currentTime(),
): TextKey | undefined {
  if (startDate > endDate) return 'scoreMultipleSETimeTip';
  return endDate < now ? 'scoreMultipleESTimeTip' : undefined;
}
