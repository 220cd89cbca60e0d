import { Features } from '../../../src/core/rights/Features';
import type { Fields } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import { refuse } from '../../core/people/session';
import { get, records } from '../../core/records/record';
import { goalsOf, monthlyGoals, saveGoals, yearlyGoal } from '../goals';

const { setting } = Features.funcSetting;

function yearOf({ year }: Fields<'year'>) {
  const asked = Number(year || new Date().getFullYear());
  return Number.isInteger(asked) && asked > 2000 && asked < 2200 ? asked : refuse('年份不正确');
}

export default {
  'vx-rofa-achieveGoal-findYear': allow(setting, (form, session) => ({
    rows: records('hr_staff', {}, session)
      // Who has left had goals while he was there.
      .filter(({ id, flag }) => flag === 1 || goalsOf(id, yearOf(form), session))
      .map(({ id, userName, shopId }) => ({
        id,
        userName,
        shopId,
        salesMoney: yearlyGoal(monthlyGoals(id, yearOf(form), session)),
      })),
  })),
  'vx-rofa-achieveGoal-findMonth': allow(setting, (form, session) => {
    const { id } = get('hr_staff', form.userId, session);
    const { id: goalId, ver } = goalsOf(id, yearOf(form), session) ?? {};
    return { id: goalId, ver, months: monthlyGoals(id, yearOf(form), session) };
  }),
  'vx-rofa-achieveGoal-save': allow(setting, (form, session) => {
    const { id, shopId } = get('hr_staff', form.userId, session);
    const saved = saveGoals({ ...form, userId: id, shopId, year: yearOf(form) }, session);
    return { id: saved.id, ver: saved.ver, salesMoney: yearlyGoal(saved.months) };
  }),
} satisfies Handlers;
