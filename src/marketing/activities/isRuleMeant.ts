import { isDiscountMeant } from '../../components/form/isDiscountMeant';
import type { ActivityEditStore } from './ActivityEditStore';
import { type RuleStep, readRule } from './activityRule';
import { takesPart } from './stepText';

/** The deepest discount is asked about before it is given to everybody. */
export async function isRuleMeant(store: ActivityEditStore) {
  const { kind, rule, record } = store;
  const percents = (steps: RuleStep[]) => steps.map(({ value }) => Number(value) * 10);
  if (!takesPart(kind.type, rule) || store.check()) return true;
  const former = record && readRule(kind.type, record);
  return isDiscountMeant(
    Math.min(...percents(rule.steps)),
    former && takesPart(kind.type, former) ? Math.min(...percents(former.steps)) : '',
  );
}
