import { Features } from '../../../src/core/rights/Features';
import type { Fields, Paged } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { addOrEdit, allow } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { once } from '../../core/records/once';
import {
  dateText,
  find,
  get,
  listRecords,
  pageOf,
  type Rec,
  records,
  saveRecord,
  update,
} from '../../core/records/record';
import { ACT_STATE, stateOf } from '../scoreMultiples';

const { manyIntegral } = Features;

const dayOf = (date: unknown) => String(date ?? '').slice(0, 10);

const overlapping = (
  { id, startDate, endDate }: Fields<'id' | 'startDate' | 'endDate'>,
  session: Session,
) =>
  records('multiPoints', { flag: 1 }, session).filter(
    (other) =>
      other.id !== Number(id) &&
      stateOf(other) !== ACT_STATE.over &&
      dayOf(other.startDate) <= dayOf(endDate) &&
      dayOf(other.endDate) >= dayOf(startDate),
  );

const LONGEST_NAME = 49;
const isDate = (date: unknown) => /^\d{4}-\d\d-\d\d/.test(String(date));

const saveMultiPoints: Handler<Fields<'id' | 'actName' | 'ruleValue' | 'startDate' | 'endDate'>> = (
  form,
  session,
) => {
  const { id, actName, ruleValue, startDate, endDate } = form;
  const name = String(actName ?? '').trim();
  const isNamed = name && [...name].length <= LONGEST_NAME;
  const isWhole = /^[1-9]\d*$/.test(String(ruleValue ?? ''));
  const isPeriod = isDate(startDate) && isDate(endDate) && dayOf(startDate) <= dayOf(endDate);
  if (!isNamed || !isWhole || !isPeriod) refuse('活动信息有误，请检查后重试');
  if (dayOf(endDate) < dateText()) refuse('活动结束时间不能早于当前时间');
  if (overlapping(form, session).length) refuse('活动时间与其他多倍积分活动重叠，请修改');
  const old = Number(id) && get('multiPoints', id, session);
  // One whose days are over may get others; one that was ended stays so.
  if (old && old.flag !== 1) refuse('活动已结束');
  const fields = { actName: name, ruleValue: Number(ruleValue) };
  return { val: saveRecord('multiPoints', { id, ...fields, startDate, endDate }, session).id };
};

const STATES: number[] = Object.values(ACT_STATE);

const withState = (row: Rec<'multiPoints'>) => ({
  ...row,
  flag: stateOf(row),
  isStopped: row.flag !== 1,
});

/** `flag` asks for a state, which the days tell. */
const listMultiPoints: Handler<Fields<'flag' | 'searchToken'> & Paged> = (
  { flag, ...form },
  session,
) => {
  const wanted = STATES.includes(Number(flag)) ? Number(flag) : undefined;
  const found = listRecords('multiPoints', { ...form, pageSize: 0 }, session, {
    search: ['actName'],
    orderBy: 'startDate desc,id desc',
    each: withState,
    optional: ['actName'],
  }).rows.filter((row) => wanted === undefined || row.flag === wanted);
  return { total: found.length, rows: pageOf(found, form) };
};

export default {
  'vx-score-multiPoints-list': listMultiPoints,
  'vx-score-multiPoints-get': ({ id }, session) => withState(get('multiPoints', id, session)),
  'vx-score-multiPoints-findOverlap': (form, session) => ({ rows: overlapping(form, session) }),
  'vx-score-multiPoints-save': allow(
    addOrEdit(manyIntegral.add, manyIntegral.edit),
    once(saveMultiPoints),
  ),
  'vx-score-multiPoints-stop': allow(manyIntegral.stop, ({ id }, session) => {
    const { id: found } = find('multiPoints', id, session) ?? refuse('活动不存在');
    return { val: update('multiPoints', found, { flag: 0 }, session).id };
  }),
} satisfies Handlers;
