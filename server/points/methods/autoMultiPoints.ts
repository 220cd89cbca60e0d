import { Features } from '../../../src/core/rights/Features';
import type { Fields } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import { type Handler, refuse, type Session, writing } from '../../core/people/session';
import { once } from '../../core/records/once';
import { insert, update } from '../../core/records/record';
import { autoRule } from '../scoreMultiples';

const { manyIntegral } = Features;

const KINDS = ['birthday', 'memberDay'] as const;
type Kind = (typeof KINDS)[number];

const kindOf = ({ kind }: Fields<'kind'>): Kind =>
  KINDS.find((one) => one === kind) ?? refuse('没有此规则');

const LEAST_TIMES = 2;

/** On which days of the week or month every customer gets more. */
function memberDays(form: Fields<'type' | 'days'>) {
  const type = form.type === 'weekly' ? 'weekly' : 'monthly';
  const lastDay = type === 'weekly' ? 7 : 31;
  const days = [form.days ?? []].flat().map(Number);
  const isValid = days.length && days.every((day) => day >= 1 && day <= lastDay);
  if (!isValid) refuse('请选择会员日');
  return { type, days };
}

/** How long a birthday lasts: the day, its week or its month. */
function birthdayPeriod(form: Fields<'effectDayType'>) {
  const effectDayType = String(form.effectDayType ?? '0');
  if (!/^[012]$/.test(effectDayType)) refuse('请选择有效期');
  return { effectDayType };
}

const saveRule: Handler<
  Fields<'kind' | 'scoreTimes' | 'effectDayType' | 'type' | 'days' | 'flag'>
> = (form, session) => {
  const kind = kindOf(form);
  const scoreTimes = Number(form.scoreTimes);
  if (!Number.isInteger(scoreTimes) || scoreTimes < LEAST_TIMES) refuse('请输入不小于2的整数');
  const values = {
    kind,
    scoreTimes,
    ...(kind === 'birthday' ? birthdayPeriod(form) : memberDays(form)),
    ...(form.flag !== undefined && { flag: Number(form.flag) }),
  };
  const known = autoRule(kind, session);
  const { id } = known
    ? update('autoMultiPoints', known.id, values, session)
    : insert('autoMultiPoints', values, session);
  return { val: id };
};

const switchRule = (flag: 0 | 1) =>
  writing((form: Fields<'kind'>, session: Session) => {
    const rule = autoRule(kindOf(form), session) ?? refuse('请先设置规则');
    if (flag && !(Number(rule.scoreTimes) >= LEAST_TIMES)) refuse('请输入不小于2的整数');
    return { val: update('autoMultiPoints', rule.id, { flag }, session).id };
  });

export default {
  'vx-score-autoMultiPoints-get': (_form, session) =>
    Object.fromEntries(KINDS.map((kind) => [kind, autoRule(kind, session)])),
  'vx-score-autoMultiPoints-save': allow(manyIntegral.edit, once(saveRule)),
  'vx-score-autoMultiPoints-enable': allow(manyIntegral.edit, switchRule(1)),
  'vx-score-autoMultiPoints-disable': allow(manyIntegral.edit, switchRule(0)),
} satisfies Handlers;
