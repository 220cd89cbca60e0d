import { Features } from '../../../src/core/rights/Features';
import { shopParam } from '../../core/params';
import { addOrEdit, allow, bossOnly } from '../../core/people/rights';
import { type Form, type Handler, refuse, type Session, writing } from '../../core/people/session';
import { once } from '../../core/records/once';
import {
  dateText,
  find,
  get,
  insert,
  listRecords,
  pageOf,
  records,
  saveRecord,
  update,
} from '../../core/records/record';
import { say } from '../../core/texts/say';
import { beginLongWork } from '../../core/work/longWork';
import { ACT_STATE, autoRule, stateOf } from '../scoreMultiples';
import { clearScores, expireScores, expiryMonths, settingOf } from '../scoreUpkeep';

const { manyIntegral, score } = Features;

const saveSpecialGoods: Handler = (form, session) => {
  const known = get('specialGoods', form.id, session);
  update('specialGoods', known.id, { scoreCount: Number(form.scoreCount) ? 1 : 0 }, session);
  return { val: known.id };
};

const clean: Handler = ({ shopId, keepCustRank }, session) => {
  const { id } = get('shop', Number(shopId) || session.shopId, session);
  const keepsLevels = keepCustRank === true || String(keepCustRank) === 'true';
  return { val: clearScores(session, [id], keepsLevels) };
};

const expireByHand: Handler = ({ shopId, shopIds }, session) => {
  const months = expiryMonths(settingOf('score_auto_expire_config', session));
  if (!months) refuse('请先设置积分有效期');
  const isShared = shopParam('sales_client_score_share', session) === '1';
  const shops = String(shopIds ?? shopId ?? '')
    .split(',')
    .filter(Boolean)
    .map((id) => get('shop', id, session).id);
  if (!shops.length) refuse('请选择门店');
  return { val: expireScores(session, months, dateText(), isShared ? undefined : shops) };
};

const day = (date: unknown) => String(date ?? '').slice(0, 10);

const overlapping = ({ id, startDate, endDate }: Form, session: Session) =>
  records('multiPoints', { flag: 1 }, session).filter(
    (other) =>
      other.id !== Number(id) &&
      stateOf(other) !== ACT_STATE.over &&
      day(other.startDate) <= day(endDate) &&
      day(other.endDate) >= day(startDate),
  );

const LONGEST_NAME = 49;
const isDate = (date: unknown) => /^\d{4}-\d\d-\d\d/.test(String(date));

const saveMultiPoints: Handler = (form, session) => {
  const { id, actName, ruleValue, startDate, endDate } = form;
  const name = String(actName ?? '').trim();
  const isNamed = name && [...name].length <= LONGEST_NAME;
  const isWhole = /^[1-9]\d*$/.test(String(ruleValue ?? ''));
  const isPeriod = isDate(startDate) && isDate(endDate) && day(startDate) <= day(endDate);
  if (!isNamed || !isWhole || !isPeriod) {
    refuse('活动信息有误，请检查后重试');
  }
  if (day(endDate) < dateText()) refuse('活动结束时间不能早于当前时间');
  if (overlapping(form, session).length) refuse('活动时间与其他多倍积分活动重叠，请修改');
  const old = Number(id) && get('multiPoints', id, session);
  // One whose days are over may get others; one that was ended stays so.
  if (old && old.flag !== 1) refuse('活动已结束');
  const fields = { actName: name, ruleValue: Number(ruleValue) };
  return { val: saveRecord('multiPoints', { id, ...fields, startDate, endDate }, session).id };
};

const STATES = String(Object.values(ACT_STATE)).split(',').map(Number);

const withState = (row: Form): Form => ({
  ...row,
  flag: stateOf(row as never),
  isStopped: row.flag !== 1,
});

/** `flag` asks for a state, which the days tell. */
const listMultiPoints: Handler = ({ flag, ...form }, session) => {
  const wanted = STATES.includes(Number(flag)) ? Number(flag) : undefined;
  const found = listRecords('multiPoints', { ...form, pageSize: 0 }, session, {
    search: ['actName'],
    orderBy: 'startDate desc,id desc',
    each: withState,
    optional: ['actName'],
  }).rows.filter((row: Form) => wanted === undefined || row.flag === wanted);
  return { total: found.length, rows: pageOf(found, form) };
};

const KINDS = ['birthday', 'memberDay'] as const;
type Kind = (typeof KINDS)[number];

const kindOf = ({ kind }: Form): Kind => KINDS.find((one) => one === kind) ?? refuse('没有此规则');

const saveAuto: Handler = (form, session) => {
  const kind = kindOf(form);
  const scoreTimes = Number(form.scoreTimes);
  if (!Number.isInteger(scoreTimes) || scoreTimes < 2) refuse('请输入不小于2的整数');
  const type = form.type === 'weekly' ? 'weekly' : 'monthly';
  const last = type === 'weekly' ? 7 : 31;
  const days = [form.days ?? []].flat().map(Number);
  const areDays = days.length && days.every((one) => one >= 1 && one <= last);
  if (kind === 'memberDay' && !areDays) refuse('请选择会员日');
  const effectDayType = String(form.effectDayType ?? '0');
  if (kind === 'birthday' && !/^[012]$/.test(effectDayType)) refuse('请选择有效期');
  const fields = kind === 'birthday' ? { effectDayType } : { type, days };
  const values = {
    kind,
    scoreTimes,
    ...fields,
    ...(form.flag !== undefined && { flag: Number(form.flag) }),
  };
  const known = autoRule(kind, session);
  if (known) return { val: update('autoMultiPoints', known.id, values, session).id };
  return { val: insert('autoMultiPoints', values, session).id };
};

const switchAuto = (flag: 0 | 1) =>
  writing((form: Form, session: Session) => {
    const rule = autoRule(kindOf(form), session) ?? refuse('请先设置规则');
    if (flag && !(Number(rule.scoreTimes) >= 2)) refuse('请输入不小于2的整数');
    return { val: update('autoMultiPoints', rule.id, { flag }, session).id };
  });

export default {
  'vx-dres-speicalSpu-save': allow(score.edit, saveSpecialGoods),
  'vx-rofa-recalculationRofaScore': allow(score.edit, (_form, session) => ({
    val: say(
      beginLongWork('recalcScore', session) ? '积分已重新计算' : '正在重新计算积分，完成后会通知您',
    ),
  })),
  'vx-config-cleanScore': allow(bossOnly, once(clean)),
  'vx-score-expire-manual': allow(bossOnly, once(expireByHand)),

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

  'vx-score-autoMultiPoints-get': (_form, session) =>
    Object.fromEntries(KINDS.map((kind) => [kind, autoRule(kind, session)])),
  'vx-score-autoMultiPoints-save': allow(manyIntegral.edit, once(saveAuto)),
  'vx-score-autoMultiPoints-enable': allow(manyIntegral.edit, switchAuto(1)),
  'vx-score-autoMultiPoints-disable': allow(manyIntegral.edit, switchAuto(0)),
} satisfies Record<string, Handler>;
