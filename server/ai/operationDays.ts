import type { Fields } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { saveSetting, settingOf } from '../core/records/record';
import { unsalableDays } from '../goods/unsalable';
import { saveSmartTagRule, smartTagRule } from '../stock/replenishment';

const SETTING = 'operationDays';

interface OwnDays {
  /** Without a sale for so long, goods go back to their supplier or to another shop. */
  salesWarningDays: number;
  /** How long an offer lasts. */
  actPreSetDays: number;
}

const STANDARD: OwnDays = { salesWarningDays: 60, actPreSetDays: 7 };

const MOST: OwnDays = { salesWarningDays: 9999, actPreSetDays: 365 };

/** By which days the shop's suggestions are made. Those of the smart tags hold here too. */
export function operationDays(session: Session) {
  const { planDays: planSalesDays, replenishmentRule } = smartTagRule(session);
  const own: OwnDays = { ...STANDARD, ...settingOf(SETTING, session) };
  return {
    ...own,
    planSalesDays,
    replenishmentRule,
    unsalableWarningDays: unsalableDays(session),
  };
}

type AskedDays = Fields<keyof ReturnType<typeof operationDays>>;

/** Takes over the parts that a form names; the days of unsalable goods are a parameter. */
export function saveOperationDays(form: AskedDays, session: Session) {
  const { planSalesDays, replenishmentRule, ...days } = { ...operationDays(session), ...form };
  const own = (Object.keys(MOST) as (keyof OwnDays)[]).map((name) => {
    const value = Number(days[name]);
    if (!(Number.isInteger(value) && value >= 1 && value <= MOST[name])) refuse('请输入正确的天数');
    return [name, value];
  });
  saveSmartTagRule({ planDays: Number(planSalesDays), replenishmentRule }, session);
  return saveSetting(SETTING)(Object.fromEntries(own), session);
}
